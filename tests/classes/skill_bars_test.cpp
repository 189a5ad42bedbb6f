// The skills of the classes by touch, as players use them.
#include "battle/energy/energy_scriptable.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/status_ui.h"
#include "classes/bard_skill.h"
#include "classes/battle_skill_ui.h"
#include "classes/class_scriptable.h"
#include "classes/paladin_skill.h"
#include "classes/paladin_skill_bar.h"
#include "classes/skill_activation_progress.h"
#include "items/item_data.h"
#include "support/battle_player.h"

namespace {

// Plays on the real battle screen: taps and drags go by object path, and Run gives the screen time
// to settle before the next touch or check. Meter reads the hero's own progress, so a test can
// compare what was touched with what the rules recorded.
class SkillBarTest : public BattlePlayerTest {
protected:
    void FightAs(PlayerClass playerClass, int skillLevel = 0) {
        Fight({"GnomeKing"}, false, playerClass, skillLevel);
        Run(1.5f);
    }
    static SkillActivationProgress& Meter() { return *Hero().playerState->skillProgress; }
    // The index is a position in the hand at this moment. It shifts as energies are spent, so the
    // path has to be asked for again before each touch, and at() throws when the hand is too
    // short.
    static std::string Token(size_t index) { return NumberedPath(Hero().hand->energies.at(index)->GetObject()); }
    void Draw(std::vector<EnergyType> energies) {
        // The old hand goes first, so that the order given here is the order Token counts in.
        Hero().hand->DiscardHand();
        for (auto type : energies) Hero().Draw(type, false);
        Run(1.5f);
    }
};

} // namespace

TEST_F(SkillBarTest, EachExplainsItself) {
    for (auto [playerClass, skillLevel] : std::vector<std::pair<PlayerClass, int>>{{PlayerClass::WARRIOR, 0},
                                                                                   {PlayerClass::THIEF, 1},
                                                                                   {PlayerClass::SORCERER, 0},
                                                                                   {PlayerClass::ALCHEMIST, 0},
                                                                                   {PlayerClass::BERSERKER, 0},
                                                                                   {PlayerClass::BARD, 0},
                                                                                   {PlayerClass::BARD, 1},
                                                                                   {PlayerClass::PALADIN, 1},
                                                                                   {PlayerClass::NECROMANCER, 1}}) {
        FightAs(playerClass, skillLevel);
        ASSERT_TRUE(Hero().battleSkillUI) << NameOf(playerClass);
        Tap("Skill/" + Hero().battleSkillUI->GetObject().name);
        Run(1);
        ASSERT_EQ(PopupManager::Instance()->AllActivePopups().size(), 1u) << NameOf(playerClass);
        // The popup has to be gone before PlayTurn, and Quit ends the battle so that the next
        // class starts a new one.
        Tap("Panel/Close");
        Run(1);
        EXPECT_TRUE(PopupManager::Instance()->AllActivePopups().empty());
        PlayTurn();
        Quit();
    }
}

TEST_F(SkillBarTest, WarriorFiresInHisTurnOnly) {
    FightAs(PlayerClass::WARRIOR);
    // Tap throws when the button can't be pressed, which is how the test sees that an empty meter
    // offers nothing to fire.
    EXPECT_THROW(Tap("Ready/Fire"), std::runtime_error);
    // Charging the meter directly spares the fight that would fill it. Firing then brings two
    // energies and empties the meter, so the last tap throws again.
    Meter().AddProgress(100);
    Run(0.5f);
    int energies = Hero().hand->cardsInHand();
    Tap("Ready/Fire");
    Run(0.5f);
    EXPECT_EQ(Hero().hand->cardsInHand(), energies + 2);
    EXPECT_EQ(Meter().currentDamageProgress, 0);
    EXPECT_THROW(Tap("Ready/Fire"), std::runtime_error);
}

TEST_F(SkillBarTest, SorcererDropsAnEnergyOntoTheCharge) {
    FightAs(PlayerClass::SORCERER);
    Draw({EnergyType::RedEnergy, EnergyType::BlueEnergy});
    Drag(Token(0), "Skill/SorcererBar"); // nothing to let out: it comes back
    Run(1);
    EXPECT_EQ(Hero().hand->cardsInHand(), 2);
    // The red one is drawn last on purpose: the loop below spends from the front and stops with
    // one energy left, so at most the three white ones go into the card.
    Draw({EnergyType::WhiteEnergy, EnergyType::WhiteEnergy, EnergyType::WhiteEnergy, EnergyType::RedEnergy});
    auto* card = Hero().inventory->ItemsByRow().front();
    // Each drag waits until the turn could be ended, so that the card's action is over before the
    // charge and the hand are read again.
    while (Meter().currentDamageProgress == 0 && Hero().hand->cardsInHand() > 1)
        Drag(Token(0), NumberedPath(card->GetObject())), WaitFor([] { return Hero().CanEndTurn(); });
    ASSERT_GT(Meter().currentDamageProgress, 0);
    // Taken after the charging, since using the card may itself have hurt the target; only the
    // loss from the sorcerer's bar should count.
    float health = Hero().Target->currentStats->CurrentHP;
    Drag(Token(size_t(Hero().hand->cardsInHand()) - 1), "Skill/SorcererBar");
    Run(1);
    EXPECT_EQ(Meter().currentDamageProgress, 0);
    EXPECT_LT(Hero().Target->currentStats->CurrentHP, health);
}

TEST_F(SkillBarTest, BardCallsTheMissingNotes) {
    FightAs(PlayerClass::BARD);
    using enum EnergyType;
    Draw({RedEnergy, BlueEnergy, RedEnergy, RedEnergy});
    // A reference to the skill's own list, so the later checks see each note as it is added.
    auto& notes = dynamic_cast<BardSkill&>(*Hero().Skill).energyTypes;
    // The staff grows to 1.2 while an energy is held over it and returns to exactly 1 once the
    // energy is let go.
    auto size = [this] { return Find("BardBar/Staff").GetTransform().LocalScale().x; };
    Press(Token(0));
    Move("BardBar/Staff");
    Run(0.5f);
    EXPECT_NEAR(size(), 1.2f, 0.01f);
    Release();
    Run(0.5f);
    EXPECT_EQ(size(), 1);
    EXPECT_EQ(notes, std::vector{RedEnergy});
    Tap("BardBar/SongList");
    Run(0.5f);
    Tap("Songs/Melody"); // three green ones: it doesn't begin like that
    Run(1);
    EXPECT_EQ(notes.size(), 1u);
    // Valor is three red notes and one is already on the staff, so two reds leave the hand. Of the
    // four energies drawn, 4 - 1 - 2 leaves the blue one.
    Tap("Songs/Valor");
    Run(1);
    EXPECT_EQ(notes, (std::vector{RedEnergy, RedEnergy, RedEnergy}));
    EXPECT_EQ(Hero().hand->cardsInHand(), 1);
    Tap("BardBar/SongList");
    Run(0.5f);
    Drag(Token(0), "BardBar/Staff"); // no place left
    Run(1);
    EXPECT_EQ(Hero().hand->cardsInHand(), 1);
}

TEST_F(SkillBarTest, NecromancerInvitesWhoFallsToTheBook) {
    Fight({"MossSnail", "PantryAnt"}, false, PlayerClass::NECROMANCER);
    auto cards = Hero().inventory->ItemsByRow();
    auto& battle = *BattleManager::Instance();
    auto& foe = *battle.enemyBattleManager->Enemies[0];
    auto& souls = battle.CapturedSoulsToConfirm;
    // The event is raised by hand, so the foe needn't really die and the card that gets the credit
    // can be chosen. The second card captures nothing, the first one does.
    foe.OnKilledByItem.Raise(&foe, cards[1]);
    EXPECT_TRUE(souls.empty());
    foe.OnKilledByItem.Raise(&foe, cards[0]);
    foe.OnKilledByItem.Raise(&foe, cards[0]); // the second action of the card
    ASSERT_EQ(souls.size(), 1u);
    EXPECT_EQ(souls[0].MonsterID, "MossSnail");
    // The soul is one level below the foe: a foe of level 3 would be offered at level 2.
    EXPECT_EQ(souls[0].CapturedLevel, foe.currentStats->Level - 1);
}

TEST_F(SkillBarTest, NecromancerInvitesNobodyWhoCantBeCaptured) {
    Fight({"tower_warrior_unlock_enemy_derav"}, false, PlayerClass::NECROMANCER);
    auto& battle = *BattleManager::Instance();
    auto& champion = *battle.enemyBattleManager->Enemies[0];
    // The first card is the one that captures a snail in the test above, so the empty list comes
    // from who the foe is and not from the card.
    champion.OnKilledByItem.Raise(&champion, Hero().inventory->ItemsByRow()[0]);
    EXPECT_TRUE(battle.CapturedSoulsToConfirm.empty());
}

TEST_F(SkillBarTest, PaladinsBlessingListsItsLevelsWhileItIsHeld) {
    FightAs(PlayerClass::PALADIN);
    auto& skill = dynamic_cast<PaladinSkill&>(*Hero().Skill);
    // The first two levels are within reach of one turn and the third is far beyond it, so the
    // level after PlayTurn is 2 whatever cards were played, as long as they brought at least 2 and
    // less than 1000.
    skill.energyLevelThresholds = {1, 2, 1000, 1001, 1002};
    PlayTurn();
    Run(1.5f);
    ASSERT_EQ(skill.CurrentLevelZeroBased(), 2);
    auto& panel = *Hero().UIView->statusUI;
    auto& list = panel.paladinBlessingInfoUI->GetObject();
    EXPECT_FALSE(list.IsActive());
    for (int i = 0; i < 2; i++) { // the second time it is made anew
        // The blessing is expected as the first status in the grid. Its path is looked up in each
        // round, as are the rows below, because the list is rebuilt when it opens.
        Press(NumberedPath(*panel.statusGrid->Children().front()));
        Run(0.5f);
        EXPECT_TRUE(list.IsActive());
        // The blessing opens its own list in place of the common status text, so the two must not
        // show together.
        EXPECT_FALSE(panel.statusInfo->IsActive());
        auto levels = list.GetAllInChildren<PaladinBlessingInfoUILevel>();
        ASSERT_EQ(levels.size(), 5u);
        EXPECT_EQ(
            std::ranges::count_if(levels, [](auto* level) { return level->GetObject().Find("Gained")->IsActive(); }),
            2);
        Release();
        Run(0.5f);
        EXPECT_FALSE(list.IsActive());
    }
}

TEST_F(SkillBarTest, OthersWithAClassShowTheirsInTheirTray) {
    using enum PlayerClass;
    for (auto playerClass : {WARRIOR, THIEF, SORCERER, ALCHEMIST, BERSERKER, BARD, PALADIN, NECROMANCER}) {
        SCOPED_TRACE(NameOf(playerClass));
        // The hero fights without a chosen class here; the class under test belongs to the ally.
        // Among the foes, the champion has a skill to show and the GnomeKing has none.
        Fight({"tower_warrior_unlock_enemy_derav", "GnomeKing"});
        Run(1.5f);
        auto& enemies = BattleManager::Instance()->enemyBattleManager->Enemies;
        EXPECT_TRUE(enemies.at(0)->battleSkillUI);
        EXPECT_FALSE(enemies.at(1)->battleSkillUI);
        auto heroClass = Game().GetDeravClass(playerClass);
        auto cards = Game().GetInventories(std::string(NameOf(playerClass)) + "_0").front();
        // Cloned, and the cards below are copied too, so that this fight can't alter the shared
        // class data used by later rounds.
        auto stats = std::make_shared<CharacterStats>(heroClass->baseStats.Clone());
        stats->CurrentHP = stats->MaxHP();
        Ref<Character> ally = Hero().SpawnAlly("friend", std::string(NameOf(playerClass)), heroClass, stats,
                                               std::make_shared<ItemData>(*cards), true);
        ASSERT_TRUE(ally && ally->battleSkillUI);
        Run(1);
        Tap("Hero/Tray/EndTurn");
        Run(1);
        // The question about ending the turn comes up only in some hands, so it is answered only
        // when it is there.
        if (!PopupManager::Instance()->AllActivePopups().empty()) Tap("\"End it\"");
        // Waiting also stops when the battle ends or the ally is gone; the assertion after it then
        // reports that, instead of the ally being touched when it no longer exists.
        WaitFor([&] { return IsOver() || !ally || ally->isCurrentTurn; });
        ASSERT_TRUE(ally && ally->isCurrentTurn);
        Run(0.6f);
        Tap(NumberedPath(ally->battleSkillUI->GetObject()));
        Run(1);
        EXPECT_EQ(PopupManager::Instance()->AllActivePopups().size(), 1u);
        Tap("Panel/Close");
        // The turn has to come back to the hero, or the battle to its end, before the next class
        // gets a new fight.
        WaitFor([] { return IsOver() || Hero().isCurrentTurn; });
        Quit();
    }
}
