// A game of thimbles. Each try costs more than the last one, and who loses too often sends the hustler home.
// Once he was caught cheating he plays fair.
#include "core/player_state.h"
#include "core/purse.h"
#include "events/event_popup.h"
#include "events/event_run.h"
#include "events/map_event_actions.h"
#include "events/map_event_button.h"
#include "zones/weighted_tiles.h"

namespace {

// What the run remembers, under the title of the game.
struct HustlerDeravEventMetadata {
    bool HasBeenCaughtCheating = false;
    int CurrentTries = 0;

    REFLECT(HustlerDeravEventMetadata, void, HasBeenCaughtCheating, CurrentTries)

    static HustlerDeravEventMetadata Read(const std::string& eventTitle) {
        HustlerDeravEventMetadata metadata;
        // A game not yet played in this run has no entry and gets the defaults: no tries, not
        // caught.
        if (auto* saved = Hero().EventsMetadata.Find(eventTitle)) FromSaveText(*saved, metadata);
        return metadata;
    }
    // Changes only the hero's metadata; saving is a separate step.
    void Write(const std::string& eventTitle) const { Hero().EventsMetadata[eventTitle] = ToSaveText(*this); }
};

// One round of the game. Setup shows the stake of the next try; Execute counts and pays it, then
// opens one of the weighted events as the outcome. eventTitle is the key of the metadata, so the
// dialogs for being caught and for winning need the same title to see the same count.
class MapEventActionHustlerPlayEvent : public MapEventAction {
public:
    REFLECT_TYPE(MapEventActionHustlerPlayEvent, MapEventAction, weightedEvents, failEvent, failExhaustEvent,
                 caughtCheatingEvent, caughtCheatingFail, normalDifficultyLocalizedString,
                 easyDifficultyLocalizedString, eventTitle, maxTries, goldCost)

    float GoldCost() const { return goldCost; }

    void Setup(MapEventButton& button) override {
        auto metadata = HustlerDeravEventMetadata::Read(eventTitle);
        // One more than the count, since this try isn't counted yet. Execute raises the count
        // before it pays, so both arrive at the same stake.
        auto stake = Stake(metadata.CurrentTries + 1);
        auto& text = metadata.HasBeenCaughtCheating ? easyDifficultyLocalizedString : normalDifficultyLocalizedString;
        button.AddPrice(text.With({stake.gold}), stake);
    }

    void Execute() override {
        auto metadata = HustlerDeravEventMetadata::Read(eventTitle);
        metadata.CurrentTries++;
        metadata.Write(eventTitle);
        Purse::OfRun().Pay(Stake(metadata.CurrentTries));
        // Saved before the outcome is drawn, so the try stays counted whatever follows.
        EventRun::Save();

        // With maxTries at 3 the third try is the last: caughtCheatingEvent leaves the draw, and a
        // drawn failEvent is exchanged for failExhaustEvent.
        bool exhausted = metadata.CurrentTries >= maxTries;
        if (exhausted) Take(caughtCheatingEvent);
        // The replacement takes over the weight of failEvent, so the odds of the other outcomes
        // stay as they are. If failEvent isn't in the list, nothing is added.
        if (metadata.HasBeenCaughtCheating)
            if (auto fail = Take(failEvent))
                weightedEvents.Add(std::make_shared<WeightedEventTile>(caughtCheatingFail, fail->weight));
        if (!weightedEvents.HasElements()) return;
        auto outcome = weightedEvents.Get(&EventRun::Tile().SeedSubSystem().EventsSeededSystem.Random)->mapEvent;
        if (exhausted && outcome == failEvent) outcome = failExhaustEvent;
        EventRun::OpenEvent(*outcome);
    }

private:
    // With a cost of 10 and a surcharge of 2 the first try costs 12 and the third 36.
    Price Stake(int tries) const { return {(goldCost + EventRun::TowerSurcharge(goldCost)) * float(tries)}; }

    // Removes the first entry for this event and hands it back, so that its weight can be used
    // again; nullptr if the list has none.
    std::shared_ptr<WeightedEventTile> Take(const Shared<MapEventAsset>& event) {
        auto& list = weightedEvents.list;
        auto found = std::find_if(list.begin(), list.end(), [&](auto& entry) { return entry->mapEvent == event; });
        if (found == list.end()) return nullptr;
        // Copied before the erase, which makes the iterator invalid.
        auto taken = *found;
        list.erase(found);
        return taken;
    }

    WeightedList<WeightedEventTile> weightedEvents;
    Shared<MapEventAsset> failEvent, failExhaustEvent, caughtCheatingEvent, caughtCheatingFail;
    LocalizedText normalDifficultyLocalizedString{"Events", "event_price"};
    LocalizedText easyDifficultyLocalizedString{"Events", "event_play_fair"};
    std::string eventTitle;
    int maxTries = 0;
    float goldCost = 0; // of the first try
};

class HustlerDeravEventPopup : public EventPopup {
    REFLECT_TYPE(HustlerDeravEventPopup, EventPopup)
};

class HustlerDeravCaughtCheatingEventPopup : public EventPopup {
    REFLECT_TYPE(HustlerDeravCaughtCheatingEventPopup, EventPopup, eventTitle)

    bool Prepare(MapEventAsset&) override {
        // Read first, so that writing the flag back keeps the tries counted so far.
        auto metadata = HustlerDeravEventMetadata::Read(eventTitle);
        metadata.HasBeenCaughtCheating = true;
        metadata.Write(eventTitle);
        return true;
    }

    std::string eventTitle;
};

// Pays the last stake several times over.
class HustlerDeravWinEventPopup : public EventPopup {
    REFLECT_TYPE(HustlerDeravWinEventPopup, EventPopup, mapEventActionHustlerPlayEvent, eventTitle, winFactor)

    bool Prepare(MapEventAsset& event) override {
        // Both are found by position: the game and the gold must each be the first action of the
        // first decision. Otherwise the gold keeps the amount it came with.
        auto* game = mapEventActionHustlerPlayEvent->FirstAction<MapEventActionHustlerPlayEvent>(0);
        auto* pot = event.FirstAction<MapEventActionGiveCustomGold>(0);
        if (!game || !pot) return true;
        float tries = float(std::max(HustlerDeravEventMetadata::Read(eventTitle).CurrentTries, 1));
        // The stake of the last try times winFactor: three tries at 10 plus a surcharge of 2, with
        // a factor of 2, give 72. The sum has to match Stake. It is set in Prepare because the
        // button is set up afterwards.
        pot->goldToGive = tries * (game->GoldCost() + EventRun::TowerSurcharge(game->GoldCost())) * float(winFactor);
        return true;
    }

    Shared<MapEventAsset> mapEventActionHustlerPlayEvent; // the event whose first decision is the game
    std::string eventTitle;
    int winFactor = 1;
};

} // namespace
