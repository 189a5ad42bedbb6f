#include "core/weighted_list.h"

#include "engine/inspection.h"
#include "engine/json.h"

// Single precision and the order of the list are part of what a seed means.
int GetRandomRouletteWheelSelection(const std::vector<float>& weights, float value) {
    int last = int(weights.size()) - 1;
    for (int i = 0; i < last; i++) {
        value -= weights[size_t(i)];
        if (value <= 0) return i;
    }
    return last;
}

int GetRandomRouletteWheelSelection(const std::vector<float>& weights, SeededRandom* random) {
    float sum = 0;
    for (float weight : weights) sum += weight;
    float value = random ? sum * float(random->NextDouble()) : Chance::Range(0.f, sum);
    return GetRandomRouletteWheelSelection(weights, value);
}

// In place of a weight may stand all that is to be said: {"weight": 5, ...}.
bool ReadWeights(const Json& json, const TypeInfo& itemType, const std::function<void*()>& addItem) {
    if (!json.is_object()) return false;
    if (json.empty()) return true;
    reflection::Mistakes mistakes(JsonForm::Data);
    void* item = addItem();
    auto read = [&](const std::string& field, const Json& value) {
        return mistakes.Try([&] { ReadField(itemType, item, field, value, JsonForm::Data); });
    };
    // The first item tries all names, so that the list gets none for what doesn't exist.
    std::string nameField(itemType.fields[0].name);
    std::vector<std::pair<std::string, const Json*>> known;
    for (auto& [thing, said] : json.items())
        if (read(nameField, thing)) known.emplace_back(thing, &said);
    for (size_t i = 0; i < known.size(); i++) {
        auto& [thing, said] = known[i];
        if (i > 0) item = addItem();
        read(nameField, thing);
        if (!said->is_object()) read("weight", *said);
        else
            for (auto& [field, value] : said->items()) read(field, value);
        if (reflection::inspect) mistakes.Try([&] { reflection::inspect(itemType, item); });
    }
    mistakes.Tell();
    return true;
}
