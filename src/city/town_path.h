// Slimes that stroll through the city, from point to point. What they do at a point is its name:
//     "Well wait 2 look anim jump"     "Road speed 1.5"
#pragma once

#include "engine/object.h"

class Animator;

struct TownNodePathData {
    float speedMult = 1, waitTime = 0;
    bool isLooking = false;
    std::string anim; // a trigger

    static TownNodePathData Read(std::string_view nameOfPoint);
};

// Its points are the objects below it.
class TownPath : public Component {
public:
    enum class Mode { PingPong, Loop };
    REFLECTED_TYPE(TownPath)

    Transform& CurrentNode() const { return Node(currentNode); }
    Transform& NextNode() const { return Node(currentNode + direction); }
    void ReachedNode();

private:
    Transform& Node(int index) const; // the nearest one there is

    int currentNode = 0, direction = 1;
    Mode mode = Mode::PingPong;
};
REFLECT_ENUM(TownPath::Mode, PingPong, Loop)

class TownDerav : public Component {
public:
    REFLECTED_TYPE(TownDerav)

protected:
    void Start() override;

private:
    Task<> Stroll();

    Ref<TownPath> path;
    float speed = 1;
};
