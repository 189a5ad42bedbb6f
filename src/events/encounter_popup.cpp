/*
 * Presents the enemies of an encounter one by one until the player fights or steps back.
 * SetupEnemy collects them, reports them as met, puts the encounter into the run and shows the
 * first. Browse moves enemyIndex, and UpdateEnemyView redraws after a short delay. StartBattle
 * leaves the encounter in the run, while CloseBattle takes it out.
 */
#include "events/encounter_popup.h"

#include "app/localize_smart_text.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/flow/encounter_data.h"
#include "core/current_run.h"
#include "core/life_color.h"
#include "core/quest_events.h"
#include "cosmetics/character_skin_variation.h"
#include "cosmetics/portrait.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/motion/animator.h"
#include "engine/numbers.h"
#include "engine/palette.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "events/event_run.h"
#include "items/inventory.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(EncounterPopup, OptionPopup, enemyViewContainer, leaveButtonContainer, battleButton, leaveButton,
                nextEnemyButton, prevEnemyButton, enemiesCount, HpLabel, EnemyLabel, hpFillBar, levelLocalized,
                inventory, encounterAnimator)
REFLECTION_TYPE(TowerPreEncounterPopup, EncounterPopup)

void EncounterPopup::Open() {
    OptionPopup::Open();
    battleButton->OnClick.Add(this, &EncounterPopup::StartBattle);
    leaveButton->OnClick.Add(this, &EncounterPopup::CloseBattle);
}

void EncounterPopup::SetupEnemy(std::shared_ptr<EncounterData> encounter, bool wasTriggeredFromEvent) {
    OptionPopup::SetupEnemy(encounter, wasTriggeredFromEvent);
    // data is inherited, so the base's SetupEnemy has to run before this loop.
    for (auto& enemy : data->EnemyBrainInstance) {
        AllEnemies.push_back(enemy);
        // Each enemy is reported at once, even if the player doesn't browse to it. The call is
        // virtual, and the tower's popup reports none.
        Acknowledge(*enemy);
    }
    Game().EncounterData = data;
    // A fight that an event has started can't be declined.
    leaveButtonContainer->SetActive(!wasTriggeredFromEvent);
    bool several = AllEnemies.size() > 1;
    for (auto& button : {prevEnemyButton, nextEnemyButton}) button->GetObject().SetActive(several);
    enemiesCount->GetObject().SetActive(several);
    prevEnemyButton->OnClick.Add(this, &EncounterPopup::OnPrevEnemy);
    nextEnemyButton->OnClick.Add(this, &EncounterPopup::OnNextEnemy);
    // An encounter needs at least one enemy; at throws for an empty list.
    ShowEnemy(*AllEnemies.at(0));
}

void EncounterPopup::Acknowledge(const EnemyAIBase& enemy) const {
    QuestEvents::Instance()->OnMonsterAcknowledged.Raise(enemy.enemyID, Calendar::Now());
    // The cards an enemy carries count as seen too.
    for (auto& item : enemy.currentInventory->itemData) EventRun::Acknowledge(*item.itemInfo, true);
}

// ---- the choice

void EncounterPopup::StartBattle() {
    // Another tap while the popup closes would start the battle twice.
    if (IsClosing()) return;
    Close();
    Map::Instance()->StartBattle();
}

void EncounterPopup::CloseBattle() {
    if (IsClosing()) return;
    // SetupEnemy stored it before the player had decided.
    Game().EncounterData = nullptr;
    EndOption(false);
    Close();
}

// ---- the enemy on show

void EncounterPopup::Browse(int step, const char* trigger) {
    int count = int(AllEnemies.size());
    // Adding count keeps the remainder from going negative: with three enemies, one step back from
    // 0 gives (0 - 1 + 3) % 3 = 2.
    enemyIndex = (enemyIndex + step + count) % count;
    encounterAnimator->SetTrigger(trigger);
    // Quick taps cancel the waiting update, so only the enemy stopped at is built.
    StopTask(showDataRoutine);
    showDataRoutine = StartTask(UpdateEnemyView(0.2f));
}

Task<> EncounterPopup::UpdateEnemyView(float delay) {
    co_await Seconds(delay);
    // The enemy changes a moment into the animation, not at its start.
    ShowEnemy(*AllEnemies[size_t(enemyIndex)]);
}

void EncounterPopup::ShowEnemy(const EnemyAIBase& enemy) {
    auto& stats = *enemy.baseStats;
    enemiesCount->text = std::to_string(enemyIndex + 1) + "/" + std::to_string(AllEnemies.size());
    bool isUnknown = Hero().HasUnknownModifier();
    // The backslashes break up a sequence that older C++ standards read as a trigraph. The numbers
    // stay hidden while the hero has the unknown modifier.
    HpLabel->text = isUnknown ? "?\?/?\?" : NumberText(stats.CurrentHP) + "/" + NumberText(stats.MaxHP());
    hpFillBar->fillAmount = stats.CurrentHP / stats.MaxHP();
    hpFillBar->color =
        LifeColor(hpFillBar->fillAmount, Palette::Get("LifeEmpty"), Palette::Get("LifeHalf"), Palette::Get("LifeFull"));
    levelLocalized->UpdateText(stats.Level);
    LocalizedLabel::Show(*EnemyLabel, {"Enemies", enemy.enemyName});
    inventory->Setup(*enemy.currentInventory, nullptr, enemy.baseStats, CurrentZone().EnemiesHaveShrineUpgradeActive());
    ShowPortrait(enemy);
}

void EncounterPopup::ShowPortrait(const EnemyAIBase& enemy) {
    // Both ways below add a new figure, so the last enemy's has to go first.
    enemyViewContainer->DestroyChildren();
    // This enemy mirrors the hero and is built from the class and skin in its playerState, which
    // therefore must be there. Without it the ordinary portrait is used.
    bool isReflection = enemy.playerState && enemy.enemyID == "doppelganger_derav";
    if (isReflection) {
        CharacterSkinVariation::CreateHero(enemy.playerState->playerClass, enemy.playerState->PlayerDeravSkinSelection,
                                           enemyViewContainer.Get());
        return;
    }
    auto* figure = Object::Instantiate("Figures/Foe", enemyViewContainer.Get());
    figure->FindBelow("Picture")->Need<SpriteRenderer>().sprite = PortraitOf(enemy.enemyName);
}
