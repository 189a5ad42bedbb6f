/*
 * Fills and slides in the page of one foe, as it appears in one land at one time of day. Open
 * settles which foe and zone are meant, and RefreshView then draws everything from those two
 * fields and the land's name. The stories are also redrawn alone when a reward is claimed. Showing
 * the page has a lasting effect: the foe's sheet and its stories count as seen afterwards.
 */
#include "bestiary/bestiary_adventure_extra_info_panel.h"

#include "battle/combatants/enemy_ai_base.h"
#include "bestiary/bestiary_adventure_unlocked_zone_tab_content.h"
#include "bestiary/bestiary_events.h"
#include "bestiary/bestiary_lore_quest_item.h"
#include "bestiary/bestiary_manager.h"
#include "bestiary/bestiary_npc_level_info_item.h"
#include "bestiary/discoveries.h"
#include "core/asset_data_manager.h"
#include "core/condition.h"
#include "cosmetics/portrait.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "zones/zone_manager.h"

REFLECTION_TYPE(BestiaryAdventureExtraInfoPanel, Component, backButton, npcRender, zoneIcon, zoneDificultyIcon,
                npcNameLabel, npcKillsLabel, zoneNameLabel, hintLabel, npcInfo, difficultyButtonsContainer,
                storiesTitle, loreQuestsContainer)

void BestiaryAdventureExtraInfoPanel::Awake() {
    backButton->OnClick.Add(this, [] { CityBus().Dispatch(OnBestiaryReturnNPCExtraInfoRequestEvent{}); });
    // This can fire before a foe was ever opened, hence the test for NPCData.
    QuestEvents::Instance()->OnEnemyLoreQuestClaimed.Add(this, [this](auto&, auto&, Date) {
        if (NPCData) PopulateBestiaryLoreQuests(); // the next story begins
    });
}

void BestiaryAdventureExtraInfoPanel::Open(const std::string& zoneGroupName, const std::string& npcID,
                                           Shared<ZoneDefinition> from) {
    GetObject().SetActive(true);
    NPCData = AssetDataManager::Instance()->GetEnemy(npcID);
    ZoneGroupName = zoneGroupName;
    // A foe with a home of its own is shown there once its conditions are met, whatever zone the
    // caller passed. Until then the caller's zone is used.
    bool isAtHome = NPCData->home && Condition::AreMet(NPCData->homeOnce);
    zoneDefinition = isAtHome ? NPCData->home : std::move(from);
    if (auto* state = Discoveries::Of(*NPCData)) state->HasSeenEnemySheet = true;
    RefreshView();
    loreQuestsContainer->GetInParents<ScrollView>()->SetVerticalPosition(1);
    // A slide that is still running is brought to its end first, so that two of them don't move
    // the page at once.
    Tween::CompleteAll(GetObject());
    Tween::MoveAnchoredX(GetObject(), 0, 0.35f).From(1080).Ease(Ease::OutCubic);
}

void BestiaryAdventureExtraInfoPanel::RefreshView() {
    LocalizedLabel::Show(*npcNameLabel, NPCData->localizedEnemyName);
    LocalizedLabel::Show(*hintLabel, NPCData->localizedEnemyDescription);
    npcRender->sprite = PortraitOf(NPCData->enemyName);
    if (!npcRender->sprite) npcRender->sprite = SpriteRef("sticker:person");
    npcInfo->Setup(NPCData, zoneDefinition);

    // The name has to be that of an existing land, since at() throws for an unknown one.
    auto& zoneGroup = *ZoneManager::Instance()->AllZonesByNameMap().at(ZoneGroupName);
    zoneDificultyIcon->sprite = zoneDefinition->zoneDifficultyIcon;
    zoneIcon->sprite = zoneDefinition->zoneView;
    LocalizedLabel::Show(*zoneNameLabel, zoneDefinition->zoneTitle);
    auto* state = Discoveries::Of(*NPCData);
    // A foe without a recorded state shows 0 kills.
    LocalizedLabel::Show(*npcKillsLabel, {"Bestiary", "book_kills", {state ? state->KillCount : 0}});
    PopulateBestiaryLoreQuests();
    // The sign to highlight is found by comparing pointers, so the zone must be the very object
    // that the land lists, not an equal copy. A home outside this land highlights none.
    for (auto& sign : BestiaryAdventureZoneDifficultySelectionButton::ShowAll(zoneGroup, *difficultyButtonsContainer,
                                                                              "Bestiary/TimeSign"))
        sign->ChangeSelectionView(sign->BestiaryZoneDifficulty == zoneDefinition);
    difficultyButtonsContainer->SetActive(zoneDefinition != NPCData->home);
}

// What is new is marked once more, though from now on it has been seen. The first lesson counts once: whoever lives
// there can't be beaten often enough, and has only stories that are finished already.
void BestiaryAdventureExtraInfoPanel::PopulateBestiaryLoreQuests() {
    auto& all = BestiaryManager::Instance()->StoriesOf(*NPCData);
    // Stories may be struck from this list for display, so it is a copy and the manager's own list
    // keeps them all.
    auto stories = all;
    if (zoneDefinition == ZoneManager::Instance()->TutorialZoneDefinition())
        std::erase_if(stories, [](auto& story) { return !story->IsCompleted(); });
    storiesTitle->SetActive(!stories.empty());
    BestiaryLoreQuestItem::ShowAll(stories, NPCData->enemyName, *loreQuestsContainer);
    // This has to come after ShowAll, or the new stories would already be seen when their rows are
    // built. It goes through the full list, including stories filtered out above.
    for (auto& story : all) story->SetSeenByTheUser(true);
}
