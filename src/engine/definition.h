// Definitions: items, enemies, curves, sounds ... authored as data under assets/data/, shared
// and constant. A use that changes one takes a copy.
//
// "Enemies/Gravecap" is the file Enemies/Gravecap.json, or the member "Gravecap" of the file
// Enemies.json, where a whole family stands together. Its "type" names the C++ class.
#pragma once

#include <filesystem>

#include "engine/reflect.h"

class Definition : public Polymorphic {
public:
    REFLECTED(Definition)

    std::string name; // of the asset, without its folder; a copy keeps it
    std::string path; // with its folder
};

// A reference to a shared definition. In data files it is the path of the other one, or null. Using one that refers to
// nothing throws, as a Ref does: a mistake in a data file costs what needs it, not the game.
template <class T> class Shared : public std::shared_ptr<const T> {
public:
    using std::shared_ptr<const T>::shared_ptr;
    Shared(std::shared_ptr<const T> definition) : std::shared_ptr<const T>(std::move(definition)) {}

    const T& operator*() const {
        if (!*this) ThrowAbsent<T>();
        return *this->get();
    }
    const T* operator->() const { return &**this; }
};

class Definitions {
public:
    static void SetRoot(std::filesystem::path folder); // assets/data

    // None when there is no such definition or it is of another kind.
    template <class T> static Shared<T> Find(std::string_view path) {
        return std::dynamic_pointer_cast<const T>(FindAny(path));
    }
    // All of this kind in a folder and the folders below it, in the order of their names.
    template <class T> static std::vector<Shared<T>> Folder(std::string_view folder) {
        std::vector<Shared<T>> found;
        for (auto& definition : AllIn(folder))
            if (auto fitting = std::dynamic_pointer_cast<const T>(definition)) found.push_back(fitting);
        return found;
    }
    static std::shared_ptr<const Definition> FindAny(std::string_view path);
    static std::vector<std::shared_ptr<const Definition>> AllIn(std::string_view folder);

    static void Reload();                    // reads all files again, into the definitions that stand already
    static std::vector<std::string> Check(); // reads everything; answers what is wrong, a line each
};

// A copy to work with: owned parts are copied, other definitions stay shared.
template <class T> std::shared_ptr<T> Copy(const T& definition) {
    return std::shared_ptr<T>(static_cast<T*>(definition.GetType().copy(&definition)));
}

namespace reflection {
void Resolve(const Json& json, const TypeInfo& type, std::shared_ptr<const Definition>& found);
}

template <class T>
    requires std::is_base_of_v<Definition, T>
void ReadCustom(const Json& json, std::shared_ptr<const T>& value, JsonForm form) {
    if (form != JsonForm::Data) return;
    std::shared_ptr<const Definition> found;
    reflection::Mistakes mistakes(form);
    mistakes.Try([&] { reflection::Resolve(json, T::Type(), found); });
    value = std::static_pointer_cast<const T>(found);
    mistakes.Tell();
}
template <class T>
    requires std::is_base_of_v<Definition, T>
void WriteCustom(const std::shared_ptr<const T>& value, std::string& out, JsonForm) {
    if (value) WriteText(value->path, out);
    else out += "null";
}
