// Play It!: energies become notes. Once three stand, the next card plays the song that they make, or none.
#pragma once

#include "classes/skill_definition.h"
#include "core/common_types.h"

class BardSkillSong;
struct OnBardEnergyConsumedEvent;
struct OnPlayerUseItemEvent;

class BardSkill : public SkillDefinition {
public:
    REFLECTED_TYPE(BardSkill)

    std::vector<Shared<BardSkillSong>> allRecipes; // the first that fits is played
    Shared<BardSkillSong> failSong;                // when none does
    bool canPlayMultipleSongs = false;             // side by side
    int whiteEnergiesWhenSong = 0;

    std::vector<EnergyType> energyTypes; // the notes since the last song
    Event<> OnSongExecuted;              // or what was meant to be one

    int ItemCost() const;                     // of the card that plays
    const BardSkillSong& SongOfNotes() const; // that the next card plays

    void Bind(Character& character) override;
    void Unbind() override;
    IEnergyProjectable* EnergyInput() override;
    void OnStartTurn() override;
    void OnEndBattleBeforeSaveState(PlayerState& playerState) override;
    void Execute(Character& character) override;

private:
    TextArguments Numbers() const override { return {whiteEnergiesWhenSong}; }
    void OnBardEnergyConsumedEv(const OnBardEnergyConsumedEvent& event);
    void OnItemUse(const OnPlayerUseItemEvent& event);
    void OnBattleEnd();
    void TriggerRecipe(const BardSkillSong& song);

    Ref<Item> itemUsed;
};
