/*
 * Plays item actions that carry custom effects in a small battle and checks what they do to the
 * user, the target and the two sides. Most tests go through Use, which builds an action, finds its
 * effects by name, has the hero use it with the first item and returns the health that the first
 * foe lost. The hero, the foes and their statuses live on between uses in one test, so later
 * expectations build on earlier ones. The last test calls a spawning effect directly, with a foe
 * as the user.
 */
#include "items/item_action_effects.h"

#include "battle/battle_fixture.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "classes/class_scriptable.h"
#include "classes/skill_definition.h"
#include "core/save_manager.h"
#include "items/inventory.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "perks/statuses/status_effect.h"
#include "zones/zone_definition.h"
#include "zones/zone_manager.h"

namespace {

class ItemActionEffects : public BattleTest {
protected:
    ItemActionEffects() {
        // Two foes stand here, so a third one joins at index 2. The first is the target, and its
        // strong and weak elements are emptied to keep them out of the expected damage.
        SetUpBattle({"TeddyBaron", "MossSnail"});
        Hero().SetTarget(&Foe(0));
        foe = &Foe(0);
        foe->currentStats->strongElements = foe->currentStats->weakElements = {};
    }

    // Uses an action with the effects; answers the health that the first foe has lost.
    float Use(const std::vector<std::string>& effects, float damage, bool self = false) {
        ItemAction action;
        action.self = self;
        action.DamageStat = damage;
        for (auto& effect : effects)
            action.CustomEffects.push_back(Definitions::Find<ItemActionBaseEffect>("ItemEffects/" + effect));
        // The result is a difference in health, so damage that a shield takes counts as 0.
        float before = foe->currentStats->CurrentHP;
        // The first item stands in as the one being used, so the hero's inventory must not be
        // empty; at(0) would throw.
        Hero().UseItemAction(Hero().inventory->Items().at(0), action);
        return before - foe->currentStats->CurrentHP;
    }
    size_t Count(Character& character, StatusType type) {
        auto& statuses = character.currentStats->statusEffects;
        return size_t(std::count_if(statuses.begin(), statuses.end(),
                                    [&](auto& status) { return status->StatusType() == type; }));
    }
    // The clone keeps the loaded definition unchanged when a battle works on the status.
    static std::shared_ptr<StatusEffect> Status(const std::string& name) {
        return Definitions::Find<StatusEffect>("Statuses/" + name)->Clone();
    }

    Enemy* foe;
};

} // namespace

TEST_F(ItemActionEffects, AddSharesOfWhatTheUserHas) {
    // With 30 health the first effect adds 4.5, a share of 15 percent, before rounding.
    Hero().currentStats->CurrentHP = 30;
    EXPECT_EQ(Use({"HeavyHeart"}, 5), 5 + 4) << "4.5 rounds to the even number";
    EXPECT_EQ(Use({"BodyWeight"}, 5), 5 + 6);
    Hero().currentStats->CurrentShield = 9;
    EXPECT_EQ(Use({"ShieldBash"}, 5), 5 + 4);
}

TEST_F(ItemActionEffects, CountGoldLessAndLessTheMoreThereIs) {
    // The gold is set in the save's player state, so that has to exist before the effects run.
    Game().saveManager = std::make_unique<SaveManager>();
    Game().saveManager->playerStateData = std::make_shared<PlayerStateData>();
    // The numbers follow 5 percent up to 1000 gold and 1 percent above it: 1500 gives 50 + 5 = 55,
    // and 100000 gives 50 + 990 = 1040.
    for (auto [gold, bonus] : {std::pair{500.f, 25}, {1000.f, 50}, {1500.f, 55}, {100000.f, 1040}}) {
        Game().saveManager->playerStateData->Gold = gold;
        // Refilled before each round, because the largest hit takes 1041 and the loss could not be
        // measured on a foe with less health. The maximum rises along with the current value.
        foe->currentStats->CurrentHP = foe->currentStats->BaseMaxHp = 5000;
        EXPECT_EQ(Use({"CoinWeight"}, 1), 1 + bonus) << gold;
    }
}

TEST_F(ItemActionEffects, GiveBackWhatWasTakenFromHealth) {
    auto& hero = *Hero().currentStats;
    hero.CurrentHP = 20;
    // Half of the 8 health taken comes back, so 20 becomes 24.
    Use({"LifeSteal50"}, 8);
    EXPECT_EQ(hero.CurrentHP, 24);
    // The shield is exactly as large as the next hit. It takes the whole 8 and is gone when
    // MirrorAll strikes, which therefore reaches health again and gives 8 shield.
    foe->currentStats->CurrentShield = 8;
    Use({"DrinkAll"}, 8);
    EXPECT_EQ(hero.CurrentHP, 24) << "the shield took it";
    Use({"MirrorAll"}, 8);
    EXPECT_EQ(hero.CurrentShield, 8);

    // Damage outside of a use must not heal the hero. An effect that went on listening after its
    // action would raise the 24 here.
    foe->CalculateAndApplyDamage(5, Element::normal, false, false, false);
    EXPECT_EQ(hero.CurrentHP, 24) << "the use is over";
}

TEST_F(ItemActionEffects, LifeStealSurvivesADodge) {
    Hero().currentStats->CurrentHP = 20;
    foe->ApplyStatusEffect({Status("Dodge_1")}, foe);
    // The dodge turns the first hit into 0 and is used up by it. The second hit takes 8 and heals
    // 4, so 24 shows both that the dodged use gave nothing and that the next one works.
    EXPECT_EQ(Use({"LifeSteal50"}, 8), 0);
    Use({"LifeSteal50"}, 8);
    EXPECT_EQ(Hero().currentStats->CurrentHP, 24);
}

TEST_F(ItemActionEffects, SwingBetweenTheTwoStances) {
    std::vector<std::pair<size_t, size_t>> stances;
    for (int i = 0; i < 3; i++) {
        Use({"SeesawSwing"}, 0, true);
        // The pair holds defence first and attack second. A use takes away the other stance as it
        // gives its own, so the two are not held together.
        stances.emplace_back(Count(Hero(), StatusType::MamothDefenceStance),
                             Count(Hero(), StatusType::MamothAttackStance));
    }
    EXPECT_EQ(stances, (std::vector<std::pair<size_t, size_t>>{{1, 0}, {0, 1}, {1, 0}}));
}

TEST_F(ItemActionEffects, CureTheUser) {
    Hero().ApplyStatusEffect({Status("Poison_3"), Status("Leak_1"), Status("Weaken_1")}, foe);
    // Poison goes first and the other two statuses stay for Rinse3, which then has to empty the
    // list.
    Use({"SoakPoison"}, 0, true);
    EXPECT_EQ(Count(Hero(), StatusType::Poison), 0u);
    Use({"Rinse3"}, 0, true);
    EXPECT_TRUE(Hero().currentStats->statusEffects.empty());
}

TEST_F(ItemActionEffects, MakeOtherCardsUsableAgain) {
    auto cards = Hero().inventory->Items();
    // Both counters are set to 2 on the cards. After the effect a 0 means that the card was made
    // usable again, and the card with ID 152 must keep its 2.
    for (auto* card : cards) card->CurrentActivations = card->itemInfo->currentTurnUses = 2;
    cards[1]->itemInfo->ItemID = 152; // the watch that does it
    Use({"WindBack"}, 0, true);
    EXPECT_EQ(cards[0]->itemInfo->currentTurnUses, 0);
    EXPECT_EQ(cards[1]->itemInfo->currentTurnUses, 2);
}

TEST_F(ItemActionEffects, CallHelpersToTheUsersSide) {
    size_t foes = Battle().enemyBattleManager->Enemies.size();
    Use({"CallGlowfly"}, 0, true);
    EXPECT_EQ(Hero().Allies.size(), 1u);
    // The foes are counted too, because a helper put on the wrong side would show up there.
    EXPECT_EQ(Battle().enemyBattleManager->Enemies.size(), foes);
}

TEST_F(ItemActionEffects, HelpersAreAsStrongAsTheirZoneMakesThemOnce) {
    // Created before ZoneManager is asked for its instance.
    Object::Instantiate("Registry");
    auto zone = ZoneManager::Instance()->GetZoneByName("Loft_Easy");
    // The encounter gets a bare pointer, so the local zone has to stay alive while the helper is
    // made.
    Battle().encounter->strength.zone = zone.get();
    Hero().currentStats->Level = 11;
    Use({"CallGlowfly"}, 0, true);
    ASSERT_EQ(Hero().Allies.size(), 1u);
    auto& stats = *Hero().Allies[0]->currentStats;
    EXPECT_EQ(stats.Level, 11);
    // Level 11 is ten levels above the first. The gain per level is rounded before it is
    // multiplied, and adding the zone's share a second time would miss this number.
    EXPECT_EQ(stats.MaxHP(), 12 + 10 * std::nearbyint(12 * zone->extraHPPercentPerLevel));
    EXPECT_EQ(stats.CurrentHP, stats.MaxHP());
}

TEST_F(ItemActionEffects, AFoeWithAClassComesWithItsSkill) {
    // Changed on a copy, so the loaded Glowfly stays without a class for the other tests.
    auto hero = Copy(*Definitions::Find<EnemyAIBase>("Enemies/Glowfly"));
    hero->enemyClass = Definitions::Find<ClassScriptable>("ClassData/THIEF");
    ItemSpawnEnemyEffect call;
    call.enemiesToSpawn = {hero};
    ItemAction action;
    call.Execute(*foe, foe->inventory->Items().at(0), action);
    // The user is a foe, so the guest joins the foes: two before, three now. Its class must give
    // it a player state and a skill.
    ASSERT_EQ(Battle().enemyBattleManager->Enemies.size(), 3u);
    EXPECT_TRUE(Foe(2).playerState && Foe(2).Skill);
}
