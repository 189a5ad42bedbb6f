/*
 * Shows a foe as it stands at one level in a land: its health, its inventory and a row of icons
 * for its energy draw. Setup derives the range of levels from the land and the foe, and ShowLevel
 * then creates an instance for one level and fills the view from it. The buttons step through that
 * range and wrap round at both ends. Setup has to run before any step, since ShowLevel reads the
 * foe and zone stored there.
 */
#include "bestiary/bestiary_npc_level_info_item.h"

#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/enemy_strength.h"
#include "core/game_manager.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "items/inventory.h"
#include "items/item_data.h"
#include "zones/tower_manager.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(BestiaryNPCLevelInfoItem, Component, nextButton, previousButton, currentLevelLabel, healthLabel,
                inventory, energiesContainer)

void BestiaryNPCLevelInfoItem::Awake() {
    nextButton->OnClick.Add(this, &BestiaryNPCLevelInfoItem::NextLevel);
    previousButton->OnClick.Add(this, &BestiaryNPCLevelInfoItem::PrevLevel);
}

void BestiaryNPCLevelInfoItem::Setup(Shared<EnemyAIBase> enemy, Shared<ZoneDefinition> from) {
    NPCData = std::move(enemy);
    zone = std::move(from);
    auto& beside = zone->ExtraEnemiesForBestiary;
    int maps = int(zone->mapDefinitions.size());
    bool isItsBoss = !beside.empty() && beside.front() == NPCData; // who waits on the map after those
    // With a starting level of 10 and 5 maps, an ordinary foe runs from 11 to 15 and the boss
    // stands at 16 alone.
    startingLevel = zone->enemyStartingLevel + 1 + (isItsBoss ? maps : 0);
    maxLevel = isItsBoss ? startingLevel : zone->enemyStartingLevel + maps;
    isClimb = dynamic_cast<const TowerZoneDefinition*>(zone.get());
    if (isClimb) { // from the second floor, the first with a fight, to the top, where the bosses are
        // With a starting level of 10 and 8 floors the top is 19, the only level of a boss; other
        // foes begin at 13.
        maxLevel = zone->enemyStartingLevel + 1 + int(TowerManager::Instance()->allFloorTowerMapDefinitions.size());
        startingLevel = NPCData->enemyType == EnemyType::Boss ? maxLevel : zone->enemyStartingLevel + 1 + 2;
    }
    for (auto& button : {previousButton, nextButton}) button->GetObject().SetActive(startingLevel < maxLevel);
    ShowLevel(startingLevel);
}

void BestiaryNPCLevelInfoItem::ShowLevel(int level) {
    CurrentLevel = level;
    // Takes back the + 1 of Setup: level 11 over a start of 10 gives 0.
    int above = level - 1 - zone->enemyStartingLevel;
    auto met = EnemyAIBase::CreateInstance(*NPCData, {zone.get(), isClimb ? 0 : above, isClimb ? above : 0});
    auto health = NumberText(met->baseStats->MaxHP());
    // Who mirrors the hero has nothing of its own.
    auto& hero = Game().CurrentPlayerState();
    // Has to be read before the hero's items are put in below, after which the inventory may no
    // longer be empty.
    bool mirrors = met->currentInventory->itemData.empty();
    // The backslashes keep the characters from forming a trigraph, which older C++ standards turn
    // into a backslash.
    healthLabel->text = mirrors ? "?\?/?\?" : health + "/" + health;
    LocalizedLabel::Show(*currentLevelLabel, {"Bestiary", "book_level", {CurrentLevel}});
    if (mirrors && hero) met->currentInventory = ItemData::CreateInstance({3, 2}, hero->Inventory);
    inventory->Setup(*met->currentInventory, nullptr, met->baseStats, zone->EnemiesHaveShrineUpgradeActive());
    inventory->SetItemsGrabbeable(false);
    UpdateEnergiesView(met->baseStats->EnergyDraw());
}

void BestiaryNPCLevelInfoItem::UpdateEnergiesView(int amount) {
    // Icons are added but never removed: going from 3 to 2 hides the third, which a later level
    // can show again.
    while (energiesContainer->ChildCount() < amount)
        Object::Instantiate("Bestiary/EnergyDraw", energiesContainer.Get());
    auto icons = energiesContainer->Children();
    for (size_t i = 0; i < icons.size(); i++) icons[i]->SetActive(int(i) < amount);
}
