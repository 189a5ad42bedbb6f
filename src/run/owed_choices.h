// What a run still owes its player: choices that a battle, an event or a floor has left open. They stand in the
// run's record until they are made, so that resuming a run is the same as playing it.
#pragma once

#include "core/item_records.h"
#include "engine/task.h"

class BasePopUp;
class LevelUpDialog;

class OwedChoices {
public:
    // On the map all of them are asked for; a won battle asks at once for what it has brought itself.
    enum class When { OnMap, BeforeVictory, AfterVictory };

    // One after the other, in the order of the table in the .cpp. Ends when none is left.
    static Task<> Ask(When when);
    // None when it can't be asked for now.
    static LevelUpDialog* AskForNewLevel(const char* dialog = "LevelUpPopupV2");

private:
    struct Row {
        bool (*isOwed)();
        BasePopUp* (*ask)();     // it forgets the choice once it is made
        When when = When::OnMap; // or after a battle as well
    };
    static const Row rows[];
};
