// What a player sees at this moment, worked out without drawing it, and what is wrong with that.
#pragma once

#include <string>
#include <vector>

#include "engine/math.h"

class Graphic;
class Label;
class Object;

class Sight {
public:
    Sight();

    static constexpr float leastTypeSize = 22; // of the screen's 1080

    struct Flaw {
        std::string what;
        const Object* where;
        std::string detail;
    };
    std::vector<Flaw> Flaws() const;

    bool Shows(const Object& object) const; // it, or anything below it
    std::vector<std::string> Words() const;
    size_t Digest() const; // differs when anything looks different

    static float Excess(const Label& label); // how far a text runs over its rectangle

private:
    struct Place {
        float alpha = 1;
        Rect window;                 // what the screen and all masks leave
        const Object* row = nullptr; // the nearest layout above it
        bool isInterface = false;
        bool scrollsX = false, scrollsY = false; // what is outside the window can be brought in
    };
    struct Seen : Place {
        const Graphic* graphic;
        Rect area; // on the screen
    };
    void Collect(const Object& object, Place place);
    static bool IsInSight(const Seen& seen);
    static float Overhang(const Seen& seen, Rect area);

    std::vector<Seen> all;
};
