/*
 * Offers curses by id, has one of them chosen or rerolled, and puts it into the run; with an empty
 * offer it shows the view for taking damage instead. Setup is the centre: it builds the views and
 * writes the offer to the run's record, and Reroll goes through it again with a new offer.
 * TakeCurse and TakeDamage clear what is pending, change the hero, tell the map and close. The
 * record carries the offer and the used reroll from one opening to the next.
 */
#include "perks/dialogs/pick_modifier_popup.h"

#include "app/hint.h"
#include "app/popups_overlays_handler.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/live_scene.h"
#include "core/quest_events.h"
#include "core/save_manager.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "perks/modifiers/modifier.h"
#include "perks/modifiers/modifier_views.h"
#include "services/crash_report_context.h"
#include "zones/tower_manager.h"

REFLECTION_TYPE(PickModifierPopup, BasePopUp, modViewPrefab, modViewParent, normalView, noMoreCursesView,
                modifierToggleGroup, continueButton, rerollButton, damageButton, damageLabel, DamageToTake)

namespace {

// Compares types, not ids: another curse of the same type counts as held, because TakeCurse would
// replace that one.
bool HoldsType(const PlayerState& run, ModifierType type) {
    auto& held = run.AllModifiers;
    return std::any_of(held.begin(), held.end(), [&](auto& each) { return each->modifierType == type; });
}

} // namespace

void PickModifierPopup::Awake() {
    BasePopUp::Awake();
    continueButton->OnClick.Add(this, &PickModifierPopup::TakeCurse);
    rerollButton->OnClick.Add(this, &PickModifierPopup::Reroll);
    damageButton->OnClick.Add(this, &PickModifierPopup::TakeDamage);
}

void PickModifierPopup::Setup(std::vector<int> offer, std::vector<int> source) {
    auto& run = Hero();
    auto& record = Record();
    auto& known = AssetDataManager::Instance()->AllModifiersByID();
    // Only an empty list is filled with the known ids, so a reroll keeps the source of the first
    // offer.
    if (source.empty())
        for (auto& [id, modifier] : known) source.push_back(id);

    for (auto& view : modInstantateViews) view->GetObject().Destroy();
    modInstantateViews.clear();
    // The choice belongs to the views just destroyed. Forgetting it, letting all toggles be off
    // and locking Continue bring the popup back to its unchosen state.
    currentModifierSelected = nullptr;
    modifierToggleGroup->allowAllOff = true;
    LockWith(*continueButton, {"Popups", "why_choose"});
    // Saved ids may no longer be known. They go before the loop, where at() would throw for them,
    // and before the emptiness of the offer decides on the view: if 7 is unknown, {7, 12} becomes
    // {12}, and {7} leads to the damage view.
    std::erase_if(offer, [&](int id) { return !known.contains(id); });
    for (int id : offer) {
        auto& curse = known.at(id);
        auto* view = modViewPrefab.Instantiate<ModifierView>(modViewParent.Get());
        view->Setup(curse, modifierToggleGroup.Get(), HoldsType(run, curse->modifierType));
        view->OnModifierSelected.Add(this, &PickModifierPopup::OnModifierSelected);
        modInstantateViews.push_back(view);
    }
    normalView->SetActive(!offer.empty());
    noMoreCursesView->SetActive(offer.empty());
    LocalizedLabel::Show(*damageLabel, run.WarnOf(float(DamageToTake), {"Popups", "curse_damage", {DamageToTake}}));
    rerollButton->GetObject().SetActive(!record.HasRerolledModifiers);
    if (auto* overlays = PopupsOverlaysHandler::Instance()) overlays->ShowUserBackpackOverlay(run);

    // Must be read before the next line moves the offer away.
    record.PendingNoCursesToSelect = offer.empty();
    record.PendingModifiersToSelect = std::move(offer);
    record.PendingModifiersListFrom = std::move(source);
    // Saved as soon as it is shown, so that opening the popup again can bring back the same curses
    // and not a fresh draw.
    Game().saveManager->SaveGameState();
}

void PickModifierPopup::Close() {
    if (auto* overlays = PopupsOverlaysHandler::Instance()) overlays->HideUserBackpackOverlay();
    BasePopUp::Close();
}

void PickModifierPopup::OnModifierSelected(ModifierView* view) {
    // Keeps the curse itself and not the view, which the next Setup destroys.
    currentModifierSelected = view->Modifier;
    LockWith(*continueButton, {});
}

void PickModifierPopup::Reroll() {
    std::vector<ModifierType> shownTypes;
    std::vector<std::string> shownNames;
    // Types and names are gathered first, as Setup destroys the views they are read from.
    for (auto& view : modInstantateViews) {
        shownTypes.push_back(view->Modifier->modifierType);
        shownNames.push_back(view->Modifier->name);
    }
    Game().persistentEventSystem.Dispatch(
        OnPlayerReRolledEvent{.Context = "Re-rolled Level UP Modifiers: " + ToSaveText(shownNames)});
    auto& record = Record();
    // Set before Setup, which reads it to hide the reroll button and saves it together with the
    // new offer.
    record.HasRerolledModifiers = true;
    // The source list goes in by value, so Setup can write the same field of the record without
    // losing it.
    Setup(TowerManager::Instance()->GetCurrentFloorModifiers(shownTypes), record.PendingModifiersListFrom);
}

void PickModifierPopup::TakeCurse() {
    // A second tap while the popup closes would otherwise take the curse again.
    if (IsClosing() || !currentModifierSelected) return;
    auto& run = Hero();
    auto& record = Record();
    auto& taken = *currentModifierSelected;
    // Reported before the lists are cleared, since the message names the options.
    CrashReportContext::TrackActionPopupDecision(GetObject().name,
                                                 "Selected Modifier: " + std::to_string(taken.ID) +
                                                     " From options: " + ToSaveText(record.PendingModifiersToSelect));
    auto check = [&](const std::string& moment) {
        CrashReportContext::TrackActionCheckCurse(&taken, "Pick Modifier Popup " + moment);
    };
    check("Before List Cleanse");
    record.PendingModifiersToSelect.clear();
    record.PendingModifiersListFrom.clear();
    record.HasRerolledModifiers = false;
    check("After List Cleanse");

    // It takes the place of the one of its type. One save holds all of it.
    auto curses = run.AllModifiers;
    // The change is made on a copy and handed over whole. A hero with curses of types A and B who
    // takes another of type B ends up with A and the new one, which stands last.
    auto replaced = std::find_if(curses.begin(), curses.end(),
                                 [&](auto& each) { return each->modifierType == taken.modifierType; });
    // Noted before the erase, which makes the iterator unusable; the quest event below still needs
    // the answer.
    bool isNew = replaced == curses.end();
    if (!isNew) {
        check("Before Mod Replace");
        curses.erase(replaced);
        check("After Mod Replace");
    }
    check("Before Add");
    curses.push_back(currentModifierSelected);
    run.ReplaceModifiers(std::move(curses));
    CrashReportContext::TrackActionAddCurse(&taken, "Pick Modifier Popup");
    // A replacement doesn't count as a curse obtained.
    if (isNew) QuestEvents::Instance()->OnCurseObtained.Raise();
    LiveScene::Tell(LiveScene::Kind::Map, OnModifiersUpdatedEvent());
    Close();
}

void PickModifierPopup::TakeDamage() {
    if (IsClosing()) return;
    auto& record = Record();
    // The flags are cleared before the damage, so that the save below holds the finished choice
    // and the lost health together.
    record.PendingNoCursesToSelect = record.HasRerolledModifiers = false;
    Hero().TakeDamage(float(DamageToTake), "Died by Tower Curse: No more curses");
    LiveScene::Tell(PlayerReceivedMapEventDamage{{}, float(DamageToTake)});
    Game().SavePlayerState(); // sees to a hero who has fallen
    Close();
}
