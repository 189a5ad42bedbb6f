// Looks up the account's bestiary entry of an enemy, item or perk; null for what was never met.
#pragma once

#include "core/bestiary_records.h"

class ClassScriptable;
class EnemyAIBase;
class ItemScriptable;
class Perk;

class Discoveries {
public:
    static BestiaryGameState& Book();
    static BestiaryAdventureEnemyGameState* Of(const EnemyAIBase& enemy);
    static BestiaryClassState* Of(const ClassScriptable& heroClass);
    static BestiaryItemState* Of(const ItemScriptable& item);
    static BestiaryPerkState* Of(const Perk& perk);

    template <class T> static bool Knows(const T& thing) {
        auto* state = Of(thing);
        return state && state->IsKnown;
    }
    static bool HasPrize(const LoreQuestStates& stories); // one is finished and not collected yet
    static bool HasNews(const EnemyAIBase& enemy);        // that, or the page of somebody known was never opened
    static bool HasNews(const ClassScriptable& heroClass);
};
