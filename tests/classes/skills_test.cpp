// The skills of the classes, by their rules alone.
#include "battle/battle_fixture.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/energy/hand.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/enemy_battle_manager.h"
#include "classes/alchemist_skill.h"
#include "classes/bard_skill.h"
#include "classes/bard_skill_song.h"
#include "classes/berserker_skill.h"
#include "classes/paladin_skill.h"
#include "classes/skill_activation_progress.h"
#include "classes/sorcerer_skill.h"
#include "classes/thief_skill.h"
#include "core/game_events.h"
#include "items/i_energy_projectable.h"
#include "items/inventory.h"
#include "items/item.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "perks/statuses/status_effect.h"

namespace {

using enum EnergyType;

// Sets up a battle and lets it begin, then drives the skill without a screen: through the events
// it listens to, or by calling it directly. Most tests fix the numbers they depend on, such as
// health, charge or thresholds, and work out the expected result from the card's own cost.
class SkillTest : public BattleTest {
protected:
    void Fight(const std::string& playerClass, const std::vector<int>& items = {knife, lid},
               const std::vector<std::string>& enemies = {"MossSnail"}, float charge = 0, int skillLevel = 0,
               bool arena = false) {
        auto hero = MakeHero(items);
        hero->playerClass = playerClass;
        hero->isArena = arena;
        hero->baseStats.SkillLevel = skillLevel;
        // A given charge needs a meter before the battle is set up, here with 100 as its maximum.
        // With 0 the hero is handed over without one being placed here.
        if (charge > 0) {
            hero->skillProgress = std::make_shared<SkillActivationProgress>(100.f);
            hero->skillProgress->currentDamageProgress = charge;
        }
        SetUpBattle(hero, Meet(enemies, 1, arena));
        Battle().Begin();
    }

    // The cast is to a reference, so asking for the skill of another class throws instead of
    // giving null.
    template <class T> T& Skill() const { return dynamic_cast<T&>(*Hero().Skill); }
    SkillActivationProgress& Meter() const { return *Hero().playerState->skillProgress; }
    float Charge() const { return Meter().currentDamageProgress; }
    Item& Card(size_t index) const { return *Hero().inventory->ItemsByRow().at(index); }
    template <class T> void Tell(const T& event) const { Battle().GameEventSystem.Dispatch(event); }
    // Only announces that the card was used. No energy has to be paid, so a test can repeat the
    // same card as often as it likes.
    void Use(Item& item) const {
        Tell(OnPlayerUseItemEvent{.playerID = Hero().EventID(), .item = &item, .itemInfo = item.itemInfo.get()});
    }
    Energy& Draw(EnergyType type) const {
        Hero().Draw(type, false);
        // Counts on the new energy being placed at the end of the hand.
        return *Hero().hand->energies.back();
    }
    // Draws a new energy for each attempt, so what the hand held before doesn't matter. The result
    // tells whether the skill accepted it.
    bool Feed(EnergyType type) const { return Hero().Skill->EnergyInput()->AddEnergy(&Draw(type), false); }
    int Held(EnergyType type) const {
        auto& hand = Hero().hand->energies;
        return int(std::count_if(hand.begin(), hand.end(),
                                 [&](auto* energy) { return energy->energyData->EnergyType == type; }));
    }
    // A missing status counts as 0 stacks, so callers needn't tell absent from empty.
    static int Stacks(const Character& character, StatusType type) {
        for (auto& status : character.currentStats->statusEffects)
            if (status->StatusType() == type) return status->CurrentStacks;
        return 0;
    }
};

} // namespace

TEST_F(SkillTest, EachClassHasItsOwn) {
    for (auto& playerClass :
         {"WARRIOR", "THIEF", "SORCERER", "ALCHEMIST", "BERSERKER", "BARD", "PALADIN", "NECROMANCER"}) {
        auto played = AutomaticBattle::Play(
            Meet({"MossSnail", "PantryAnt"}, 3),
            [&] {
                auto hero = MakeHero();
                hero->playerClass = playerClass;
                // The bard's automatic play is described by songs, that of the others by energy
                // and charge, hence two shapes of JSON. The name is a plain character pointer
                // here; making one side a std::string compares the text and not the addresses.
                hero->AutoClassSkillData.conditionJson =
                    playerClass == std::string("BARD") ? R"({"songsIndex":[0,-1,1]})"
                                                       : R"({"energyConditions":[{"energyType":0,"minCharge":3}]})";
                return hero;
            }(),
            3);
        EXPECT_TRUE(played.ended) << playerClass;
    }
}

TEST_F(SkillTest, WarriorGivesBackWhatHeTook) {
    Fight("WARRIOR");
    Hero().currentStats->CurrentShield = 4;
    Hero().CalculateAndApplyDamage(10, Element::normal, false, false, false);
    // The shield of 4 absorbs part of the 10, and the remaining 6 counts twice: 6 + 6 = 12. The
    // later hit on the foe adds nothing.
    EXPECT_EQ(Charge(), 12); // what went beyond the shield counts for both
    Foe(0).CalculateAndApplyDamage(3, Element::normal, false, false, false);
    EXPECT_EQ(Charge(), 12);

    float health = Hero().currentStats->CurrentHP;
    size_t energies = Hero().hand->energies.size();
    // Firing does everything at once: the charge goes to 0, two energies come, each energy in the
    // hand is filled to 2, and the hero gains health and shield. The hit had used up the old
    // shield, so the 5 is all new.
    Hero().Skill->Execute(Hero());
    EXPECT_EQ(Charge(), 0);
    EXPECT_EQ(Hero().hand->energies.size(), energies + 2);
    for (auto* energy : Hero().hand->energies) EXPECT_EQ(energy->fillPercent, 2);
    EXPECT_EQ(Hero().currentStats->CurrentHP, health + 4);
    EXPECT_EQ(Hero().currentStats->CurrentShield, 5);
}

TEST_F(SkillTest, ThiefStealsAfterDifferentCards) {
    Fight("THIEF", {knife, lid}, {"MossSnail"}, 0, 1);
    // A low maximum lets a few cards fill the meter, whatever they cost.
    Meter().maxDamageProgress = 3;
    auto cost = [&](size_t card) { return float(Card(card).currentCost.size()); };
    Use(Card(0));
    EXPECT_EQ(Charge(), cost(0));
    Use(Card(0)); // the same one again: from the start
    EXPECT_EQ(Charge(), cost(0));

    size_t energies = Hero().hand->energies.size(), theirs = Foe(0).hand->energies.size();
    // Starts with card 1, because card 0 was used last and a repeat would begin the charge again.
    // The cards then alternate until two thefts are made; the limit of 20 keeps a failing skill
    // from looping forever.
    for (int i = 0; i < 20 && Skill<ThiefSkill>().CurrentUses() < 2; i++) Use(Card(size_t(i + 1) % 2));
    Run(1);
    EXPECT_EQ(Hero().hand->energies.size(), energies + 2);
    EXPECT_EQ(Foe(0).hand->energies.size(), theirs - 2);
    // Two uses exhaust the meter for this turn: another card leaves it at 0, and only the end of
    // the turn opens it again.
    EXPECT_TRUE(Meter().exhausted);
    Use(Card(0));
    EXPECT_EQ(Charge(), 0);
    Tell(OnPlayerEndTurnEvent{.playerID = Hero().EventID()});
    EXPECT_FALSE(Meter().exhausted);
}

TEST_F(SkillTest, BerserkerFuryCutsBothWaysAndSavesOnce) {
    Fight("BERSERKER", {knife, lid}, {"MossSnail"}, 50);
    // At a charge of 50 a hit grows by half, dealt or taken. The expected values fit a bonus
    // rounded by itself with ties to even: 3.5 becomes 4 and 7 + 4 = 11, while 12.5 becomes 12 and
    // 25 + 12 = 37.
    for (auto hit : {std::pair(7.f, 11.f), std::pair(25.f, 37.f)}) {
        float dealt = hit.first, taken = hit.first;
        Hero().Skill->DamageMultiplier({}, dealt);
        Hero().Skill->OnDamageTakeMultiplier(Hero(), taken);
        EXPECT_EQ(dealt, hit.second);
        EXPECT_EQ(taken, hit.second);
    }
    Hero().CalculateAndApplyDamage(500, Element::normal, false, true, false);
    EXPECT_EQ(Hero().currentStats->CurrentHP, 25);
    EXPECT_EQ(Charge(), 0);
    // The charge is put back so that only the earlier rescue can explain the death: it works once,
    // even with the same fury as before.
    Meter().currentDamageProgress = 50;
    Hero().CalculateAndApplyDamage(500, Element::normal, false, true, false);
    EXPECT_FALSE(Hero().IsAlive());
}

TEST_F(SkillTest, BerserkerGainsEnergiesAtItsThresholds) {
    Fight("BERSERKER", {knife, lid}, {"MossSnail"}, 24);
    int white = Held(WhiteEnergy);
    auto play = [&](float efficiency) {
        Tell(OnPlayerChargeItem{
            .playerID = Hero().EventID(), .item = &Card(0), .usedEnergy = RedEnergy, .efficiency = efficiency});
    };
    // The step from 24 to 25 crosses a threshold and brings one white energy. The next play stays
    // above it and brings none, but starting a turn above it brings one more.
    play(0.5f);
    EXPECT_EQ(Charge(), 25);
    EXPECT_EQ(Held(WhiteEnergy), white + 1);
    play(1);
    EXPECT_EQ(Held(WhiteEnergy), white + 1);
    Hero().Skill->OnStartTurn();
    EXPECT_EQ(Held(WhiteEnergy), white + 2);

    // Half of the charge is lost after a battle. Both results fit a loss rounded with ties to
    // even: 45 - 22 and 47 - 24 each leave 23.
    for (auto kept : {std::pair(45.f, 23.f), std::pair(47.f, 23.f)}) {
        Meter().currentDamageProgress = kept.first;
        Hero().Skill->OnEndBattleBeforeSaveState(*Hero().playerState);
        EXPECT_EQ(Charge(), kept.second);
    }
}

TEST_F(SkillTest, AlchemistIsJudgedByTheThirdEnergy) {
    Fight("ALCHEMIST", {knife, lid}, {"GnomeKing"});
    auto& skill = Skill<AlchemistSkill>();
    skill.energyCountMultiplier = 1.5f;
    skill.redEnergyDamage = 4;
    skill.greenEnergyHeal = 3;
    auto brew = [&](bool complete) {
        // The slots are set before the energies are told, because their state decides whether the
        // third energy has an effect. The charge returns to 0 either way.
        for (auto* slot : Card(0).currentCost) slot->percent = complete ? 1 : 0;
        for (auto type : {RedEnergy, RedEnergy, GreenEnergy})
            Tell(OnPlayerUseEnegyOnAnItem{
                .playerID = Hero().EventID(), .item = &Card(0), .usedEnergy = type, .efficiency = 1});
        EXPECT_EQ(Charge(), 0);
        Run(1);
    };
    auto& foe = *Foe(0).currentStats;
    // Without weak or strong elements and without a shield, the health lost is exactly the damage
    // of the brew.
    foe.weakElements = foe.strongElements = {};
    foe.CurrentShield = 0;
    Hero().currentStats->CurrentHP = 20;
    float health = foe.CurrentHP, slots = float(Card(0).currentCost.size());
    brew(false);
    EXPECT_EQ(foe.CurrentHP, health);
    brew(true);
    // Each of the two reds deals 4 * 1.5 = 6 for each slot of the card, and the green one heals 3
    // * 1.5 = 4.5 for each. A card of two slots would deal 24 and heal 9.
    EXPECT_EQ(foe.CurrentHP, health - 2 * 6 * slots);
    EXPECT_EQ(Hero().currentStats->CurrentHP, 20 + std::nearbyint(4.5f * slots));
}

TEST_F(SkillTest, SorcererLetsAllOfItsChargeOut) {
    Fight("SORCERER", {knife, lid}, {"GnomeKing", "IronBelly"});
    auto& skill = Skill<SorcererSkill>();
    EXPECT_FALSE(Feed(RedEnergy)); // nothing to let out
    // May go past the amount asked for, depending on the card's cost, so the damage is worked out
    // from the real charge. That must happen before Feed, which empties it.
    auto charge = [&](int amount) {
        while (Charge() < float(amount)) Use(Card(0));
    };
    auto health = [&](size_t foe) { return Foe(foe).currentStats->CurrentHP; };
    // Both foes get the same plain state, with enough health to survive, so that one expected
    // number fits both after the red energy.
    for (size_t i : {0, 1}) {
        auto& stats = *Foe(i).currentStats;
        stats.weakElements = stats.strongElements = {};
        stats.CurrentHP = stats.BaseMaxHp = 200;
    }
    charge(4);
    float damage = std::nearbyint(skill.redEnergyDamageMultiplier * Charge());
    EXPECT_TRUE(Feed(RedEnergy));
    EXPECT_EQ(Charge(), 0);
    Run(1);
    EXPECT_EQ(health(0), 200 - damage);
    EXPECT_EQ(health(1), 200 - damage);
    EXPECT_GT(Stacks(Foe(1), StatusType::Burn), 0);

    charge(4);
    // Red reached both foes, white reaches the target only. The bystander is found through Target
    // each time, and its health must stay as it was.
    float other = health(Hero().Target == &Foe(0) ? 1 : 0);
    Hero().currentStats->CurrentHP = 10;
    damage = std::nearbyint(skill.whiteEnergyDamageMultiplier * Charge());
    EXPECT_TRUE(Feed(WhiteEnergy));
    Run(1);
    EXPECT_EQ(health(Hero().Target == &Foe(0) ? 1 : 0), other);
    // The hero is healed by half of the white damage, rounded; starting from 10 leaves room for it
    // to show.
    EXPECT_EQ(Hero().currentStats->CurrentHP, 10 + std::nearbyint(damage / 2));
}

TEST_F(SkillTest, PaladinGainsALevelAtEachThreshold) {
    Fight("PALADIN");
    auto& skill = Skill<PaladinSkill>();
    int slots = int(Card(0).itemInfo->cost->size());
    // Thresholds are compared with the total gathered, not with the charge since the last level.
    // With a cost of 2 they are 2, 3 and 5, and the totals 2, 4 and 6 reach one more level with
    // each use.
    skill.energyLevelThresholds = {slots, slots + 1, 2 * slots + 1};
    Use(Card(0)); // exactly the first one
    EXPECT_EQ(skill.CurrentLevelZeroBased(), 1);
    EXPECT_EQ(skill.CurrentCharge(), 0);
    Use(Card(0));
    EXPECT_EQ(skill.CurrentLevelZeroBased(), 2);
    Use(Card(0));
    EXPECT_EQ(skill.CurrentLevelZeroBased(), 3);
    // With no level left the next target is -1, and further cards leave the charge alone.
    EXPECT_EQ(skill.TargetNextLevel(), -1);
    EXPECT_EQ(Stacks(Hero(), StatusType::PaladinBlessing), 3);
    float charge = Charge();
    Use(Card(0));
    EXPECT_EQ(Charge(), charge);
    // Coming back to life must not cost the blessing: its three stacks are still there.
    Hero().Resurrect(1);
    EXPECT_EQ(Stacks(Hero(), StatusType::PaladinBlessing), 3);
}

TEST_F(SkillTest, BardPlaysTheSongOfHisNotes) {
    Fight("BARD", {knife, lid}, {"GnomeKing"}, 0, 1);
    auto play = [&](std::vector<EnergyType> notes) {
        // Notes are only gathered here; the next card used plays them and clears the charge,
        // whether or not they form a song.
        for (auto note : notes) EXPECT_TRUE(Feed(note));
        EXPECT_FALSE(Feed(RedEnergy)); // three are enough
        Use(Card(0));
        EXPECT_EQ(Charge(), 0);
    };
    auto sings = [&](StatusType song) { return Stacks(Hero(), song) > 0; };
    // With no notes on the staff, using a card starts no song.
    Use(Card(0));
    EXPECT_TRUE(Hero().currentStats->statusEffects.empty());
    play({BlueEnergy, BlueEnergy, BlueEnergy});
    EXPECT_TRUE(sings(StatusType::BardHarmonyOfProtection));
    play({RedEnergy, RedEnergy, RedEnergy});
    EXPECT_TRUE(sings(StatusType::BardHarmonyOfProtection));
    EXPECT_TRUE(sings(StatusType::BardSongOfValor));
    // Read just before the unmatched notes, because these hurt the foe instead of starting a song.
    float health = Foe(0).currentStats->CurrentHP;
    play({BlueEnergy, BlueEnergy, RedEnergy}); // no song of his
    EXPECT_LT(Foe(0).currentStats->CurrentHP, health);

    // Until now protection and valor lasted side by side. With this off, starting the healing
    // melody ends valor.
    Skill<BardSkill>().canPlayMultipleSongs = false;
    play({GreenEnergy, GreenEnergy, GreenEnergy});
    EXPECT_FALSE(sings(StatusType::BardSongOfValor));
    EXPECT_TRUE(sings(StatusType::BardHealingMelody));
}
