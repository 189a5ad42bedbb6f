/*
 * Moves a slime without end along the children of a TownPath and lets the names of those points
 * set its pace, its stops and its animations. Stroll asks the path for the next point, walks
 * there, acts on the name, waits, and only then calls ReachedNode. The path itself keeps the place
 * reached, so each walker needs a path of its own.
 */
#include "city/town_path.h"

#include <sstream>

#include "engine/motion/animator.h"
#include "engine/motion/tween.h"
#include "engine/numbers.h"
#include "engine/random.h"

REFLECTION_TYPE(TownPath, Component, mode)
REFLECTION_TYPE(TownDerav, Component, path, speed)

TownNodePathData TownNodePathData::Read(std::string_view nameOfPoint) {
    TownNodePathData data;
    std::istringstream words{std::string(nameOfPoint)};
    // Unknown words are skipped. A keyword takes the word after it whatever that is: in "Well wait
    // look 2" the value of wait is "look", no number, so reading stops and isLooking stays false.
    for (std::string word, value; words >> word;) {
        if (word == "look") data.isLooking = true;
        if (word != "wait" && word != "speed" && word != "anim") continue;
        if (!(words >> value)) break;
        auto number = ParseNumber(value);
        if (word == "anim") data.anim = value;
        else if (!number) break;
        else (word == "wait" ? data.waitTime : data.speedMult) = *number;
    }
    return data;
}

Transform& TownPath::Node(int index) const {
    // At an end, the step ahead lies outside: of three points, index 3 gives point 2. There must
    // be at least one child, or the bounds of the clamp cross.
    return GetObject().Child(std::clamp(index, 0, GetObject().ChildCount() - 1))->GetTransform();
}

void TownPath::ReachedNode() {
    int count = GetObject().ChildCount();
    currentNode += direction;
    if (mode == Mode::Loop) currentNode %= count;
    else if (currentNode < 0 || currentNode >= count) {
        // Of three points, 3 is brought back to 2 and the direction turns, so the next goal is 1.
        currentNode = std::clamp(currentNode, 0, count - 1);
        direction = -direction;
    }
}

void TownDerav::Start() {
    // A random offset, so that several slimes do not move in step.
    Need<Animator>().SetFloat("CycleOffset", Chance::Range(0.f, 1.f));
    StartTask(Stroll());
}

Task<> TownDerav::Stroll() {
    auto& animator = Need<Animator>();
    GetTransform().SetPosition(path->CurrentNode().Position());
    while (true) {
        auto& goal = path->NextNode();
        // The pace comes from the point it leaves, waiting and animation from the one it reaches.
        // With speed 1, "Road speed 1.5" covers a way of 3 in 2 seconds. The pace must be above
        // zero, as the way is divided by it.
        float pace = speed * TownNodePathData::Read(path->CurrentNode().GetObject().name).speedMult;
        float way = glm::length(goal.Position() - GetTransform().Position());
        // Where the path turns, the goal is the point it stands on, and it must not walk on the
        // spot.
        animator.SetBool("moving", way > 0);
        animator.SetFloat("walkingSpeed", pace * 2);
        co_await Tween::Move(this, goal.Position(), way / pace).Ease(Ease::Linear);
        auto there = TownNodePathData::Read(goal.GetObject().name);
        if (!there.anim.empty()) animator.SetTrigger(there.anim);
        if (there.isLooking || there.waitTime > 0) animator.SetBool("moving", false);
        co_await Seconds(there.waitTime);
        path->ReachedNode();
    }
}
