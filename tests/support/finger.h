// What every automatic player knows: what lies on top and can be touched, how a finger taps and drags, and the one
// step forward that each place of the game offers. The same seed does the same again.
//
//     Finger finger(3);
//     while (Game().InMap() || Game().InBattle()) finger.Step();
//     if (!finger.Tap("Bar/Tavern")) FAIL() << finger.Story();
//
// A touch that can't reach its target isn't made, and answers false. Where the game leaves no way on, Stuck is thrown.
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <set>
#include <stdexcept>

#include "engine/math.h"
#include "engine/object.h"
#include "engine/random.h"

class BasePopUp;
class MapTile;
class PlayerStateData;
class TutorialPopup;

class Finger {
public:
    struct Stuck : std::runtime_error {
        using runtime_error::runtime_error;
    };

    explicit Finger(int seed) : chance(seed) {}

    SeededRandom chance; // of all its choices, and of its player's
    // For who watches; may be none.
    std::function<void()> afterFrame;
    std::function<void(Object& control)> beforeTap; // of a lit button or toggle

    // ---- What is on top

    static Object* Find(std::string_view name, const Object* below = nullptr); // active, named as in scripts; or none
    static bool TakesTouches(const Object& object);                            // itself: presses, clicks, drags, holds
    static vec2 MiddleOf(const Object& object);                                // on the screen
    static std::optional<vec2> Reach(const Object& object); // a point of it that nothing covers, the middle first
    static std::vector<Object*> Controls(const Object* below = nullptr); // lit buttons and toggles that are in reach

    static BasePopUp* Dialog();                   // the one in front, or none
    static std::string DialogName();              // or ""
    static TutorialPopup* Lesson();               // that is seen, or none
    static std::vector<vec2> Fingertips();        // of its hands
    static const PlayerStateData* HeroOnScreen(); // who walks, fights or shops in the arena; else none
    static bool IsBetweenScenes();
    static bool IsAwaited();                        // nothing goes on until the player does something
    static bool OnlyTells(const BasePopUp& dialog); // what has happened: the next start doesn't open it again

    // ---- Time passes in long frames while the finger is up, and nothing is drawn

    void Wait(float seconds);
    bool WaitUntil(const std::function<bool()>& condition, float seconds = 10); // answers whether it came
    void Settle(); // until the player is awaited and what flies in has arrived

    // ---- Touches; none waits for what comes of it

    void Tap(vec2 point);
    bool Tap(const Object& object); // scrolls its list to it first
    bool Tap(std::string_view name, const Object* below = nullptr);
    void Drag(vec2 from, vec2 to);
    bool Drag(const Object& from, const Object& to); // to its middle, whatever lies there
    bool Hold(const Object& object, float seconds = 1);
    bool ScrollTo(const Object& object); // drags its list; answers whether it is in reach then
    void Back();                         // the phone's key
    void Type(std::string_view text);

    void Press(vec2 point); // the parts of a drag, for who does something in between
    void MoveTo(vec2 point);
    void Release();

    // ---- Deeds

    void Step(); // the one of those below that is due, then Settle; a battle is won

    void FollowLesson(); // one touch: the one that the hand shows, or a tap on the arrow of the speech

    void Answer(); // the dialog in front: a card is moved or a button pressed, by chance; sooner or later it closes
    bool MoveCard(const Object& dialog);               // any of its cards onto any cell, counter, anvil or mouth
    std::function<bool(const Object& control)> avoids; // what Answer never presses; may be none

    bool PlayEnergy(); // onto a card that takes it; answers whether there was one
    void PlayTurn();   // all energies, then the end of the turn; stops for a lesson, a dialog or the battle's end
    void HealHero();   // by code
    void FellFoes();   // by code
    void FellHero();   // by code
    int realTurns = 1; // that Step plays of each battle before it fells the foes

    MapTile* NextTile();        // what waits and can be reached, then the key, the door last; or none
    void WalkTo(MapTile& tile); // drags the map until it is in sight, and taps it
    void WalkOn();              // to the next one

    // ---- For failure messages

    void Tell(std::string deed); // touches tell themselves. STORY=1 in the environment prints each at once
    std::string Story() const;   // the last deeds

private:
    void Frame(float seconds);
    void DragLikeTheHand();
    void Fight();

    std::deque<std::string> story;
    vec2 at{0};            // where it is down
    std::set<int> visited; // tiles, by their seeds
};
