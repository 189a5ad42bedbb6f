/*
 * Matches collected notes against recipes and carries out the song that they make. By default
 * Execute picks one status by the cost of the card and gives it to the bard and the living allies,
 * while Numbers feeds the description with the range from the first status to the last. TuningSong
 * replaces both and turns on the targets instead; the other songs add no behaviour of their own.
 */
#include "classes/bard_skill_song.h"

#include "battle/combatants/character.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "perks/statuses/bard_song_status.h"

REFLECTION(BardSkillSong, Definition, songName, description, songType, recipe, status)

bool BardSkillSong::EvaluateRecipe(const std::vector<EnergyType>& collected) const {
    // Tests for a beginning, not a full match: no notes fit every song, and A fits A B A. The size
    // is checked first, because std::equal would otherwise read past the end of the recipe.
    return collected.size() <= recipe.size() && std::equal(collected.begin(), collected.end(), recipe.begin());
}

void BardSkillSong::Execute(Character& character, const Item& itemUsed) const {
    if (status.empty()) return;
    // With three statuses a cost of 0 takes the first and a cost of 5 the third. The check for an
    // empty list above also keeps the upper bound from falling below the lower.
    auto cost = std::clamp(itemUsed.itemInfo->cost->size(), size_t(1), status.size());
    Character::StatusEffects song{status[cost - 1]->Clone()};
    // A copy, so the loop is not disturbed if applying a status changes the list of allies.
    auto allies = character.Allies;
    character.ApplyStatusEffect(song, &character);
    for (auto* ally : allies)
        if (!ally->IsDead) ally->ApplyStatusEffect(song, &character);
}

TextArguments BardSkillSong::Numbers() const {
    if (status.empty()) return {};
    auto numbersOf = [](const Shared<StatusEffect>& song) {
        // The cast to a reference throws if a status is not a BardSongStatus.
        return dynamic_cast<const BardSongStatus&>(*song).Numbers();
    };
    auto least = numbersOf(status.front()), most = numbersOf(status.back());
    TextArguments numbers;
    // Pairs the numbers by position: 2 in the first status and 5 in the last become the range 2 to
    // 5. The last must have at least as many numbers as the first; those in between are not read.
    for (size_t i = 0; i < least.size(); i++) numbers.push_back(TextArgument::Range(least[i], most[i]));
    return numbers;
}

// ---- The songs

namespace {

class SongOfValor : public BardSkillSong {
    REFLECT_TYPE(SongOfValor, BardSkillSong)
};
class HealingMelodySong : public BardSkillSong {
    REFLECT_TYPE(HealingMelodySong, BardSkillSong)
};
class SerenadeOfPeaceSong : public BardSkillSong {
    REFLECT_TYPE(SerenadeOfPeaceSong, BardSkillSong)
};
class SymphonyOfTheElementsSong : public BardSkillSong {
    REFLECT_TYPE(SymphonyOfTheElementsSong, BardSkillSong)
};
class HarmonyOfProtectionSong : public BardSkillSong {
    REFLECT_TYPE(HarmonyOfProtectionSong, BardSkillSong)
};
class BalladOfTheVampireSong : public BardSkillSong {
    REFLECT_TYPE(BalladOfTheVampireSong, BardSkillSong)
};
class FranticRhythmSong : public BardSkillSong {
    REFLECT_TYPE(FranticRhythmSong, BardSkillSong)
};

// No song at all: it hurts, and stuns, everybody who has to listen.
class TuningSong : public BardSkillSong {
public:
    int damage = 0;
    std::vector<Shared<StatusEffect>> stunStatus;

    // The item is ignored, so the cost of the card changes nothing. The targets are copied, as a
    // blow may alter the list. Each gets the stun before the damage.
    void Execute(Character& character, const Item&) const override {
        Character::StatusEffects stuns;
        for (auto& stun : stunStatus) stuns.push_back(stun->Clone());
        auto listeners = character.targets;
        for (auto target = listeners.rbegin(); target != listeners.rend(); ++target) {
            if ((*target)->IsDead) continue;
            (*target)->ApplyStatusEffect(stuns, &character);
            (*target)->CalculateAndApplyDamage(float(damage), Element::thunder, false, false, true);
        }
    }

    REFLECT_TYPE(TuningSong, BardSkillSong, damage, stunStatus)

protected:
    TextArguments Numbers() const override {
        int dizzyCards = 0;
        for (auto& stun : stunStatus) dizzyCards += stun->AmountOfOne();
        return {damage, dizzyCards};
    }
};

} // namespace
