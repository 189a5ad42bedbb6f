// A lesson of the game, as data: what is said, and then, one after the other, what is shown and done.
#pragma once

#include "core/common_types.h"
#include "core/tutorial_type.h"
#include "engine/definition.h"
#include "engine/text/texts.h"

// Where the speech stands; it steps aside when it would cover what it speaks about.
enum class TutorialPosition { TOP, CENTER, BOTTOM, MID_TOP, BOTTOM_BOTTOM };
REFLECT_ENUM(TutorialPosition, TOP, CENTER, BOTTOM, MID_TOP, BOTTOM_BOTTOM)

// What a step waits for.
enum class TutorialUntil {
    Tap,             // anywhere
    EnergiesUsed,    // as many as its count says, or the turn has ended
    TurnEnded,       // of the hero
    PreviewOpened,   // of a card
    InventoryOpened, // on the map
    InventoryClosed,
    CardEquipped, // its card has left the backpack
    Pressed,      // what it points at; or, where it has a time, a while has passed
    Told          // by who shows the lesson, and closes it then
};
REFLECT_ENUM(TutorialUntil, Tap, EnergiesUsed, TurnEnded, PreviewOpened, InventoryOpened, InventoryClosed, CardEquipped,
             Pressed, Told)

class TutorialAction : public Definition {
public:
    REFLECTED_TYPE(TutorialAction)

    // ---- Before it begins
    std::vector<EnergyType> hand; // in place of the energies that were drawn
    int card = 0;                 // its ItemID: lies in the hero's backpack then

    // ---- What it points at, named as in scripts; or "Energy", "Card", "FreeCell" and "NextTile"
    std::string point;     // none: it only waits
    std::string goal;      // where that shall be dragged
    bool hold = false;     // the finger stays on it
    bool onlyLook = false; // no finger reaches it meanwhile

    // ---- Its end
    TutorialUntil until = TutorialUntil::Tap;
    int count = 1;
    float timeToWait = 0; // seconds; after a third of them a tap anywhere is enough
};

class TutorialData : public Definition {
public:
    REFLECTED_TYPE(TutorialData)

    TutorialType tutorial = TutorialType::None;     // as the definition is called
    int tutorialID = 0;                             // saved, so it stays
    std::vector<Shared<TutorialData>> requirements; // to be completed before

    std::vector<LocalizedText> localizedText; // page by page
    LocalizedText dialogOwnerName;
    bool warrior = false, evilWarrior = false; // who speaks, when it isn't the master
    TutorialPosition position = TutorialPosition::CENTER;
    bool sequence = false; // each line speaks about the step of the same number, at a place of its own
    std::vector<TutorialPosition> textPositions;

    bool blockInput = false; // nothing but what is pointed at can be touched
    bool overlay = false;    // and all the rest is dark
    std::vector<Shared<TutorialAction>> tutorialActions;

    static constexpr size_t unlisted = 1;
    void AfterRead();
};
