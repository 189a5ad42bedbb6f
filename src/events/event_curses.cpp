// Map events that give, take and strengthen curses.
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/random_extensions.h"
#include "events/event_run.h"
#include "events/map_event_actions.h"
#include "events/map_event_button.h"
#include "map/map.h"
#include "perks/dialogs/curse_popups.h"
#include "perks/dialogs/pick_modifier_popup.h"
#include "perks/modifiers/modifier.h"
#include "services/crash_report_context.h"
#include "zones/tower_manager.h"

REFLECTION_TYPE(MapEventActionRemoveModifier, MapEventAction, modifierToRemove)

namespace {

using Curses = std::vector<Shared<Modifier>>;

// Handed out by reference, so each draw advances the tile's own stream and the next one continues
// from there.
SeededRandom& ModifiersStream() { return EventRun::Tile().SeedSubSystem().ModifiersSeededSystem.Random; }

// Filters a copy, so the hero keeps the curses that have no stronger form. Whatever is returned
// here has a Stronger() that isn't null, which Strengthen relies on.
Curses Upgradable() {
    auto curses = Hero().AllModifiers;
    std::erase_if(curses, [](auto& curse) { return !curse->Stronger(); });
    return curses;
}

// The candidates are collected once, before the loop, and the stronger forms don't join them. So a
// curse rises by one step per call at most, and a count of 3 with two candidates ends after two
// rounds.
void Strengthen(int count, const char* source) {
    auto& hero = Hero();
    auto candidates = Upgradable();
    for (; count > 0 && !candidates.empty(); count--) {
        auto curse = GetRandom(ModifiersStream(), candidates);
        // Goes by ID, so further copies of the drawn curse leave the candidates as well and stay
        // as they are on the hero.
        std::erase_if(candidates, [&](auto& other) { return other->ID == curse->ID; });
        auto& held = hero.AllModifiers;
        // erase needs a real position. There is one because the candidates were taken from this
        // very list and each is drawn once at most.
        held.erase(std::find(held.begin(), held.end(), curse));
        auto next = curse->Stronger();
        CrashReportContext::TrackActionRemoveCurse(
            curse.get(), "Map Event Action Upgrade Modifier (Removed downgraded modifier version)");
        hero.AddModifier(next->ID);
        CrashReportContext::TrackActionAddCurse(next.get(), source);
        // Saved when the weaker form is out and the stronger one in, and before the popup, so the
        // result doesn't depend on the dialog opening.
        EventRun::Save();
        if (auto* dialog = EventRun::OpenDialog<ModifierUpgradePopup>("ModifierUpgradePopup")) dialog->Setup(next);
    }
    // Told once for all rounds, and also when there was nothing to strengthen.
    LiveScene::Tell(LiveScene::Kind::Map, OnModifiersUpdatedEvent());
}

void Offer(std::vector<int> offered, std::vector<int> others) {
    if (auto* dialog = EventRun::OpenDialog<PickModifierPopup>("PickModifierPopup"))
        dialog->Setup(std::move(offered), std::move(others));
}
const std::vector<int>& PendingOffer() { return Record().PendingModifiersToSelect; }

class MapEventActionPickModifier : public MapEventAction {
    REFLECT_TYPE(MapEventActionPickModifier, MapEventAction, RarityFilter, filter)

    void Setup(MapEventButton& button) override { button.AddNote({"Events", "event_curse_new"}); }
    void Execute() override {
        auto& tower = *TowerManager::Instance();
        // With filter set, the choice is among curses of RarityFilter that the hero doesn't own;
        // otherwise the tower decides for its current floor.
        auto all = filter ? tower.GetAllNotOwnedModifiers(RarityFilter) : tower.GetCurrentFloorModifiers({});
        // An offer already on record goes before a fresh one, so the player meets the same curses
        // again instead of new ones.
        auto offered = PendingOffer().empty() ? all : PendingOffer();
        // The minimum matters: a plain resize to 2 would pad a shorter list with zeros as IDs.
        // Five curses become two, a single one stays alone.
        offered.resize(std::min(offered.size(), size_t(2)));
        Record().HasRerolledModifiers = true;
        // The full list goes along as the second argument, beside the two that are offered.
        Offer(std::move(offered), std::move(all));
    }

    Rarity RarityFilter = Rarity::COMMON;
    bool filter = false; // else as on a floor of the tower
};

class MapEventActionRemoveRandomModifier : public MapEventAction {
    REFLECT_TYPE(MapEventActionRemoveRandomModifier, MapEventAction)

    void Setup(MapEventButton& button) override { button.AddNote({"Events", "event_curse_lost_any"}); }
    void Execute() override {
        auto& held = Hero().AllModifiers;
        if (held.empty()) return;
        // A copy of the pointer, not a reference into the list: the entry is erased next, while
        // the report and the popup still need the curse.
        auto curse = GetRandom(ModifiersStream(), held);
        // Takes out the first entry with that ID. The draw came from the same list, so there is
        // one.
        held.erase(std::find_if(held.begin(), held.end(), [&](auto& other) { return other->ID == curse->ID; }));
        EventRun::Save();
        CrashReportContext::TrackActionRemoveCurse(curse.get(), "Map Event Action Removed Modifier");
        if (auto* dialog = EventRun::OpenDialog<ModifierRemovedPopup>("ModifierRemovedPopup")) dialog->Setup(curse);
        LiveScene::Tell(LiveScene::Kind::Map, OnModifiersUpdatedEvent());
    }
};

class MapEventActionUpgradeModifier : public MapEventAction {
    REFLECT_TYPE(MapEventActionUpgradeModifier, MapEventAction, upgradeCount)

    void Setup(MapEventButton& button) override { button.AddNote({"Events", "event_curse_worse"}); }
    void Execute() override { Strengthen(upgradeCount, "Map Action Upgrade Modifier Event"); }

    int upgradeCount = 1;
};

// Strengthens only if there are enough curses for the full upgradeCount. With a count of 2 and one
// curse that can grow, none is strengthened and a new one is offered. Setup and Execute each ask
// CanUpgrade, so the note holds as long as the curses don't change in between.
class MapEventActionUpgradeOrPickModifier : public MapEventAction {
    REFLECT_TYPE(MapEventActionUpgradeOrPickModifier, MapEventAction, upgradeCount, upgradeModifierPathText,
                 pickModifierPathText)

    bool CanUpgrade() const { return int(Upgradable().size()) >= upgradeCount; }

    void Setup(MapEventButton& button) override {
        button.AddNote(CanUpgrade() ? upgradeModifierPathText : pickModifierPathText);
    }
    void Execute() override {
        // Unlike MapEventActionPickModifier, the other branch offers the whole list uncut and
        // passes no others.
        if (CanUpgrade()) Strengthen(upgradeCount, "Map Action Upgrade Or Pick Modifier Event");
        else
            Offer(PendingOffer().empty() ? TowerManager::Instance()->GetCurrentFloorModifiers({}) : PendingOffer(), {});
    }

    int upgradeCount = 1;
    LocalizedText upgradeModifierPathText{"Events", "event_curse_worse"},
        pickModifierPathText{"Events", "event_curse_new"};
};

} // namespace

void MapEventActionRemoveModifier::Setup(MapEventButton& button) { button.AddNote({"Events", "event_curse_lost"}); }
void MapEventActionRemoveModifier::Execute() {
    // Without a curse set nothing happens at all: no save, no popup, no message to the map.
    if (!modifierToRemove) return;
    Hero().RemoveModifier(modifierToRemove->ID);
    CrashReportContext::TrackActionRemoveCurse(modifierToRemove.get(), "Map Event Action Remove Modifier");
    EventRun::Save();
    if (auto* dialog = EventRun::OpenDialog<ModifierRemovedPopup>("ModifierRemovedPopup"))
        dialog->Setup(modifierToRemove);
    LiveScene::Tell(LiveScene::Kind::Map, OnModifiersUpdatedEvent());
}
