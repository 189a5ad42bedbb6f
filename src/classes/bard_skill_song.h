// A song of the bard: three notes, and what it does to the bard's side. It is the stronger the more the card
// costs that it is played with.
#pragma once

#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/text/texts.h"

class Character;
class Item;
class StatusEffect;
enum class StatusType;

class BardSkillSong : public Definition {
public:
    REFLECTED(BardSkillSong)

    LocalizedText songName, description;
    StatusType songType{};
    std::vector<EnergyType> recipe;
    std::vector<Shared<StatusEffect>> status; // by the cost of the card, from 1

    bool EvaluateRecipe(const std::vector<EnergyType>& collected) const; // whether these notes may lead to it
    virtual void Execute(Character& character, const Item& itemUsed) const;
    LocalizedText Explanation() const { return description.With(Numbers()); } // what it does, to the number

protected:
    virtual TextArguments Numbers() const; // from the cheapest card to the dearest
};
