// What a run still owes its player: choices that a battle, an event or a floor has left open. They stand in the
// run's record until they are made, so that resuming a run is the same as playing it.
#pragma once

#include "core/item_records.h"
#include "engine/task.h"

class BasePopUp;
class ILevelUpDialog;

class OwedChoices {
public:
    // Asks for all of them, one after the other, in the order of the table in the .cpp. Ends when none is left.
    static Task<> AskAll();

    // Fills the dialog of a new level, and keeps and saves what the player does in it.
    static void OfferLevelUp(ILevelUpDialog& dialog);

private:
    struct Row {
        bool (*isOwed)();
        BasePopUp* (*ask)(); // it forgets the choice once it is made
    };
    static const Row rows[];
};
