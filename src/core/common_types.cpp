/*
 * Reads an energy deck from JSON, either a string of letters or an array of values, replacing what
 * the deck held.
 */
#include "core/common_types.h"

#include "engine/json.h"

void ReadCustom(const Json& json, std::vector<EnergyType>& deck, JsonForm form) {
    deck.clear();
    if (json.is_string()) {
        for (char letter : json.get<std::string>()) {
            // The position is the enum value: B is found at 2, which is BlueEnergy. The letters
            // must keep the order of EnergyType.
            auto type = std::string_view("RGBW").find(letter);
            if (type == std::string_view::npos) throw std::runtime_error("energies are R, G, B and W");
            deck.push_back(EnergyType(type));
        }
        return;
    }
    reflection::RequireArray(json);
    reflection::Mistakes mistakes(form);
    for (auto& item : json) mistakes.Try([&] { ReadValue(item, deck.emplace_back(), form); });
    mistakes.Tell();
}
