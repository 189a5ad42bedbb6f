// Three potions of three colours: those of which the hero has the most energies work.
#include "core/player_state.h"
#include "events/event_run.h"
#include "events/map_event_button.h"
#include "perks/powerups/perk.h"

namespace {

// What one event leaves for the next. It is stored as text in the hero's EventsMetadata, so the
// action that writes it and the one that reads it must have the same eventTitle.
struct TheExperimentEventMetadata {
    EnergyType SelectedEnergyType = EnergyType::RedEnergy;

    REFLECT(TheExperimentEventMetadata, void, SelectedEnergyType)
};

class MapEventActionTheExperimentPickPotion : public MapEventAction {
    REFLECT_TYPE(MapEventActionTheExperimentPickPotion, MapEventAction, energyType, successEvent, failEvent, eventTitle)

    void Execute() override {
        auto& hero = Hero();
        // Must come before OpenEvent, whose save then includes the choice.
        hero.EventsMetadata[eventTitle] = ToSaveText(TheExperimentEventMetadata{energyType});
        EventRun::OpenEvent(Works(hero.baseStats.EnergyDeckStored) ? *successEvent : *failEvent); // saves
    }

    // A tie counts as a success for each colour in it: with 3 red, 3 green and 1 blue, the red and
    // green potions work and the blue one fails. In a deck with none of the three, most is 0 and
    // no potion works.
    bool Works(const std::vector<EnergyType>& deck) const {
        auto count = [&](EnergyType type) { return std::count(deck.begin(), deck.end(), type); };
        auto most =
            std::max({count(EnergyType::RedEnergy), count(EnergyType::GreenEnergy), count(EnergyType::BlueEnergy)});
        return most > 0 && count(energyType) == most;
    }

    EnergyType energyType = EnergyType::RedEnergy;
    Shared<MapEventAsset> successEvent, failEvent;
    std::string eventTitle; // under which the run remembers the choice
};

class MapEventActionSucessExperiment : public MapEventAction {
    REFLECT_TYPE(MapEventActionSucessExperiment, MapEventAction, maxHPHiddenPerk, localizedString, eventTitle)

    void Setup(MapEventButton& button) override {
        TheExperimentEventMetadata chosen;
        // If nothing was saved under this title, chosen keeps its default, red.
        if (auto* saved = Hero().EventsMetadata.Find(eventTitle)) FromSaveText(*saved, chosen);
        selectedEnergy = chosen.SelectedEnergyType;
        const char* colour = selectedEnergy == EnergyType::GreenEnergy  ? "color_green"
                             : selectedEnergy == EnergyType::BlueEnergy ? "color_blue"
                                                                        : "color_red";
        // The perk states its life with a sign, the text shows the bare amount.
        button.AddNote(
            localizedString.With({LocalizedText{"Events", colour}, std::abs(maxHPHiddenPerk->ExtraFlatHP())}));
    }
    void Execute() override {
        // Uses the colour that Setup read back, so Setup has to run first; without it this would
        // be red.
        Hero().AddEnergyToDeckState(selectedEnergy, true);
        EventRun::AddPerk(maxHPHiddenPerk, false, "Map Event Action Experiment");
    }

    Shared<Perk> maxHPHiddenPerk;
    LocalizedText localizedString{"Events", "event_potion"};
    std::string eventTitle;
    EnergyType selectedEnergy = EnergyType::RedEnergy;
};

} // namespace
