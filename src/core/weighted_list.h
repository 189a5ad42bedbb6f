// A bag of things with weights, from which one is drawn with a chance in proportion to its
// weight. What was drawn can be put aside until the bag is empty and fills again.
#pragma once

#include "core/common_types.h"
#include "engine/random.h"

// Selects by subtraction; a value on a boundary selects the earlier one. -1 without weights.
int GetRandomRouletteWheelSelection(const std::vector<float>& weights, float value);
// Without a stream the unseeded one is used.
int GetRandomRouletteWheelSelection(const std::vector<float>& weights, SeededRandom* random = nullptr);

// A rule about what may be drawn and what may come back.
template <class T> class IValidator {
public:
    virtual ~IValidator() = default;
    virtual bool IsAValidInstance(const T& item) = 0;
    virtual bool CanBeRecycled(const T& item) = 0;
    virtual void Reset() = 0;
};

// T has a Weight() that may change between draws. Items are shared, never copied.
template <class T> class WeightedList {
public:
    std::vector<std::shared_ptr<T>> list;
    std::vector<std::shared_ptr<T>> usedList; // drawn or filtered out, in the order in which they left
    std::vector<std::shared_ptr<IValidator<T>>> Validators;

    void Add(std::shared_ptr<T> item) { list.push_back(std::move(item)); }
    bool HasElements() const { return !list.empty(); }

    const std::shared_ptr<T>& Get(SeededRandom* random = nullptr) const { return list.at(size_t(Draw(random))); }
    std::shared_ptr<T> GetAndRemove(SeededRandom* random = nullptr) { return GetAndRemoveAtIndex(Draw(random)); }

    std::shared_ptr<T> GetAndRemoveAtIndex(int index) {
        auto item = list.at(size_t(index));
        usedList.push_back(item);
        list.erase(list.begin() + index);
        if (list.empty()) ResetWeights();
        return item;
    }

    void RunFilter() {
        for (size_t i = list.size(); i-- > 0;) {
            auto rejects = [&](auto& validator) { return !validator->IsAValidInstance(*list[i]); };
            if (std::none_of(Validators.begin(), Validators.end(), rejects)) continue;
            usedList.push_back(list[i]);
            list.erase(list.begin() + long(i));
        }
    }

    // Brings back what may be drawn again; the rest leaves the bag for good.
    void ResetWeights() {
        for (auto& validator : Validators) {
            auto keepsHistory = [&](auto& item) {
                return !validator->IsAValidInstance(*item) && validator->CanBeRecycled(*item);
            };
            if (std::none_of(usedList.begin(), usedList.end(), keepsHistory)) validator->Reset();
        }
        for (auto& item : usedList) {
            auto accepts = [&](auto& validator) {
                return validator->CanBeRecycled(*item) && validator->IsAValidInstance(*item);
            };
            if (std::all_of(Validators.begin(), Validators.end(), accepts)) list.push_back(item);
        }
        usedList.clear();
    }

    // With items of its own, so that whoever draws may change their weights.
    WeightedList Clone() const {
        auto clone = *this;
        for (auto* items : {&clone.list, &clone.usedList})
            for (auto& item : *items) item = std::make_shared<T>(*item);
        return clone;
    }

    void FullyReset() {
        list.insert(list.end(), usedList.begin(), usedList.end());
        std::vector<std::shared_ptr<T>> once;
        for (auto& item : list)
            if (std::find(once.begin(), once.end(), item) == once.end()) once.push_back(item);
        list = std::move(once);
    }

private:
    int Draw(SeededRandom* random) const {
        std::vector<float> weights;
        for (auto& item : list) weights.push_back(item->Weight());
        return GetRandomRouletteWheelSelection(weights, random);
    }
};

// In data files {"COMMON": 60, "RARE": 5}: what may be drawn, which is the first field of an item, and its
// weight. Where more is to be said, a list of whole items.
bool ReadWeights(const Json& json, const TypeInfo& itemType, const std::function<void*()>& addItem);
template <class T> void ReadCustom(const Json& json, WeightedList<T>& value, JsonForm form) {
    value.list.clear();
    auto addItem = [&]() -> void* { return value.list.emplace_back(std::make_shared<T>()).get(); };
    if (!ReadWeights(json, T::Type(), addItem)) ReadValue(json, value.list, form);
}
template <class T> void WriteCustom(const WeightedList<T>& value, std::string& out, JsonForm form) {
    reflection::Write(value.list, out, form);
}
