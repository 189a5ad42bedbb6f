// Plays the game as a person would: with a finger, in the game's time, by what can be seen.
//
// A name is the end of an object's path that only one object has ("Play", "Hud/Play",
// "MapV2/Hud/Play"; among siblings of one name "Card#2" is the second), or a visible text in
// quotes. What can't be done throws, and says why.
#pragma once

#include "engine/input.h"
#include "engine/object.h"

class ScriptedPlayer {
public:
    virtual ~ScriptedPlayer() = default;

    void Tap(std::string_view name);
    void Drag(std::string_view from, std::string_view to, float seconds = 0.3f);
    void Press(std::string_view name);
    void Move(std::string_view name, float seconds = 0.1f);
    void Release();
    void PressKey(Key key);
    void Type(std::string_view text);

    void Wait(std::string_view name, float seconds = 10); // until it is active
    void Gone(std::string_view name, float seconds = 10); // until it isn't
    void Run(float seconds);

    void Shot(const std::string& file); // a PNG of what stands on the screen
    std::string Tree(std::string_view name = "", int depth = 100) const;
    std::string Get(std::string_view field) const; // "Hud/Play.Button.interactable", as JSON
    void Set(std::string_view field, const std::string& json);

    Object& Find(std::string_view name) const; // an inactive one only when no active one fits

protected:
    virtual void NextFrame();

private:
    void MoveTo(vec2 point, float seconds);

    std::optional<vec2> finger; // while it is down
};
