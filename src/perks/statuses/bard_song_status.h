// What a bard's song does to everyone on the bard's side: something at once, and a bonus while it lasts.
#pragma once

#include "perks/statuses/status_effect.h"

class BardSongStatus : public StatusEffect {
public:
    REFLECTED(BardSongStatus)

    int songCost = 0;                               // energies that were sung
    virtual std::vector<float> Numbers() const = 0; // of what it does, as the texts of the song ask for them

    std::string IconCount() const override { return NumberText(songCost); }
    void OnEndTurn(Character&) override { Duration--; }

protected:
    TextArguments TooltipArguments() const override {
        auto numbers = Numbers();
        TextArguments arguments{numbers.begin(), numbers.end()};
        arguments.push_back(Duration);
        return arguments;
    }
};
