/*
 * Offers perks that the hero doesn't own, lets them be rerolled once and gives the chosen one to
 * the hero. Open restores the saved offer or draws one, and PopulatePerkViews shows it and writes
 * its ids back to the run. Those ids are the shared state: RestoredPerks reads them, and
 * OtherPerks leaves them out of later draws. TakePerk clears them, adds the perk, tells map and
 * quests, saves and closes.
 */
#include "perks/dialogs/pick_perk_popup.h"

#include "app/hint.h"
#include "app/popups_overlays_handler.h"
#include "classes/class_scriptable.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/quest_events.h"
#include "core/seed_manager.h"
#include "engine/date.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"
#include "perks/powerups/power_up.h"
#include "services/crash_report_context.h"
#include "services/game_analytics_manager.h"

REFLECTION_TYPE(PickPerkPopup, BasePopUp, perkViewPrefab, perkSelectionContainer, toggleGroup, continueButton,
                rerollButton, alreadyReRolledView)

namespace {

// The size of an offer, the number a reroll needs and the random numbers it skips all follow from
// this.
constexpr size_t offered = 2;

} // namespace

void PickPerkPopup::Open() {
    continueButton->OnClick.Add(this, &PickPerkPopup::TakePerk);
    rerollButton->OnClick.Add(this, &PickPerkPopup::RerollPerks);
    // Without a player state no views are made, and Start then closes the popup.
    if (Game().playerState) {
        PopulatePerkViews(RestoredPerks());
        if (auto* overlays = PopupsOverlaysHandler::Instance()) overlays->ShowUserBackpackOverlay(Hero());
    }
    BasePopUp::Open();
}

// With nothing to choose, as for a hero who has everything, nobody shall be caught here.
void PickPerkPopup::Start() {
    if (AllPerkViews.empty()) Close();
}

void PickPerkPopup::Close() {
    if (auto* overlays = PopupsOverlaysHandler::Instance()) overlays->HideUserBackpackOverlay();
    BasePopUp::Close();
}

PerkOffer::Perks PickPerkPopup::RestoredPerks() {
    PerkOffer::Perks perks;
    // The saved ids lead the outer loop, so the perks return in the order in which they were
    // shown. A perk owned by now is no longer among the candidates and drops out.
    for (int id : Hero().PendingPickPerkOptions)
        for (auto& perk : PerkOffer::NotOwned(Hero(), Hero().currentClassData()->allPosiblePerks))
            if (perk->ID == id) perks.push_back(perk);
    // Those that can't be offered any more are replaced.
    if (perks.size() < offered)
        for (auto& other : DrawOthers(offered - perks.size())) perks.push_back(other);
    return perks;
}

PerkOffer::Perks PickPerkPopup::OtherPerks() {
    auto perks = PerkOffer::NotOwned(Hero(), Hero().currentClassData()->allPosiblePerks);
    auto& shown = Hero().PendingPickPerkOptions;
    // Goes by the saved ids, so the result depends on whether the list has already been rewritten.
    std::erase_if(perks, [&](auto& perk) { return std::find(shown.begin(), shown.end(), perk->ID) != shown.end(); });
    return perks;
}

PerkOffer::Perks PickPerkPopup::DrawOthers(size_t count) {
    auto& random = SeedManager::TileStream(&SeedSubSystem::PerksSeededSystem);
    // After a reroll the draw starts two numbers further on in the tile's stream, past as many
    // numbers as the first offer has perks.
    if (Hero().HasRerolledPickPerks)
        for (size_t first = 0; first < offered; first++) random.Next();
    return PerkOffer::Draw(Hero(), OtherPerks(), count, random);
}

void PickPerkPopup::PopulatePerkViews(const PerkOffer::Perks& perks) {
    for (auto& view : AllPerkViews) view->GetObject().Destroy();
    AllPerkViews.clear();
    SelectedPerk = nullptr;
    toggleGroup->allowAllOff = true;
    LockWith(*continueButton, {"Popups", "why_choose"});

    auto& run = Hero();
    // The ids are rebuilt along with the views, so the record and the screen agree when it is
    // saved.
    run.PendingPickPerkOptions.clear();
    for (auto& perk : perks) {
        auto* view = perkViewPrefab.Instantiate<PerkView>(perkSelectionContainer.Get());
        view->Setup(perk, toggleGroup.Get());
        view->OnPerkSelectedHandler.Add(this, &PickPerkPopup::OnPerkSelected);
        AllPerkViews.push_back(view);
        run.PendingPickPerkOptions.push_back(perk->ID);
    }
    // Asked after the loop, when the saved ids are the new ones. With fewer than two other perks a
    // reroll couldn't fill the offer, so the button is hidden.
    rerollButton->GetObject().SetActive(!run.HasRerolledPickPerks && OtherPerks().size() >= offered);
    alreadyReRolledView->SetActive(run.HasRerolledPickPerks);
    Game().SavePlayerState();
}

void PickPerkPopup::OnPerkSelected(PerkView* view) {
    SelectedPerk = view;
    LockWith(*continueButton, {});
}

void PickPerkPopup::RerollPerks() {
    // Set first, because both the draw and the reroll button depend on it. The draw is an argument
    // and so is finished before PopulatePerkViews clears the old ids; that keeps the perks on show
    // out of the new offer.
    Hero().HasRerolledPickPerks = true;
    PopulatePerkViews(DrawOthers(offered));
}

void PickPerkPopup::TakePerk() {
    // Keeps a second tap during closing from giving the perk twice.
    if (IsClosing() || !SelectedPerk) return;
    auto& game = Game();
    auto& run = Hero();
    auto perk = SelectedPerk->Perk;
    // Has to come before the ids are cleared, since they are part of the message.
    CrashReportContext::TrackActionPopupDecision(GetObject().name,
                                                 "Selected Perk: " + std::to_string(perk->ID) +
                                                     " From options: " + ToSaveText(run.PendingPickPerkOptions));
    // One save holds both: the choice is over, and the hero has the perk.
    run.PendingPickPerkOptions.clear();
    run.HasRerolledPickPerks = false;
    run.AddPerk(perk, true);
    CrashReportContext::TrackActionPerkAdded(perk.get(), "Pick Perk Popup");

    float health = 0;
    bool changesStats = false;
    for (auto& powerUp : perk->allPowerUps)
        if (auto* stats = dynamic_cast<const StatPowerUp*>(powerUp.get())) {
            // Any stat power-up counts, even one without health: the map is then told of a change
            // of 0. Values of 5 and 3 are told as 8.
            changesStats = true;
            health += float(stats->ExtraFlatHP);
        }
    if (changesStats) LiveScene::Tell(LiveScene::Kind::Map, PlayerReceivedMapEventHealth{{}, health});
    QuestEvents::Instance()->OnPerkAcknowledged.Raise(perk->ID, Calendar::Now());
    // Saved after the clearing and the adding, so a later start finds neither the old offer
    // without the perk nor the perk with the offer still open.
    game.SavePlayerState();
    GameAnalyticsManager::TriggerReward("event", "perk_" + std::to_string(perk->ID));
    Close();
}
