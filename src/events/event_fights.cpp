// Map events that lead into a fight.
#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/turn_brains.h"
#include "battle/flow/encounter_data.h"
#include "classes/class_scriptable.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/random_extensions.h"
#include "engine/numbers.h"
#include "events/event_run.h"
#include "events/map_event_actions.h"
#include "events/map_event_button.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "map/map_ui.h"
#include "map/option_popup.h"
#include "zones/weighted_tiles.h"

REFLECTION_TYPE(MapEventActionFightClone, MapEventAction, hpMultiplier, lessEnergiesToDraw, minEnergiesToDraw,
                doppelganger)

namespace {

using Enemies = std::vector<Shared<EnemyAIBase>>;

// There is no way back from it. The run remembers the first enemy, so that it stays so after a restart.
void OpenEncounter(std::shared_ptr<EncounterData> encounter) {
    // Read before the encounter is moved into the popup below, after which the pointer is empty.
    // At least one enemy must be in it.
    Hero().SavedEventData = encounter->EnemyBrainInstance[0]->enemyID;
    auto* popup = Map::Instance()->mapUI->OpenPopup("EncounterPopup");
    popup->SetupEnemy(std::move(encounter), true);
    popup->Setup(EventRun::Tile());
}

bool IsTough(const EnemyAIBase& enemy) {
    return enemy.enemyType == EnemyType::Elite || enemy.enemyType == EnemyType::Boss;
}

void AnnounceFight(MapEventButton& button, bool tough = false) {
    button.AddNote({"Events", tough ? "event_hard_fight" : "event_fight"});
}

// The main enemy and its companions are drawn from this one stream, one after the other. Changing
// the order of the draws changes who appears for a given seed.
SeededRandom& EnemyStream() { return EventRun::Tile().SeedSubSystem().EnemySeededSystem.Random; }

// Scenery and seed come from the tile, so callers choose only who fights. The seed belongs to the
// same subsystem as EnemyStream.
void Fight(const Enemies& enemies, const Shared<AllyScriptable>& ally = nullptr) {
    auto& tile = EventRun::Tile();
    OpenEncounter(std::make_shared<EncounterData>(Encounter{.enemies = enemies,
                                                            .environment = tile.BattleEnviroment(),
                                                            .seed = tile.SeedSubSystem().EnemySeededSystem.seedTest,
                                                            .ally = ally}));
}

// Execute does the whole work: one main enemy, its companions, then the fight. Derived classes
// replace only Ally.
class MapEventActionRandomEnemyTrigger : public MapEventAction {
public:
    REFLECT_TYPE(MapEventActionRandomEnemyTrigger, MapEventAction, allEnemies, companionCount, companions)

    void Setup(MapEventButton& button) override {
        // The enemy isn't drawn until Execute, so the button warns of a hard fight as soon as one
        // of the candidates is tough. Companions don't count for this.
        AnnounceFight(button, std::ranges::any_of(allEnemies, [](auto& enemy) { return IsTough(*enemy); }));
    }
    void Execute() override {
        // The main enemy heads the list and the companions follow, because the run remembers the
        // first one.
        Enemies enemies{GetRandom(EnemyStream(), allEnemies)};
        for (auto& companion : TakeRandom(EnemyStream(), companions, companionCount)) enemies.push_back(companion);
        Fight(enemies, Ally());
    }

protected:
    virtual Shared<AllyScriptable> Ally() const { return nullptr; }

private:
    Enemies allEnemies;     // one of them ...
    int companionCount = 0; // ... with so many of those at most
    Enemies companions;
};

class MapEventActionRandomEnemyTriggerForcedAllies : public MapEventActionRandomEnemyTrigger {
    REFLECT_TYPE(MapEventActionRandomEnemyTriggerForcedAllies, MapEventActionRandomEnemyTrigger, forcedAlly)

    Shared<AllyScriptable> Ally() const override { return forcedAlly; }

    Shared<AllyScriptable> forcedAlly; // fights beside the hero
};

struct EnemyAndCompanionMapEventData {
    Shared<EnemyAIBase> enemy;
    int companionCount = 0;

    REFLECT(EnemyAndCompanionMapEventData, void, enemy, companionCount)
};

// One of several enemies, with companions of its own choice.
class MapEventActionRandomEnemyTriggerCompanions : public MapEventAction {
    REFLECT_TYPE(MapEventActionRandomEnemyTriggerCompanions, MapEventAction, allEnemies)

    void Setup(MapEventButton& button) override {
        // Warns as above if one possible enemy is tough, since the draw comes later.
        AnnounceFight(button, std::ranges::any_of(allEnemies, [](auto& one) { return IsTough(*one.enemy); }));
    }
    void Execute() override {
        auto& [enemy, companionCount] = GetRandom(EnemyStream(), allEnemies);
        Enemies enemies{enemy};
        // A copy, because GetAndRemove takes entries out and the definition belongs to the shared
        // enemy asset. Working on the original would leave fewer allies for later fights.
        auto allies = enemy->alliesDefinition;
        // Ends early when the allies run out: a companionCount of 3 with two entries gives two
        // companions. Taking each one out also keeps the same entry from being drawn twice.
        for (int i = 0; i < companionCount && allies.HasElements(); i++)
            enemies.push_back(allies.GetAndRemove(&EnemyStream())->enemy);
        Fight(enemies);
    }

    std::vector<EnemyAndCompanionMapEventData> allEnemies;
};

// Opens after the next won battle.
class MapEventActionAfterBattle : public MapEventAction {
    REFLECT_TYPE(MapEventActionAfterBattle, MapEventAction, eventData)

    void Execute() override {
        // Only notes the ID in the run's record; nothing opens here. The save keeps the note if
        // the game is closed before the battle.
        Record().afterBattleEventID = eventData->eventData.eventID;
        EventRun::Save();
    }

    Shared<MapEventAsset> eventData;
};

} // namespace

// One action not aimed at its owner, on one card, is enough. An empty inventory yields false.
static bool CanHurt(const ItemData& cards) {
    return std::ranges::any_of(cards.itemData, [](auto& card) {
        return std::ranges::any_of(card.itemInfo->baseStats.actions, [](auto& action) { return !action.self; });
    });
}

// Merely takes seed and scenery from the tile. The other overload needs no tile, just these two
// values.
std::shared_ptr<EncounterData> MapEventActionFightClone::MakeEncounter(const MapTile& tile) const {
    return MakeEncounter(tile.Seed(), tile.BattleEnviroment());
}

// Builds the fight in two steps. First a clone of the hero gets a skill plan and, if needed, other
// cards; then, once the encounter has made an enemy of it, that enemy's life, energy, perks and
// identity are set. The hero's own state is only read.
std::shared_ptr<EncounterData> MapEventActionFightClone::MakeEncounter(int seed, const std::string& environment) const {
    auto& hero = Hero();
    auto reflection = PlayerState::CloneFrom(hero);
    reflection->id = "Doppelganger Devor";
    // A generator of its own: the SeedSubSystem is a temporary that ends with this line, so its
    // stream has to be copied. The tile's streams are not advanced.
    SeededRandom random(SeedSubSystem(seed).ItemsSeededSystem.Random); // the same after a restart
    reflection->AutoClassSkillData.conditionJson = RandomSkillPlan(hero.playerClass, random);
    // Nobody puts it off by laying his own weapons aside.
    if (auto& cards = *reflection->currentInventory; !CanHurt(cards)) {
        // Clears the cloned cards before the starting ones of the class are put into their usual
        // slots, so that old and new don't compete for space.
        cards.Init(PlayerState::inventorySize, {});
        for (auto& card : hero.currentClassData()->startingInventory->itemData)
            reflection->AddItem(WholeCard{card.id}, card.slot, true);
    }
    auto encounter =
        std::make_shared<EncounterData>(Encounter{.heroes = {reflection}, .environment = environment, .seed = seed});

    auto& enemy = *encounter->EnemyBrainInstance[0];
    // Both are references: writing to stats changes the enemy in the encounter, while own is the
    // hero's and must stay untouched.
    auto &stats = *enemy.baseStats, &own = hero.baseStats;
    // Has to be set before CurrentHP, which is a share of the new MaxHP(). Leaving perks aside, a
    // hero with 30 of 60 and a multiplier of 0.5 meets a reflection with 15 of 30.
    stats.BaseMaxHp = float(Round(own.BaseMaxHp * hpMultiplier));
    // A hero with a single point left has one, too: who never lived can't fall, and nobody would win.
    stats.CurrentHP = std::max(1.f, float(Round(own.CurrentHP / own.MaxHP() * stats.MaxHP())));
    // Draws less than the hero, but not below the minimum. With 1 less and a minimum of 2, a hero
    // who draws 4 faces 3, and one who draws 2 faces 2.
    stats.BaseEnergyDraw = std::max(minEnergiesToDraw, own.BaseEnergyDraw - lessEnergiesToDraw);
    stats.AddPerk(doppelganger->traits);
    enemy.enemyName = doppelganger->enemyName;
    // Find looks for this ID, and OpenEncounter stores it as the run's SavedEventData, so it must
    // be the asset's and not the clone's.
    enemy.enemyID = doppelganger->enemyID;
    enemy.canBeCaptured = doppelganger->canBeCaptured;
    enemy.enemyToCapture = doppelganger->enemyToCapture;
    return encounter;
}

// Leads from an enemy's ID back to the action that makes it, by walking the events of all zones.
// The first match wins, so two such actions with the same doppelganger can't be told apart.
// Returns null if there is none; the pointer belongs to the event asset. Each clone fight must
// have its doppelganger set, as it is read unchecked.
const MapEventActionFightClone* MapEventActionFightClone::Find(std::string_view enemyID) {
    for (auto& zone : AssetDataManager::Instance()->MapEventsByZone)
        for (auto& event : zone.mapEventAssets)
            for (auto& [actions] : event->ActionList)
                for (auto& action : actions)
                    if (auto* fight = dynamic_cast<const MapEventActionFightClone*>(action.Get()))
                        if (fight->doppelganger->enemyID == enemyID) return fight;
    return nullptr;
}

void MapEventActionFightClone::Setup(MapEventButton& button) { AnnounceFight(button); }
void MapEventActionFightClone::Execute() { OpenEncounter(MakeEncounter(EventRun::Tile())); }
