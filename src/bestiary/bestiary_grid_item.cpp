/*
 * Shows one foe of a list and keeps its mark up to date. Setup may run many times on the same
 * component with different foes: it changes the pictures for a new one, replaces the tap handler
 * and ends in RefreshView, which picks the known or unknown view from the discoveries.
 */
#include "bestiary/bestiary_grid_item.h"

#include "battle/combatants/enemy_ai_base.h"
#include "bestiary/discoveries.h"
#include "cosmetics/portrait.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(BestiaryGridItem, Component, extraInfoPanelButton, enemyViewRenders, npcNameLabels, knownView,
                unknownView, notificationIcon)

void BestiaryGridItem::Setup(const Shared<EnemyAIBase>& enemy, std::function<void()> onExtraInfoPanelButtonTapped) {
    // Must be compared before the assignment below, or no foe would ever count as new and the
    // pictures would stay unset.
    bool isNew = NPCData != enemy;
    NPCData = enemy;
    for (auto& image : enemyViewRenders) {
        if (!isNew) break;
        // The fade ends at the alpha read below, so an unfinished one is completed first;
        // otherwise a halfway value such as 0.4 would become the final alpha.
        Tween::CompleteAll(image);
        image->sprite = PortraitOf(enemy->enemyName);
        if (!image->sprite) image->sprite = SpriteRef("sticker:person");
        Tween::Fade(image, image->color.a, 0.2f).From(0);
    }
    for (auto& label : npcNameLabels) LocalizedLabel::Show(*label, enemy->localizedEnemyName);
    // Without this, a reused item would also call the handlers of the foes it showed before.
    extraInfoPanelButton->OnClick.RemoveAllOf(this);
    extraInfoPanelButton->OnClick.Add(this, [this, tapped = std::move(onExtraInfoPanelButtonTapped)] {
        // The callback goes first, so that the refresh shows what it changed.
        tapped();
        RefreshView();
    });
    RefreshView();
}

void BestiaryGridItem::RefreshView() {
    bool isKnown = Discoveries::Knows(*NPCData);
    knownView->SetActive(isKnown);
    unknownView->SetActive(!isKnown);
    notificationIcon->SetActive(HasNews());
}

bool BestiaryGridItem::HasNews() const {
    if (Discoveries::HasNews(*NPCData)) return true;
    // Unseen stories of an unknown foe raise no mark.
    if (!Discoveries::Knows(*NPCData)) return false;
    auto& stories = Discoveries::Of(*NPCData)->LoreQuestStatesByQuestID;
    return std::any_of(stories.begin(), stories.end(), [](auto& story) { return !story.second.HasSeenByTheUser; });
}
