/*
 * Looks up what the account has discovered and tells whether there is something new to look at.
 * Each lookup goes to the live book, so what a caller changes through the pointer changes the
 * account's state. A thing without an entry gives null, which callers have to check.
 */
#include "bestiary/discoveries.h"

#include "battle/combatants/enemy_ai_base.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"

BestiaryGameState& Discoveries::Book() { return Account().BestiaryGameState; }

BestiaryAdventureEnemyGameState* Discoveries::Of(const EnemyAIBase& enemy) {
    return Book().BestiaryAdventureZonesGameState.EnemiesDatabaseByEnemyIDMap.Find(enemy.enemyID);
}
BestiaryClassState* Discoveries::Of(const ClassScriptable& heroClass) {
    // The key is the name of the class value, so renaming that value would cut it off from saved
    // entries.
    return Book().BestiaryClassesGameState.ClassStatesByClassType.Find(std::string(NameOf(heroClass.Class)));
}
BestiaryItemState* Discoveries::Of(const ItemScriptable& item) {
    // Numbers serve as text keys: item 42 is found under "42".
    return Book().BestiaryItemsGameState.ItemsStateByItemID.Find(std::to_string(item.ItemID));
}
BestiaryPerkState* Discoveries::Of(const Perk& perk) {
    return Book().BestiaryPerksGameState.PerksStateByPerkID.Find(std::to_string(perk.ID));
}

bool Discoveries::HasPrize(const LoreQuestStates& stories) {
    return std::any_of(stories.begin(), stories.end(),
                       [](auto& story) { return story.second.IsCompleted && !story.second.WasClaimed; });
}

// A foe that is not known has no news, even if a prize is waiting in one of its stories.
bool Discoveries::HasNews(const EnemyAIBase& enemy) {
    auto* state = Of(enemy);
    return state && state->IsKnown && (!state->HasSeenEnemySheet || HasPrize(state->LoreQuestStatesByQuestID));
}

// Here the class itself says whether it is unlocked, where for a foe the book's IsKnown decides.
bool Discoveries::HasNews(const ClassScriptable& heroClass) {
    auto* state = Of(heroClass);
    return state && heroClass.IsUnlocked() && (!state->HasSeenClassSheet || HasPrize(state->LoreQuestStatesByQuestID));
}
