// Draws from lists with a seeded stream. The order of the draws is part of what a seed means.
#pragma once

#include "engine/definition.h"
#include "engine/random.h"

template <class T> const T& GetRandom(SeededRandom& random, const std::vector<T>& list) {
    return list.at(size_t(random.Next(0, int(list.size()))));
}

// Up to count different ones, in the order of the draws.
template <class T> std::vector<T> TakeRandom(SeededRandom& random, std::vector<T> list, int count) {
    std::vector<T> taken;
    while (int(taken.size()) < count && !list.empty()) {
        taken.push_back(GetRandom(random, list));
        list.erase(std::find(list.begin(), list.end(), taken.back()));
    }
    return taken;
}

// A copy of a definition to work with. Kinds that copy themselves in a way of their own have a Clone.
template <class T> std::shared_ptr<std::remove_const_t<T>> CloneDefinition(const T& definition) {
    if constexpr (requires { definition.Clone(); }) return definition.Clone();
    else return Copy(definition);
}

template <class T> auto GetRandomScriptable(SeededRandom& random, const std::vector<Shared<T>>& list) {
    return CloneDefinition(*GetRandom(random, list));
}

// Up to count copies, none drawn twice.
template <class T> auto TakeRandomScriptable(SeededRandom& random, std::vector<Shared<T>> list, int count) {
    std::vector<decltype(GetRandomScriptable(random, list))> taken;
    while (int(taken.size()) < count && !list.empty()) {
        taken.push_back(GetRandomScriptable(random, list));
        list.erase(
            std::find_if(list.begin(), list.end(), [&](auto& each) { return each->name == taken.back()->name; }));
    }
    return taken;
}
