// What happens when an item fires: a hit, a shield, a heal, statuses and custom effects, on the foe or on
// the user's own side. An item may have several, one after the other.
#pragma once

#include <map>

#include "core/common_types.h"
#include "engine/definition.h"
#include "engine/object.h"
#include "items/stat_data_float.h"

class AnimationSoundEvent;
class Character;
class CharacterStats;
class ItemActionBaseEffect;
class StatusEffect;

// What is seen and heard of an action.
struct ActionMotion {
    std::string AnimationOverrideControllerName; // below ItemsAnimations/; empty: the fighter doesn't move
    float DeravActionTriggerTime = 0;            // seconds into the motion at which the action lands
    bool ReturnAnimation = false;
    bool WaitAnimationEnd = true;
    float DelayAnimationEnd = 0; // seconds more
    float ActionEffectTriggerTime = 0;
    TemplateRef actionEffect; // an ItemVisualEffect, or none
    bool flies = false;       // its element is seen on the way to whom it hits
    Shared<AnimationSoundEvent> animationSoundEvent;
};

// How one handles things of a kind: a blow, a throw, a bite. Named as its animation.
class ItemMotion : public Definition, public ActionMotion {
public:
    REFLECTED_TYPE(ItemMotion)
    void AfterRead() { AnimationOverrideControllerName = name; }

    std::map<std::string, Shared<AnimationSoundEvent>> soundsOfHits; // by element, instead of animationSoundEvent
    bool leavesHand = false;                                         // the thing is thrown, or eaten
};

class ItemAction : public ActionMotion {
public:
    static constexpr float PIERCE_EXTRA_DAMAGE = 2; // against a shield

    bool FromItem = false;     // and not from a skill or a status
    Character* user = nullptr; // who performs this copy; none as long as it is only written
    bool self = false;         // on the user; with aoe on the whole own side
    StatDataFloat DamageStat, ShieldStat, HealStat;
    bool pierceDamage = false;
    bool aoe = false;
    Element element = Element::normal;
    std::vector<std::shared_ptr<StatusEffect>> debuffs; // for whom the action hits
    std::vector<std::shared_ptr<StatusEffect>> buffs;   // for the user's side
    std::vector<Shared<ItemActionBaseEffect>> CustomEffects;
    TemplateRef challenge;     // the gesture that the player makes first, or none
    Shared<ItemMotion> motion; // where ActionMotion is taken from

    // What effects hold on to from before the action until after it. It ends with this copy of the action.
    std::vector<std::shared_ptr<void>> ongoing;
    static constexpr size_t unlisted = 4; // these, FromItem, user and the motion

    REFLECTED(ItemAction)
    void AfterRead();

    float Damage() const { return DamageStat.Value(); }
    float ShieldAmount() const { return ShieldStat.Value(); }
    float Heal() const { return HealStat.Value(); }
    // What its effects add to each hit, for a fighter or the stats of one elsewhere; either may be none.
    float ExtraDamage(const Character* character, const CharacterStats* characterStats) const;

    ItemAction GetClone() const; // to work with, with statuses of its own

    // Statuses of a kind as the one that they stack to.
    std::vector<std::shared_ptr<StatusEffect>> GetBuffsMerged() const { return MergeStatusEffects(buffs); }
    std::vector<std::shared_ptr<StatusEffect>> GetDebuffsMerged() const { return MergeStatusEffects(debuffs); }
    static std::vector<std::shared_ptr<StatusEffect>>
    MergeStatusEffects(const std::vector<std::shared_ptr<StatusEffect>>& statusEffects);

    void ModifyStatsByEnergies(float RedEffectiveness, float GreenEffectiveness, float BlueEffectiveness,
                               float WhiteEffectiveness, float itemInfluenceMultiplier);
    static void SetupStat(float itemInfluenceMultiplier, StatDataFloat& statData, float redEffectiveness,
                          float greenEffectiveness, float blueEffectiveness, float whiteEffectiveness);
};

// In data files a status is named by its path; the holder gets a copy of its own.
void ReadCustom(const Json& json, std::shared_ptr<StatusEffect>& status, JsonForm form);
void WriteCustom(const std::shared_ptr<StatusEffect>& status, std::string& out, JsonForm form);
