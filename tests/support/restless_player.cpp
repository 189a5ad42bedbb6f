/*
 * Plays at random through the calls that a real finger would cause: Play picks a deed, Tap and
 * Drag let Something choose where, and Frames moves the game on in between. Every choice is drawn
 * from the one seeded generator, so a draw added or left out anywhere changes all that follows for
 * a seed. Things are listed anew for each choice, because the frames in between may have removed
 * them.
 */
#include "support/restless_player.h"

#include <cstdlib>
#include <filesystem>
#include <iostream>

#include "engine/app.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/rays.h"
#include "engine/scenes.h"
#include "engine/script/names.h"
#include "engine/time.h"
#include "engine/transform.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer_system.h"
#include "engine/ui/selectable.h"
#include "platform/local/local_network.h"
#include "support/finger.h"

// By all players of this run of the tests.
static std::map<std::string, int> seen;

int RestlessPlayer::Number() {
    auto* number = std::getenv("RESTLESS");
    return number ? std::atoi(number) : 0;
}

// With RESTLESS=7, seed 3 becomes 7003 and the patience 20. Unset, 0 or no number at all leaves 3
// and 1.
RestlessPlayer::RestlessPlayer(int seed)
    : playFrame(App::RunFrame), random(seed + 1000 * Number()), patience(Number() ? 20 : 1) {}

RestlessPlayer::~RestlessPlayer() {
    // Play may have left it on, and being static it would reach the next test.
    LocalNetwork::offline = false;
    if (patience == 1) return;
    std::cerr << "seen so far:";
    for (auto& [place, times] : seen) std::cerr << " " << place << " " << times << ",";
    std::cerr << std::endl;
}

// What covers everything swallows touches itself.
bool RestlessPlayer::IsReached(const Thing& thing) {
    // The first hit may be a child of the thing, whose path begins with that of its parent. Where
    // no canvas is hit, only things of the world can be reached.
    auto hits = Canvas::Raycast(thing.point);
    return hits.empty() ? thing.isOfWorld : NumberedPath(*hits[0].object).starts_with(thing.name);
}

std::vector<RestlessPlayer::Thing> RestlessPlayer::Things() {
    std::vector<Thing> things;
    Rect screen{vec2(0), Screen::Size()};
    for (auto* place : Scenes::FindAll<Transform>()) {
        auto& object = place->GetObject();
        if (!Finger::TakesTouches(object) && !object.Get<Collider>()) continue;
        vec2 point;
        if (auto* rect = object.GetRect()) {
            auto area = rect->LocalRect();
            // Anywhere on it, not just the middle: a share of (0.25, 0.5) in an area from (0, 0)
            // to (200, 100) is (50, 50).
            vec2 share(float(random.NextDouble()), float(random.NextDouble()));
            point = vec2(rect->ToWorld(vec3(area.min + share * (area.max - area.min), 0)));
        } else {
            if (!object.Get<Collider>() || !Camera::Main()) continue;
            point = Finger::MiddleOf(object);
        }
        if (screen.Contains(point))
            things.push_back({NumberedPath(object), point, !object.Get<Selectable>(), !object.GetRect()});
    }
    return things;
}

// Now and then it is nothing at all.
RestlessPlayer::Thing RestlessPlayer::Something(bool draggable) {
    auto things = Things();
    if (draggable) std::erase_if(things, [](auto& thing) { return !thing.isDraggable; });
    if (things.empty() || random.Next(12) == 0)
        return {"nothing", vec2(float(random.NextDouble()), float(random.NextDouble())) * Screen::Size()};
    auto any = [&]() -> Thing& { return things[size_t(random.Next(int(things.size())))]; };
    auto *one = &any(), *other = &any();
    // Up to four more draws for one that isn't covered. After that a covered one is taken as well.
    for (int tries = 0; tries < 4 && !IsReached(*one); tries++) one = &any();
    // Of two touched 3 and 5 times, the first wins. A name that is new to the map counts as 0.
    auto& newer = touched[one->name] <= touched[other->name] ? *one : *other;
    touched[newer.name]++;
    return newer;
}

bool RestlessPlayer::FindsSomething() {
    // Looks before it plays a frame, and again after each: a change of scene or a pause in the
    // input gets time to pass.
    for (double began = Clock::unscaledTime; Clock::unscaledTime < began + 30; playFrame()) {
        auto things = Things();
        if (PointerSystem::IsEnabled() && std::any_of(things.begin(), things.end(), IsReached)) return true;
    }
    return false;
}

void RestlessPlayer::Frames(int count) {
    while (count-- > 0 && !Application::quitting) playFrame();
}

void RestlessPlayer::Tell(std::string deed) {
    story.push_back(std::move(deed));
    if (story.size() > (patience > 1 ? 2000 : 60)) story.pop_front();
}

std::string RestlessPlayer::Story() const {
    std::string all;
    for (auto& deed : story) all += deed + "\n";
    return all;
}

void RestlessPlayer::Tap() {
    auto thing = Something();
    Tell("taps " + thing.name);
    // One in four is a double tap. The point stays the same, even if the first tap has put
    // something else there.
    for (int times = random.Next(4) == 0 ? 2 : 1; times > 0; times--) {
        Input::Press(0, thing.point);
        Frames(1 + random.Next(3));
        Input::Release(0);
        Frames(1 + random.Next(3));
    }
}

void RestlessPlayer::Drag() {
    auto thing = Something(random.Next(4) > 0), goal = Something();
    Tell("drags " + thing.name + " to " + goal.name);
    Input::Press(0, thing.point);
    // In one of four drags a second finger comes down for a single frame. Since i begins at 1,
    // neither -1 nor a drawn 0 ever matches.
    int frames = 4 + random.Next(40), other = random.Next(4) == 0 ? random.Next(frames) : -1;
    for (int i = 1; i <= frames; i++) {
        Input::Move(0, glm::mix(thing.point, goal.point, float(i) / float(frames)));
        if (i == other) Input::Press(1, Something().point);
        Frames(1);
        if (i == other) Input::Release(1);
    }
    Frames(random.Next(20));
    if (random.Next(20) == 0) Input::CancelAll();
    else Input::Release(0);
    Frames(1);
}

void RestlessPlayer::LookAround() {
    seen[Scenes::Active().name]++;
    if (Finger::Dialog()) seen[Finger::DialogName()]++;
}

void RestlessPlayer::Play(float seconds) {
    // The time is checked between deeds only, so the last one may run over. Of 100 deeds about 50
    // are taps, 35 drags, 3 the back key, 9 mere waiting, and one each a pause, a lost focus and a
    // switch of the network.
    for (double end = Clock::unscaledTime + seconds * patience; Clock::unscaledTime < end && !Application::quitting;) {
        LookAround();
        int mood = random.Next(100);
        if (mood < 50) {
            Tap();
        } else if (mood < 85) {
            Drag();
        } else if (mood < 88) {
            Tell("goes back");
            Input::KeyDown(Key::Back);
            Frames(1);
        } else if (mood < 89) {
            Tell("looks away");
            App::Pause(true);
            App::Pause(false);
        } else if (mood < 90) {
            Tell("is called");
            Application::ChangeFocus(false);
            Frames(random.Next(5));
            Application::ChangeFocus(true);
        } else if (mood < 91) {
            LocalNetwork::offline = !LocalNetwork::offline;
            Tell(LocalNetwork::offline ? "loses the network" : "has network again");
        } else {
            Frames(random.Next(90));
        }
    }
}
