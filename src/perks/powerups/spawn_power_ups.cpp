// Power-ups that call others into the battle, or tell of a second life.
#include "battle/combatants/character.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/view/battle_character_view.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "engine/numbers.h"
#include "items/item_data.h"
#include "items/item_passive.h"
#include "perks/powerups/die_after_turns_power_up.h"

namespace {

// Calls enemies to its holder's side after every so many counted turns and, with onDie, at the
// holder's fall. Both ways meet in SpawnEnemy, which shares one tally per spawnID with the battle.
class SpawnEnemyPowerUp : public BattlePowerUp {
public:
    std::vector<Shared<EnemyAIBase>> enemiesToSpawn;
    int spawnEnemyOnTurns = 0;
    bool onStartTurn = true, onEndTurn = false; // what counts as a turn
    bool onDie = false;                         // also once when its holder falls
    std::string spawnID;                        // the battle counts all calls under this name together
    float MaxHPSubstractPerSpawn = 0;           // the fraction that each call before takes from the next ones

    std::string IconCount() const override {
        // Counts down: with 3 turns set and 1 passed it shows 2. Without a number of turns it
        // shows nothing.
        return spawnEnemyOnTurns > 0 ? NumberText(spawnEnemyOnTurns - currentTurn) : "";
    }
    void OnBattleStart(Character&) override { currentTurn = 0; }
    void OnPostStartTurn(Character&) override {
        if (onStartTurn) CountAndSpawnEnemy();
        // A holder that reaches another turn may call again at a later fall.
        spawned = false;
    }
    void OnEndTurn(Character&) override {
        if (onEndTurn) CountAndSpawnEnemy();
    }
    void OnTakeDamage(float, Character& character) override {
        // Damage may be reported again after the fall, so the flag lets only the first such report
        // call.
        if (spawned || !onDie || character.IsAlive()) return;
        SpawnEnemy(true);
        spawned = true;
    }

    REFLECT_TYPE(SpawnEnemyPowerUp, BattlePowerUp, enemiesToSpawn, spawnEnemyOnTurns, onStartTurn, onEndTurn, onDie,
                 spawnID, MaxHPSubstractPerSpawn)

protected:
    TextArguments DescriptionArguments() const override { return {spawnEnemyOnTurns}; }

    virtual bool StillCalls(const Character& holder) const { return holder.IsAlive(); }

private:
    void CountAndSpawnEnemy() {
        if (!StillCalls(*powerUpHost)) return;
        // With 3, the third counted turn calls and the count starts over. With 0 or 1, each
        // counted turn calls.
        if (++currentTurn >= spawnEnemyOnTurns) {
            currentTurn = 0;
            SpawnEnemy(false);
        }
    }

    void SpawnEnemy(bool outOfTheFallen) {
        auto& line = *BattleManager::Instance()->enemyBattleManager;
        // Read before the loop and raised after it, so that all enemies of one call are weakened
        // alike, and the first call not at all.
        int callsBefore = line.GetTotalSpawnTiggers(spawnID);
        for (auto& definition : enemiesToSpawn) {
            Activate(0.8f);
            auto* newcomer = Call(*definition);
            // A full side skips this enemy, yet the call as a whole still adds to the tally.
            if (!newcomer) continue;
            Weaken(*newcomer, callsBefore);
            if (newcomer->View) newcomer->View->Arrive(outOfTheFallen ? powerUpHost->View.Get() : nullptr);
        }
        line.AddExtraSpawnTrigger(spawnID);
    }

    // None when its holder's side is full.
    Character* Call(const EnemyAIBase& definition) {
        auto& host = *powerUpHost;
        // The definition is shared, so the newcomer's stats and inventory come from an instance
        // made for this call at the encounter's strength.
        auto enemy = EnemyAIBase::CreateInstance(definition, BattleManager::Instance()->encounter->strength);
        auto* newcomer = host.SpawnAlly(enemy->enemyID, enemy->enemyName, enemy->enemyClass, enemy->baseStats,
                                        enemy->currentInventory, host.isCurrentTurn);
        if (!newcomer) return nullptr;

        newcomer->ItemFrom = host.ItemFrom;
        // A holder that came from a captured soul passes on that soul's perk and its dressing as
        // well as its origin.
        if (auto* soul = dynamic_cast<ItemSummonCapturedEnemyPassive*>(host.ItemFrom.Get())) {
            newcomer->currentStats->AddPerk(soul->CaptureSoulPerk);
            soul->Dress(*newcomer);
        }
        return newcomer;
    }

    void Weaken(Character& newcomer, int callsBefore) const {
        if (callsBefore == 0) return;
        auto& stats = *newcomer.currentStats;
        // With 0.25 and two calls before, 40 health loses Round(40 * 0.5) = 20. However many calls
        // came before, at least 1 is left, and current health follows the maximum so that the
        // newcomer arrives unhurt.
        float cut = float(Round(stats.BaseMaxHp * (MaxHPSubstractPerSpawn * float(callsBefore))));
        stats.CurrentHP = stats.BaseMaxHp = std::max(1.f, stats.BaseMaxHp - cut);
    }

    int currentTurn = 0;
    bool spawned = false; // by its holder's fall
};

// Rises from a holder whose time has run out; not from one that was beaten.
class SpawnEnemyFenixPowerUp : public SpawnEnemyPowerUp {
    REFLECT_TYPE(SpawnEnemyFenixPowerUp, SpawnEnemyPowerUp)

protected:
    // The base asks only whether the holder lives. Here a fallen holder still calls if one of its
    // own timers has triggered its death.
    bool StillCalls(const Character& holder) const override {
        auto timeRanOut = [](auto& powerUp) {
            auto* timer = dynamic_cast<DieAfterTurnsPowerUp*>(powerUp.get());
            return timer && timer->DeathTriggered;
        };
        return holder.IsAlive() || std::ranges::any_of(holder.battlePowerups, timeRanOut);
    }
};

// Shows that the hero will get up once more.
class ResurrectPowerUp : public BattlePowerUp {
public:
    void OnIconCreation(Character& character) override {
        // Without a spare the base is not reached, so no icon is made by it.
        if (!CanResurrect(character)) return;
        BattlePowerUp::OnIconCreation(character);
        Activate();
    }
    void OnResurrect(Character& character) override {
        // Asked again after getting up: the icon stays as long as another spare is left.
        if (!CanResurrect(character)) RemoveIcon();
    }

    REFLECT_TYPE(ResurrectPowerUp, BattlePowerUp)

private:
    static bool CanResurrect(const Character& character) {
        return character.IsPlayer && character.playerState->HasSpareDrop();
    }
};

} // namespace
