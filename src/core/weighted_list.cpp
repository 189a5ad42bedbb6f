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
    reflection::Mistakes mistakes(JsonForm::Data);
    for (auto& [thing, said] : json.items()) {
        void* item = addItem();
        auto read = [&](const std::string& field, const Json& value) {
            return mistakes.Try([&] { ReadField(itemType, item, field, value, JsonForm::Data); });
        };
        bool isThere = read(std::string(itemType.fields[0].name), thing);
        if (!isThere) read("weight", 0); // never drawn
        else if (!said.is_object()) read("weight", said);
        else
            for (auto& [field, value] : said.items()) read(field, value);
        if (isThere && reflection::inspect) mistakes.Try([&] { reflection::inspect(itemType, item); });
    }
    mistakes.Tell();
    return true;
}
