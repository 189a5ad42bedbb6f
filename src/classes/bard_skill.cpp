/*
 * Gathers the energies its host consumes as notes and, once the meter is full, turns the next card
 * played into a song. OnItemUse keeps the card and calls Execute, which takes the first recipe
 * that fits the notes or else failSong, replaces older songs and empties the notes. The notes lie
 * in the skill and the charge in the meter, so both must be emptied together.
 */
#include "classes/bard_skill.h"

#include "battle/combatants/character.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/flow/battle_manager.h"
#include "classes/bard_skill_input.h"
#include "classes/bard_skill_song.h"
#include "classes/skill_activation_progress.h"
#include "core/game_events.h"
#include "core/player_state.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "perks/statuses/bard_song_status.h"

REFLECTION_TYPE(BardSkill, SkillDefinition, allRecipes, failSong, canPlayMultipleSongs, whiteEnergiesWhenSong)

int BardSkill::ItemCost() const { return itemUsed ? int(itemUsed->itemInfo->cost->size()) : 1; }

void BardSkill::Bind(Character& character) {
    SkillDefinition::Bind(character);
    Meter().Reset(); // a charge without its notes is no song
    Bus().AddEventListener(this, &BardSkill::OnBardEnergyConsumedEv);
    Bus().AddEventListener(this, &BardSkill::OnItemUse);
    BattleManager::Instance()->OnBattleEnd.Add(this, &BardSkill::OnBattleEnd);
    SkillEnergyInput::Of<BardSkillUIInput>(character).Setup(character);
}

void BardSkill::Unbind() {
    Bus().RemoveEventListener(this, &BardSkill::OnBardEnergyConsumedEv);
    Bus().RemoveEventListener(this, &BardSkill::OnItemUse);
}

IEnergyProjectable* BardSkill::EnergyInput() { return &SkillEnergyInput::Of<BardSkillUIInput>(*SkillHost); }

void BardSkill::OnBardEnergyConsumedEv(const OnBardEnergyConsumedEvent& event) {
    if (!IsHost(event.playerID)) return;
    // The note is stored before the progress, so whoever reacts to the charge finds its notes
    // complete.
    energyTypes.push_back(event.ConsumedEnergy->energyData->EnergyType);
    Meter().AddProgress(1);
}

void BardSkill::OnItemUse(const OnPlayerUseItemEvent& event) {
    // A card played before the meter is full changes nothing here; the notes stay for a later one.
    if (!IsHost(event.playerID) || !Meter().IsFulfilled()) return;
    itemUsed = event.item;
    Execute(*SkillHost);
}

const BardSkillSong& BardSkill::SongOfNotes() const {
    // The first match wins, so where several recipes accept the same notes the order of allRecipes
    // decides.
    auto found = std::find_if(allRecipes.begin(), allRecipes.end(),
                              [&](auto& song) { return song->EvaluateRecipe(energyTypes); });
    return found == allRecipes.end() ? *failSong : **found;
}

void BardSkill::Execute(Character& character) {
    if (!itemUsed) return; // a song is only ever played with a card
    auto& song = SongOfNotes();
    // SongOfNotes hands out failSong itself when nothing fits, so comparing addresses is enough to
    // tell.
    bool played = &song != failSong.get();
    if (played) {
        for (int i = 0; i < whiteEnergiesWhenSong; i++) character.Draw(EnergyType::WhiteEnergy, false);
        TellUsed(song.name);
    }
    TriggerRecipe(song);
    // Sent for a failed song too, with PlayedSong false.
    Bus().Dispatch(OnBardSongPlayEvent{.playerID = character.EventID(), .PlayedSong = played});
    // Not earlier, as SongOfNotes chooses by these notes; left in place, they would mix with those
    // of the next song.
    energyTypes.clear();
    SkillDefinition::Execute(character);
    AddProgress(0, true);
    OnSongExecuted.Raise();
}

void BardSkill::TriggerRecipe(const BardSkillSong& song) {
    auto gives = [&](const std::shared_ptr<StatusEffect>& status) {
        // If several songs may sound together, only one of the same type gives way; otherwise any
        // song does, whatever its type.
        return canPlayMultipleSongs ? status->StatusType() == song.songType
                                    : dynamic_cast<BardSongStatus*>(status.get()) != nullptr;
    };
    // Must come before song.Execute, or the statuses of the new song could be swept away with the
    // old.
    std::erase_if(SkillHost->currentStats->statusEffects, gives);
    for (auto* ally : SkillHost->Allies) std::erase_if(ally->currentStats->statusEffects, gives);
    song.Execute(*SkillHost, *itemUsed);
}

void BardSkill::OnStartTurn() {
    if (!Meter().exhausted) return;
    Meter().SetExhausted(false);
    AddProgress(0, true);
}

void BardSkill::OnBattleEnd() {
    // Bind adds this listener, and it is taken off here, not in Unbind.
    BattleManager::Instance()->OnBattleEnd.RemoveAllOf(this);
    AddProgress(0, true);
}

void BardSkill::OnEndBattleBeforeSaveState(PlayerState& playerState) {
    // The notes go along with the charge, so that no half-finished song is carried into the next
    // battle.
    energyTypes.clear();
    playerState.skillProgress->Reset();
}
