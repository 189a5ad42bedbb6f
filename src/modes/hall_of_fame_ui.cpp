/*
 * Fills a wall of portraits from the account's hall of fame, favourites first and hidden ones left
 * out. The portraits hold pointers to the account's own records, so a new favourite or a hidden
 * champion is changed in place and saved at once. Hiding then has the whole wall set up again,
 * while a tap on a portrait opens a popup with its details.
 */
#include "modes/hall_of_fame_ui.h"

#include "app/localize_smart_text.h"
#include "app/popup_manager.h"
#include "app/question_popup.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "cosmetics/player_view_loader.h"
#include "engine/motion/tween.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"
#include "engine/ui/toggle.h"
#include "map/map_player_stats_ui.h"
#include "map/player_map_character_view.h"
#include "modes/champion_view.h"
#include "zones/tower_manager.h"
#include "zones/zone_definition.h"

REFLECTION_TYPE(HallOfFameUI, Component, portraits, hasNotHallOfFameSlimesView)
REFLECTION_TYPE(HallOfFamePortrait, Component, content, playerUICharacterView, difficultyIcon, favoriteToggle,
                deleteButton, portraitButton)
REFLECTION_TYPE(HallOfFameDeravInfoViewPopup, BasePopUp, stats, deravPortrait, classLabel, champion, totalResetsLabel)

// ---- HallOfFameUI

void HallOfFameUI::Setup() {
    std::vector<HallOfFameState*> shown;
    for (auto& state : Account().HallOfFameSlimes)
        if (!state.hidden) shown.push_back(&state);
    // True sorts before false, and stability keeps the account's order within both groups: with B
    // and D as favourites, A B C D becomes B D A C.
    std::ranges::stable_sort(shown, std::greater(), &HallOfFameState::favorite);
    // The last row is then filled up with nulls, which become empty frames: 7 portraits in 3
    // columns get 2 more. An empty list gets none, as 0 leaves no remainder.
    hasNotHallOfFameSlimesView->SetActive(shown.empty());
    while (shown.size() % size_t(portraits->columns)) shown.push_back(nullptr);
    portraits->Show(shown, [](Object& row, HallOfFameState* state) { row.Need<HallOfFamePortrait>().Setup(state); });
}

// ---- HallOfFamePortrait

void HallOfFamePortrait::Awake() {
    portraitButton->OnClick.Add(this, &HallOfFamePortrait::OnPortraitTapped);
    deleteButton->OnClick.Add(this, &HallOfFamePortrait::OnDeleteRequest);
    favoriteToggle->OnChanged.Add(this, &HallOfFamePortrait::OnFavoriteChanged);
}

void HallOfFamePortrait::Setup(HallOfFameState* shown) {
    // The handlers use state without a check, so null must leave nothing to press: content goes
    // and the portrait button is off.
    state = shown;
    content->SetActive(state);
    portraitButton->SetEnabled(state); // an empty frame is part of the wall
    if (!state) return;
    playerUICharacterView->LoadView(state->Champion->Class, state->Champion->playerDeravSkinSelection);
    auto& zones = TowerManager::Instance()->allTowerZonesByDifficulty;
    difficultyIcon->sprite =
        zones[size_t(std::clamp(state->TowerDifficultyLevel, 0, int(zones.size()) - 1))]->zoneDifficultyIcon;
    // Silently, because OnFavoriteChanged would save the game and play the star for a mere
    // display.
    favoriteToggle->SetOnSilently(state->favorite);
}

void HallOfFamePortrait::OnPortraitTapped() {
    PopupManager::Instance()->OpenPopup<HallOfFameDeravInfoViewPopup>("HallOfFameDeravInfoViewPopup")->Setup(*state);
}

void HallOfFamePortrait::OnDeleteRequest() { StartTask(Hide()); }

// The account never forgets one.
Task<> HallOfFamePortrait::Hide() {
    // Kept before the question, since Setup may give this portrait another record while it is
    // open.
    auto* leaving = state;
    bool sure = co_await Ask("ConfirmDeleteChampionPopup");
    if (!sure) co_return;
    leaving->hidden = true;
    Game().saveManager->SaveGameState();
    GetObject().GetInParents<HallOfFameUI>()->Setup();
}

void HallOfFamePortrait::OnFavoriteChanged(bool isFavorite) {
    state->favorite = isFavorite;
    Game().saveManager->SaveGameState();
    auto& star = *favoriteToggle->mark;
    Tween::KillAll(&star);
    if (isFavorite) Tween::Scale(&star, 1, 0.75f).From(0).Ease(Ease::OutElastic);
}

// ---- HallOfFameDeravInfoViewPopup

void HallOfFameDeravInfoViewPopup::Setup(const HallOfFameState& shown) {
    auto& hero = *shown.Champion;
    // Comes first, as the stats below are read from the state of the view that shows him.
    champion->Show(hero);
    stats->Setup(*champion->State());
    deravPortrait->LoadView(hero.Class, hero.playerDeravSkinSelection);
    if (auto heroClass = Game().GetDeravClass(hero.Class))
        LocalizedLabel::Show(*classLabel, heroClass->localizedClassName);
    totalResetsLabel->GetObject().SetActive(shown.TotalResets > 0);
    totalResetsLabel->Setup(shown.TotalResets);
}
