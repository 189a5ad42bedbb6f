// Scenes by number, and all objects that stand in the game at the moment.
#pragma once

#include <functional>

#include "engine/object.h"

class Scenes {
public:
    struct Info {
        std::string name; // of the file in assets/scenes/, without ".json"
        int index = -1;
    };
    static void SetAssets(std::filesystem::path folder); // assets/, holding scenes/ and templates/
    static void SetList(std::vector<std::string> names);

    // Loads within the next frames. Replacing: the old scenes are gone, and told so, before
    // the new one wakes. What can't be read leaves everything as it is.
    struct Loading {
        float progress = 0; // from 0 to 1
        bool done = false;  // the scene has woken
        bool failed = false;
    };
    static std::shared_ptr<const Loading> Load(int index);
    static std::shared_ptr<const Loading> LoadBeside(int index);       // additive
    static std::shared_ptr<const Loading> Load(std::string_view name); // one of no list, or a template alone
    static void Unload(std::string_view name);

    static Info Active();                            // the scene that was loaded last by replacing, or the first
    static Object* Find(std::string_view sceneName); // its root; none when it isn't loaded
    static std::vector<Object*> Roots();             // of all scenes, then of the objects that survive changes

    // Asked when a scene is built and about to wake. One that may not stays asleep until the next one replaces it.
    static void SetGuard(std::function<bool(const Info&)> mayWake);

    static Event<Info> OnLoaded, OnUnloaded;

    // Real seconds of a frame that may go into building a scene; none given: all at once.
    static inline std::optional<float> timeForLoading;

    template <class T> static T* FindFirst(bool alsoInactive = false) {
        for (auto* root : Roots())
            if (auto* found = root->GetInChildren<T>(alsoInactive)) return found;
        return nullptr;
    }
    template <class T> static std::vector<T*> FindAll(bool alsoInactive = false) {
        std::vector<T*> all;
        for (auto* root : Roots())
            for (auto* found : root->GetAllInChildren<T>(alsoInactive)) all.push_back(found);
        return all;
    }

private:
    friend class Object;
    friend class Frame;
    static void GoOnLoading(); // between two frames
    static Object& Home();     // where objects without a parent are put
    static Object& Survivors();
    static void UnloadNow(size_t index);
    static void Clear(bool tellThem);
};

// A component of which the first one that lives is reached from anywhere:
//     class Map : public Component, public Single<Map> ...  Map::Instance()
// Say in its Awake what a second one does: if (!ClaimInstance(this)) GetObject().Destroy();
template <class T> class Single {
public:
    static T* Instance() { return instance.Get(); } // none when there is none, or it is gone

protected:
    static bool ClaimInstance(T* self) {
        if (!instance) instance = self;
        return instance == self;
    }

private:
    static inline Ref<T> instance;
};
