// The definition of a lesson (TutorialData): its pages of speech and its steps. A step (TutorialAction) points at
// something on the screen and waits until the player has done something.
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
    CardEquipped, // its card lies among those that fight
    Pressed,      // what it points at; or, where it has a time, a while has passed
    Told          // the flow that shows the lesson closes it
};
REFLECT_ENUM(TutorialUntil, Tap, EnergiesUsed, TurnEnded, PreviewOpened, InventoryOpened, InventoryClosed, CardEquipped,
             Pressed, Told)

class TutorialAction : public Definition {
public:
    REFLECTED_TYPE(TutorialAction)

    // ---- Before it begins
    std::vector<EnergyType> hand; // replaces the energies that were drawn
    int card = 0;                 // the ItemID of a card that is put into the backpack

    // ---- What it points at, by the names of TutorialSteps::Find
    std::string point;     // where the hand shows a touch; none: the step only waits
    std::string goal;      // where that shall be dragged
    std::string frame;     // what is lit, where that is more than the point
    bool hold = false;     // the finger stays on it
    bool onlyLook = false; // it is lit, but can't be touched: so there is no hand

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
