#include "bestiary/bestiary_npc_level_info_item.h"

#include "battle/combatants/enemy_ai_base.h"
#include "core/game_manager.h"
#include "engine/numbers.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "items/inventory.h"
#include "items/item_data.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(BestiaryNPCLevelInfoItem, Component, nextButton, previousButton, currentLevelLabel, healthLabel,
                inventory, energiesContainer)

void BestiaryNPCLevelInfoItem::Awake() {
    nextButton->OnClick.Add(this, &BestiaryNPCLevelInfoItem::NextLevel);
    previousButton->OnClick.Add(this, &BestiaryNPCLevelInfoItem::PrevLevel);
}

void BestiaryNPCLevelInfoItem::Setup(Shared<EnemyAIBase> enemy, const ZoneDefinition& zone) {
    NPCData = std::move(enemy);
    startingLevel = zone.enemyStartingLevel + 1;
    maxLevel = zone.enemyStartingLevel + int(zone.mapDefinitions.size());
    percentHpPerLevel = zone.extraHPPercentPerLevel;
    flatExtraStartingHp = zone.extraFlatHP;
    extraEnergies = zone.enemyExtraEnergies;
    ShowLevel(startingLevel);
}

const EnemyLevelStats& BestiaryNPCLevelInfoItem::CurrentStatsByLevel() const {
    auto& ladder = NPCData->baseStatsPerLevel;
    size_t step = 0;
    while (step + 1 < ladder.size() && ladder[step + 1].Level <= CurrentLevel) step++;
    return ladder.at(step);
}

void BestiaryNPCLevelInfoItem::ShowLevel(int level) {
    CurrentLevel = level;
    auto& entry = CurrentStatsByLevel();
    auto& stats = entry.stats;
    auto hpPerLevel = float(Round(stats.BaseMaxHp * percentHpPerLevel));
    auto health = NumberText(stats.BaseMaxHp + float(flatExtraStartingHp) + hpPerLevel * float(CurrentLevel));
    // Who mirrors the hero has nothing of its own.
    auto& hero = Game().CurrentPlayerState();
    bool mirrors = entry.currentInventory.empty();
    healthLabel->text = mirrors ? "?\?/?\?" : health + "/" + health;
    LocalizedLabel::Show(*currentLevelLabel, {"Bestiary", "book_level", {CurrentLevel}});
    auto& cards = mirrors && hero ? hero->Inventory : entry.currentInventory;
    inventory->Setup(*ItemData::CreateInstance({3, 2}, cards), nullptr, std::make_shared<const CharacterStats>(stats),
                     false);
    inventory->SetItemsGrabbeable(false);
    UpdateEnergiesView(std::max(1, stats.BaseEnergyDraw + extraEnergies));
}

void BestiaryNPCLevelInfoItem::UpdateEnergiesView(int amount) {
    while (energiesContainer->ChildCount() < amount)
        Object::Instantiate("Bestiary/EnergyDraw", energiesContainer.Get());
    auto icons = energiesContainer->Children();
    for (size_t i = 0; i < icons.size(); i++) icons[i]->SetActive(int(i) < amount);
}
