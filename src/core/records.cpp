// What the saved records know of themselves.
#include "core/game_state.h"

// A record that is absent is written as one of defaults: a hero or a build without a class is none.
template <class T> static void DropEmpty(std::shared_ptr<T>& record) {
    if (record && record->Class.empty()) record = nullptr;
}

static bool Holds(const std::vector<int>& ids, int id) { return std::find(ids.begin(), ids.end(), id) != ids.end(); }

void PlayerStateData::AfterRead() {
    if (lastPopupOpened && lastPopupOpened->popupName.empty() && lastPopupOpened->enemyName.empty() &&
        lastPopupOpened->eventID == 0)
        lastPopupOpened.reset();
}

bool PlayerStateData::HasGuardianAngelPerk() const { return Holds(CurrentPerks, 370580); }
bool PlayerStateData::HasGreedyPerk() const { return Holds(CurrentPerks, 639816); }
bool PlayerStateData::HasFirstStrikeModifier() const { return Holds(CurrentModifiers, 288666); }

void ArenaRoundMemento::AfterRead() {
    mementos.resize(slots);
    for (auto& memento : mementos) DropEmpty(memento);
}

void ArenaState::AfterRead() {
    DropEmpty(playerStateData);
    DropEmpty(currentEnemy);
}

void GameState::AfterRead() {
    DropEmpty(currentDeravState);
    auto without = [](const HeroRecord& hero) { return !hero || hero->Class.empty(); };
    std::erase_if(summonedSlimesByClass, without);
    std::erase_if(champions, without);
    std::erase_if(HallOfFameSlimes, [&](auto& entry) { return without(entry.Champion); });
    std::erase_if(AllTowerStates, [&](auto& entry) { return without(entry.Champion); });
}
