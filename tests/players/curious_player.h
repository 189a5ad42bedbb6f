// Somebody who wants to know what everything does. They read all that is on the screen, then touch one thing after
// the other, each in a Trial of its own, and go on there with whatever has come up. The game itself stays as it was.
//
//     CuriousPlayer player(finger, 1);
//     player.Explore();
//     for (auto& complaint : player.Complaints()) ...
//
// A touch has done something when the screen looks other than it would have looked by then without it.
#pragma once

#include <set>

#include "players/trial.h"
#include "support/finger.h"

class CuriousPlayer {
public:
    // Of things of one kind, such as the rows of a list, so many are tried; the finger's chance picks them.
    CuriousPlayer(Finger& finger, int ofEachKind) : finger(finger), ofEachKind(ofEachKind) {}

    // The scenes, panels and dialogs in which things are touched; none: all. The others are only read.
    std::set<std::string> places;

    // What was tried before is left alone. Under a new occasion, what is in the dialog or panel in front counts as new.
    void Explore(const std::string& newOccasion = "");
    bool Read(); // touches nothing; answers whether there were new words

    struct Complaint {
        std::string what, where; // "does nothing", "MapV2/Hud/Backpack"
        std::string story;       // the details, and the touches that lead there
    };
    std::vector<Complaint> Complaints();
    bool HasSeen(const std::string& place) { return notebook.Has("seen\n" + place); } // a scene, a panel or a dialog

private:
    enum class Gesture { Tap, Hold, Swipe, DoubleTap };
    struct Thing {
        Object* object;
        vec2 point;
    };
    std::vector<Thing> NewThings();
    void Try(const Thing& thing);
    bool Answers(const Thing& thing);
    bool Answers(const Thing& thing, Gesture gesture);
    bool AnswersAfter(const Thing& thing, const Object* tapped); // none: after a while
    struct Outcome {
        std::string timeline; // the length of each frame, and when the player looked
        std::string seen;
    };
    Outcome Make(Gesture gesture, const Thing& thing);
    std::string SeenUntouched(const std::string& timeline);
    void TurnPages(Ref<Object> control);
    void CarryAround(const Thing& card);
    void Scroll(const Thing& list);
    void GoBack();
    bool IsToBeTouched(const std::string& place) const { return places.empty() || places.contains(place); }

    void Imagine(const std::string& deed, const std::function<void()>& doIt);
    void GoOn();
    void LookAround();
    bool HasLeft() const;
    void Complain(const std::string& what, const std::string& where, const std::string& detail = "");

    Finger& finger;
    const int ofEachKind;
    Notebook notebook;
    std::set<std::string> wordsRead;
    std::string occasion, placeOfOccasion;
    std::string trail; // the deeds that lead from the game itself to this copy of it
    int depth = 0;     // their number
    int scene = 0;     // in which they began
};
