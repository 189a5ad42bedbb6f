// How perks and curses add up, and in which order they act.
#include "battle/flow/enemy_battle_manager.h"
#include "perks/modifiers/modifier.h"
#include "perks/perks_fixture.h"
#include "perks/powerups/perk.h"

namespace {

class PerkRulesTest : public PerksTest {
protected:
    static Shared<Perk> PerkWith(const std::string& powerUps) {
        return Read<Perk>((R"({"type": "Perk", "allPowerUps": [)" + powerUps + "]}").c_str());
    }
};

} // namespace

TEST_F(PerkRulesTest, CursesActBeforeTheHerosOwnPerks) {
    auto hero = MakeHero();
    hero->baseStats.AddPerk(PerkWith(R"({"type": "PercentDamagePowerUp", "percent": 50, "toAllDamage": true})"));
    hero->AllModifiers = {Read<Modifier>(R"({"type": "BattleModifier", "perksToApplyToAllies": [
        {"type": "Perk", "allPowerUps": [{"type": "DoubleDamagePowerUp", "ActionsCooldown": 0}]}]})")};
    SetUpBattle(hero, Meet({"MossSnail"}));
    Strengthen(Foe(0), 100);
    EXPECT_EQ(Strike(Hero(), Foe(0), Hit(1)), 3); // half of 1 would be nothing
}

TEST_F(PerkRulesTest, HelpersCalledAgainAreWeaker) {
    SetUpBattle({"MossSnail"});
    auto brood = Give(Foe(0), R"({"type": "SpawnEnemyPowerUp", "enemiesToSpawn": ["Enemies/DustMite"],
                                  "spawnEnemyOnTurns": 2, "spawnID": "brood", "MaxHPSubstractPerSpawn": 0.25})");
    std::vector<float> health;
    for (int turn = 1; turn <= 4; turn++) {
        brood->OnPostStartTurn(Foe(0));
        auto& enemies = Battle().enemyBattleManager->Enemies;
        ASSERT_EQ(enemies.size(), size_t(1 + turn / 2));
        if (turn % 2 == 0) health.push_back(enemies.back()->currentStats->MaxHP());
        EXPECT_EQ(brood->IconCount(), std::to_string(2 - turn % 2));
    }
    EXPECT_EQ(health[1], health[0] - std::nearbyint(health[0] * 0.25f));
}

TEST_F(PerkRulesTest, AFoeDoesNotFeedOnItsOwnHelpers) {
    SetUpBattle({"MossSnail"});
    const char* snack = R"({"type": "FlatHealOnKillBattlePowerUp", "heal": 3})";
    Give(Foe(0), snack), Give(Hero(), snack);
    Give(Foe(0), R"({"type": "SpawnEnemyPowerUp", "enemiesToSpawn": ["Enemies/DustMite"], "spawnEnemyOnTurns": 1})")
        ->OnPostStartTurn(Foe(0));
    Health(Foe(0)) = Health(Hero()) = 5;
    Strike(Hero(), Foe(1), Hit(1000));
    Run(1);
    EXPECT_EQ(Health(Hero()), 8);
    EXPECT_EQ(Health(Foe(0)), 5);
}

TEST_F(PerkRulesTest, ACurseTellsOfAllItsPowerUpsAndShowsOneIcon) {
    auto curse = Read<Modifier>(R"({"type": "BattleModifier", "modifierType": "ENEMY_MAX_HP_PERCENT",
        "perksToApplyToEnemies": [{"type": "Perk", "allPowerUps": [
            {"type": "ToughPowerUp", "DamageToReduce": 2, "description": "Curses/ENEMY_REDUCE_DAMAGE_Desc"},
            {"type": "StatPowerUp", "ExtraFlatHP": 4}, {"type": "StatPowerUp", "ExtraFlatHP": 4}]}]})");
    EXPECT_EQ(curse->Description(), "All damage that foes take is 2 smaller. +8 max HP. ");

    auto hero = MakeHero();
    hero->AllModifiers = {curse, curse};
    SetUpBattle(hero, Meet({"MossSnail"}));
    auto icons = [](Character& of) {
        return std::count_if(of.battlePowerups.begin(), of.battlePowerups.end(),
                             [](auto& powerUp) { return powerUp->name == "TowerModsPowerUp"; });
    };
    EXPECT_EQ(icons(Foe(0)), 1);
    EXPECT_EQ(icons(Hero()), 0);
    auto& book = *std::ranges::find(Foe(0).battlePowerups, "TowerModsPowerUp", &BattlePowerUp::name);
    EXPECT_EQ(book->Description(), curse->Description() + "\n" + curse->Description());
}
