// Battles by touch alone, on the screen, as players fight them.
#include "app/popup_manager.h"
#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/energy/energy.h"
#include "battle/energy/hand.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/encounter_data.h"
#include "battle/flow/enemy_battle_manager.h"
#include "battle/flow/time_manager.h"
#include "battle/view/character_ui_view.h"
#include "classes/class_scriptable.h"
#include "core/seed_manager.h"
#include "engine/script/names.h"
#include "engine/storage/preferences.h"
#include "items/inventory.h"
#include "items/item.h"
#include "items/item_critical_challenge.h"
#include "items/item_data.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "perks/dialogs/level_up_popup_v2.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"
#include "perks/statuses/burn_status.h"
#include "services/crash_report_context.h"
#include "support/battle_player.h"

namespace {

class PlayedBattleTest : public BattlePlayerTest {
protected:
    // The hero only ends turns and plays nothing, so the foes bring it down; thirty turns are the
    // limit for weak ones. The loop stops at the first moment the hero is not alive, even if
    // something revives it later. A failed assertion here leaves only this helper, and the calling
    // test goes on.
    void LetTheHeroFall() {
        for (int turn = 0; turn < 30 && Hero().IsAlive(); turn++) EndTurn();
        ASSERT_FALSE(Hero().IsAlive());
    }

    // Up to the dialog in which the player chooses what the new level brings.
    void WinALevel() {
        Fight({"TutorialAnt"});
        // One point short of the first threshold, so that the experience from this win is enough
        // for level 2.
        Hero().playerState->EXP = Hero().playerState->currentClassData()->LevelThresholds[0] - 1;
        for (int turn = 0; turn < 10 && !IsOver(); turn++) PlayTurn();
        Wait("LevelUpPopupV2", 20);
        Run(2.5f);
    }
    // As it opens for a hero whose choice is still to be made; answers the perks and energies on offer.
    static std::vector<int> OpenLevelUp(const HeroRecord& hero, const std::vector<Shared<Perk>>& perks) {
        Saves().InitBaseState(hero);
        Game().SetupState(hero);
        // The run starts anew from the hero's own seed, so that the offer depends on the hero and
        // not on what was drawn at random before. That is what lets a test compare this offer with
        // an earlier one.
        SeedManager::Instance()->StartNewRun(hero->GameSeed);
        auto* dialog = PopupManager::Instance()->OpenPopup<LevelUpPopupV2>("LevelUpPopupV2");
        std::vector<int> offer;
        // Perk IDs go in first and energies after them as plain numbers. So the front of the
        // answer is a perk whenever one was offered, and the size counts both kinds together.
        auto listen = [&offer](auto& perkOptions, auto& energyOptions) {
            for (auto& perk : perkOptions) offer.push_back(perk->ID);
            for (auto energy : energyOptions) offer.push_back(int(energy));
        };
        // Has to listen before Setup, which raises the event while it runs. The listener holds a
        // reference to the local list, so it is taken off again before this function returns,
        // while the dialog stays open.
        dialog->OnLevelPopupOptionPopulated.Add(dialog, listen);
        dialog->Setup(*Game().playerState, hero, perks);
        dialog->OnLevelPopupOptionPopulated.RemoveAllOf(dialog);
        return offer;
    }
    // Answers the name of the perk.
    std::string ChooseEnergyAndPerk() {
        Tap("LevelUpPopupV2/Panel/Content/Buttons/Continue");
        Run(2);
        // Tap throws when it can't reach its target: the perk can't be taken yet, because the
        // energy is chosen first.
        EXPECT_THROW(Tap("\"Take it\""), std::runtime_error);
        Tap("Options/LevelUpEnergy#1");
        Tap("LevelUpPopupV2/Panel/Content/Buttons/Continue");
        Run(2);
        Tap("Cards/PerkView#2");
        // Read before the perk is taken, since the card goes away with the dialog.
        auto name = Find("Cards/PerkView#2").Get<PerkView>()->Perk->PerkName;
        Tap("\"Take it\"");
        Gone("LevelUpPopupV2");
        return name;
    }
};

} // namespace

TEST_F(PlayedBattleTest, IsWonAndLeadsBackToTheMap) {
    Fight({"TutorialAnt"});
    for (int turn = 0; turn < 10 && !IsOver(); turn++) PlayTurn();
    ASSERT_TRUE(BattleManager::Instance()->enemyBattleManager->AllEnemiesDied());
    Wait("VictoryPopup");
    auto& used = CrashReportContext::Instance()->CharacterUsedItemRecords;
    ASSERT_EQ(used.size(), 2u);
    EXPECT_FALSE(used.front()->UsedItemNames.empty()) << used.front()->CharacterName;
    auto gold = Game().CurrentPlayerState()->Gold;
    EXPECT_GT(gold, 0);

    // The gold has to be in the save as soon as the victory shows, without a tap on Continue. The
    // new start reads the account again, so the comparison is with what was really stored.
    Kill(); // before the rewards were looked at
    StartGame();
    Run(1);
    auto& saved = Account().currentDeravState;
    ASSERT_TRUE(saved);
    EXPECT_EQ(saved->Gold, gold);

    Fight({"TutorialAnt"});
    for (int turn = 0; turn < 10 && !IsOver(); turn++) PlayTurn();
    Wait("VictoryPopup");
    Run(3);
    // Still a single entry, although the ant has been beaten twice by now.
    EXPECT_EQ(Game().CurrentPlayerState()->enemiesFighted, std::vector<std::string>{"TutorialAnt"});
    Tap("\"Continue\"");
    Wait("MapV2");
}

TEST_F(PlayedBattleTest, IsLostByAHeroWhoGotUpOnce) {
    Fight({"GnomeKing"});
    LetTheHeroFall();
    Wait("\"Get up\"");
    Run(1);
    Tap("\"Get up\"");
    // Being alive is not enough, the turn must be the hero's too; the pause after it gives the new
    // hand time to arrive before the energy is dragged.
    WaitFor([] { return Hero().IsAlive() && Hero().isCurrentTurn; });
    Run(1.5f);
    // Its new hand can be played.
    float health = Hero().Target->currentStats->CurrentHP;
    Drag("Hero/Tray/Hand/Tokens/Energy#1", "Hero/Tray/Grid/Item#1");
    WaitFor([] { return Hero().CanEndTurn(); });
    EXPECT_LT(Hero().Target->currentStats->CurrentHP, health);

    // The second fall leads to the tally and not to another offer to get up. Once its Continue is
    // tapped, the hero's view goes away and the battle manager with it.
    LetTheHeroFall();
    Wait("TallyScreenPopup", 20);
    Run(1);
    Tap("TallyScreenPopup/Panel/Bottom/Continue");
    Gone("Hero", 20);
    EXPECT_FALSE(BattleManager::Instance());
}

TEST_F(PlayedBattleTest, EveryClassWinsAndFallsByTouch) {
    for (auto playerClass :
         {PlayerClass::WARRIOR, PlayerClass::THIEF, PlayerClass::SORCERER, PlayerClass::ALCHEMIST,
          PlayerClass::BERSERKER, PlayerClass::BARD, PlayerClass::PALADIN, PlayerClass::NECROMANCER}) {
        SCOPED_TRACE(NameOf(playerClass));
        Fight({"TutorialAnt"}, false, playerClass);
        for (int turn = 0; turn < 20 && !IsOver(); turn++) PlayTurn();
        EXPECT_TRUE(Hero().IsAlive());
        WaitFor([] { return PopupManager::Instance()->ArePopupsOpen(); }); // the spoils, or first the guests

        Fight({"GnomeKing"}, false, playerClass);
        LetTheHeroFall();
        // Gives a revival time to happen. The helper above stops at the first fall, so a hero who
        // rises after it must be brought down a second time before the offer to get up can appear.
        Run(3);
        if (Hero().IsAlive()) LetTheHeroFall(); // fury saves a berserker once
        Wait("\"Get up\"");
    }
}

TEST_F(PlayedBattleTest, NobodyWaitsForAnEnergyToFlyIn) {
    Fight({"MossSnail"});
    Run(1.5f);
    Hero().Draw(EnergyType::WhiteEnergy, false);
    // Much shorter than the pause of 1.5 seconds in the next test, so the energy is still on its
    // way when it is grabbed. The token is remembered by its pointer, because the hand may hold
    // others of the same kind.
    Run(0.1f);
    auto* drawn = Hero().hand->energies.back();
    Drag(NumberedPath(drawn->GetObject()), NumberedPath(Hero().inventory->Items()[0]->GetObject()));
    EXPECT_THAT(Hero().hand->energies, testing::Not(testing::Contains(drawn)));
}

TEST_F(PlayedBattleTest, AnEnergyGoesWhereAQuickFingerLetsItGo) {
    Fight({"MossSnail"});
    Run(1.5f);
    Hero().Draw(EnergyType::WhiteEnergy, false);
    Run(1.5f);
    auto* drawn = Hero().hand->energies.back();
    Press(NumberedPath(drawn->GetObject()));
    // Goes straight to the input, with no frame between the move and the release. The drop must
    // therefore be judged by where the finger is at the end, not by what it was seen to pass over
    // earlier.
    Input::Move(0, Hero().inventory->Items()[0]->GetObject().GetRect()->WorldBounds().Center());
    Release(); // in the same frame
    EXPECT_THAT(Hero().hand->energies, testing::Not(testing::Contains(drawn)));
}

TEST_F(PlayedBattleTest, AimsAtWhomThePlayerTaps) {
    Fight({"MossSnail", "PantryAnt"});
    Run(1.5f);
    EXPECT_EQ(Hero().Target->CharacterName(), "MossSnail");
    // The first tap on a foe aims at it, and the next one on the same foe shows its items. While
    // those are open the End Turn button can't be reached, so Tap throws until the way back to the
    // hero is taken.
    Tap("Enemy2/PantryAnt");
    Run(1);
    EXPECT_EQ(Hero().Target->CharacterName(), "PantryAnt");

    Tap("Enemy2/PantryAnt"); // again: its items
    Run(1);
    EXPECT_THROW(Tap("Hero/Tray/EndTurn"), std::runtime_error);
    Tap("Places/Hero/WARRIOR");
    Run(1);
    Tap("Hero/Tray/EndTurn");
    // The hand is still unplayed, so the tap brings up a question and does not end the turn at
    // once.
    Wait("ConfirmEndTurnPopup");
}

TEST_F(PlayedBattleTest, LeadsBackFromTheCardsOfOthers) {
    Fight({"MossSnail", "PantryAnt"});
    auto helper = Definitions::Find<AllyScriptable>("Allies/little_one");
    auto& level = helper->LevelDefinition(0);
    Hero().SpawnAlly(helper->id, helper->deravName, nullptr, std::make_shared<CharacterStats>(level.Stats()),
                     level.Inventory(), false);
    Run(1.5f);
    // Both sides are tried, a helper and a foe. Looking at their cards takes the hero's End Turn
    // button out of reach, and only the return button of the one looked at leads back.
    for (auto [other, back] : {std::pair("Ally1/little_one", "little_one/Tray/ReturnToYou"),
                               {"Enemy1/MossSnail", "MossSnail/Tray/ReturnToYou"}}) {
        Tap(other);
        Run(1);
        EXPECT_THROW(Tap("Hero/Tray/EndTurn"), std::runtime_error);
        Tap(back);
        Run(1);
    }

    // The turn is ended while the last card still moves, and a foe's cards are looked at meanwhile.
    auto* card = Hero().inventory->Items()[0];
    // The hand is emptied and then given exactly one energy, of the type the first card costs.
    // Using the card leaves nothing in the hand, so the tap on End Turn is not held up by a
    // question.
    Hero().hand->DiscardHand();
    Hero().Draw(card->currentCost[0]->type, false);
    Run(1);
    Drag(NumberedPath(Hero().hand->energies[0]->GetObject()), NumberedPath(card->GetObject()));
    Tap("Hero/Tray/EndTurn");
    // The tap was accepted, but the turn stays with the hero until the card has finished. This is
    // the gap in which the foe's cards are opened.
    ASSERT_TRUE(Hero().isCurrentTurn);
    Tap("Safe/EnemyItems");
    // Two waits in this order: the hero's turn is still on, so waiting only for it to be current
    // would succeed at once and skip the foes' turn altogether.
    WaitFor([] { return !Hero().isCurrentTurn; });
    WaitFor([] { return Hero().isCurrentTurn; });
    Run(1);

    // While a helper acts, the way leads back to its cards.
    auto* acting = Hero().Allies[0];
    Hero().hand->DiscardHand();
    Tap("Hero/Tray/EndTurn");
    WaitFor([&] { return acting->isCurrentTurn; });
    Tap("Safe/EnemyItems");
    Run(0.3f);
    Tap("MossSnail/Tray/ReturnToYou");
    // The return button was tapped during the helper's turn, so it must open the helper's cards
    // and not the hero's.
    EXPECT_TRUE(acting->UIView->InventoryActive());
}

TEST_F(PlayedBattleTest, EndsAtTheUsualSpeed) {
    Fight({"TutorialAnt"});
    Preferences::SetInt(DoubleSpeedButton::DOUBLE_SPEED_ACTIVE_KEY, 1);
    // Called by hand so that the setting just written takes effect in a battle that has already
    // begun. The check after it proves that the speed was really raised; without it, the last line
    // could pass on a battle that ran at normal speed all along.
    TimeManager::SetupBattleSpeed();
    EXPECT_GT(Clock::timeScale, 1);
    Hero().Target->CalculateAndApplyDamage(500, Element::normal, false, true, false);
    Wait("VictoryPopup");
    EXPECT_EQ(Clock::timeScale, 1);
}

TEST_F(PlayedBattleTest, EachFoeHitsWithItsOwnStrength) {
    Fight({"MossSnail", "PantryAnt"});
    auto& battle = *BattleManager::Instance();
    auto& foes = *battle.enemyBattleManager;
    auto ally = Definitions::Find<AllyScriptable>("Allies/little_one");
    auto& level = ally->LevelDefinition(0);
    auto* friendOfHero = Hero().SpawnAlly(ally->id, ally->deravName, nullptr,
                                          std::make_shared<CharacterStats>(level.Stats()), level.Inventory(), false);
    auto strength = Definitions::Find<StatusEffect>("Statuses/Strength");
    // Twenty helpings of strength for the first foe only, so that its blows lie clearly above the
    // limit of 20 used at the end, while the second foe's stay at or below it.
    for (int i = 0; i < 20; i++) foes.Enemies[0]->ApplyStatusEffect({strength->Clone()}, foes.Enemies[0]);

    struct : Referable {
        std::map<std::string, std::vector<float>> by;
    } hits;
    for (Character* hit : {static_cast<Character*>(&Hero()), friendOfHero}) {
        // Health far beyond what 40 turns of blows should take, so that nobody falls before the
        // four pairs are complete. The foes get the same below.
        hit->currentStats->BaseMaxHp = hit->currentStats->CurrentHP = hit->IsPlayer ? 5000 : 4000;
        // The event tells a change of health, which is negative for a blow, so it is stored with
        // its sign turned. The key joins the foe whose turn it is with the one who was hit, which
        // gives four pairs for two foes and two targets.
        hit->OnTakeDamage.Add(&hits, [&hits, &foes, hit](float change) {
            hits.by[foes.Enemy()->CharacterName() + (hit->IsPlayer ? " hits the hero" : " hits the friend")].push_back(
                -change);
        });
    }
    for (auto* foe : foes.Enemies) foe->currentStats->BaseMaxHp = foe->currentStats->CurrentHP = 5000;
    for (int turn = 0; turn < 40 && hits.by.size() < 4; turn++) EndTurn();

    EXPECT_EQ(hits.by.size(), 4u) << testing::PrintToString(hits.by);
    // Both directions are checked at once: a blow of 25 is right under a MossSnail key and wrong
    // under a PantryAnt key, and a blow of 15 the other way round. Strength leaking from one foe
    // to the other would show up here.
    for (auto& [who, taken] : hits.by)
        for (float health : taken) EXPECT_EQ(health > 20, who.starts_with("MossSnail")) << who << " for " << health;
}

TEST_F(PlayedBattleTest, ClosesTheSettingsWhenItIsWon) {
    Fight({"TutorialAnt"});
    Run(1);
    Tap("Settings");
    Wait("SettingsPopup");
    Run(0.5f);
    Tap("Ways/Leave");
    Wait("\"Your game is saved, but this fight begins anew.\"");
    // The foe falls while the question about leaving is still open. Both the question and the
    // settings must close by themselves, well before the victory appears.
    Hero().Target->CalculateAndApplyDamage(500, Element::normal, false, true, false); // a blow was on its way
    Run(0.2f);
    EXPECT_FALSE(PopupManager::Instance()->ArePopupsOpen()) << "whoever quits now loses the victory";
    Wait("VictoryPopup");
}

TEST_F(PlayedBattleTest, CanBeLeftWhileACardBurns) {
    // Each moment leaves the battle at another point after the card was dropped, from the same
    // frame to 0.3 seconds later, since the burn and the card's own use run on for a while.
    for (float moment : {0.f, 0.1f, 0.2f, 0.3f}) {
        Fight({"GnomeKing"});
        auto fire = Definitions::Find<StatusEffect>("Statuses/Burn_1")->Clone();
        // Set on the clone, so the shared definition keeps its own value for the next round. The
        // cast relies on Burn_1 being a BurnStatus.
        static_cast<BurnStatus&>(*fire).itemsToApply = 6;
        Hero().ApplyStatusEffect({fire}, Hero().Target);
        Run(1.5f);
        Drag("Hero/Tray/Hand/Tokens/Energy#1", "Hero/Tray/Grid/Item#1");
        Run(moment);
        Quit(); // the sanitizers see what is touched too late
    }
}

TEST_F(PlayedBattleTest, LaysOutTheHandAsThePlayerLikesIt) {
    Fight({"MossSnail"});
    Run(4);
    auto row = [] { return Hero().hand->handParent->Children(); };
    auto isInHand = [](Object* token) {
        return Hero().hand->GetObject().GetRect()->ContainsPoint(token->GetTransform().Position());
    };
    // The tokens keep their identity while their order changes, so the checks below compare
    // pointers. With A, B, C at the start, dropping A on C gives B, A, C; dropping B on the grid
    // changes nothing; moving B past C gives A, C, B.
    auto first = row();
    ASSERT_EQ(first.size(), 3u);
    Press(NumberedPath(*first[0]));
    Move(NumberedPath(*first[2]), 0.3f);
    Release();
    Run(1);
    EXPECT_EQ(row(), (std::vector{first[1], first[0], first[2]})) << "dropped between the others";

    Drag(NumberedPath(*first[1]), "Hero/Tray/Grid/Cell#5", 0.3f);
    Run(1);
    EXPECT_EQ(row(), (std::vector{first[1], first[0], first[2]})) << "back where it was";
    EXPECT_TRUE(isInHand(first[1]));

    Press(NumberedPath(*first[1]));
    // Sixty units to the right of the last token's place, set in one jump without the glide that
    // Move makes. One short run of frames must be enough for the row to notice it.
    Input::Move(0, vec2(first[2]->GetTransform().Position()) + vec2(60, 0));
    Run(0.05f);
    Release();
    Run(1);
    EXPECT_EQ(row(), (std::vector{first[0], first[2], first[1]})) << "by a quick finger";

    while (Hero().hand->cardsInHand() < 8) Hero().Draw(EnergyType::RedEnergy, false);
    Run(1.5f);
    auto full = row();
    for (auto* token : full) {
        // Five units inside the corner, where a token is easily taken for its neighbour. It is
        // held for half a second but not moved, so the order has to stay as it was.
        Input::Press(0, token->GetRect()->WorldBounds().max - 5.f);
        Run(0.5f);
        Input::Release(0);
        Run(1);
        EXPECT_EQ(row(), full) << "touched at its edge";
    }

    Hero().EndTurn();
    // Waits at most 30 seconds, in steps of a tenth, for the foes to finish and the turn to come
    // back.
    for (int i = 0; i < 300 && !Hero().isCurrentTurn; i++) Run(0.1f);
    Run(1);
    for (auto* token : row()) EXPECT_TRUE(isInHand(token)) << "a used token comes again";
}

TEST_F(PlayedBattleTest, BringsTheHeroBackWithAFreshHandAndHalfItsHealth) {
    Fight({"MossSnail", "Woodlouse"});
    Run(2);
    auto& foes = BattleManager::Instance()->enemyBattleManager->Enemies;
    // Without its guard the second foe must turn to the hero and drop its icon. Both are checked
    // at the end, after the hero has come back, to show that the foes were made ready again too.
    foes[1]->currentStats->statusEffects.at(0)->Duration = 0; // it guards no more
    foes[1]->UpdateStatus();
    Game().ResurrectHPPercentage = 0.5f;
    Hero().currentStats->BaseMaxHp = 45;
    Hero().ApplyStatusEffect({Definitions::Find<StatusEffect>("Statuses/Weaken_1")->Clone()},
                             BattleManager::Instance()->Enemy());
    Hero().CalculateAndApplyDamage(500, Element::normal, false, true, true);
    Tap("Hud/Hero/Skill"); // its explanation covers the battle
    Wait("ResurrectPopup");
    Run(1);
    // The fight is not yet lost while the question stands; only the answer decides it.
    EXPECT_EQ(BattleManager::Instance()->GetOutcome(), BattleManager::Outcome::None);
    Tap("ResurrectPopup/Panel/Content/Yes");
    Run(4);
    EXPECT_FALSE(PopupManager::Instance()->ArePopupsOpen());
    // Half of 45 is 22.5, which is rounded up.
    EXPECT_EQ(Hero().currentStats->CurrentHP, 23);
    EXPECT_TRUE(Hero().currentStats->statusEffects.empty());
    EXPECT_EQ(Hero().hand->cardsInHand(), Hero().currentStats->EnergyDraw());
    EXPECT_TRUE(Hero().isCurrentTurn);
    EXPECT_TRUE(Game().playerState->hasResurrected) << "once in a run";
    EXPECT_EQ(foes[1]->targets, std::vector<Character*>{&Hero()});
    EXPECT_TRUE(foes[0]->battlePowerups.at(0)->CurrentStatusIconInstance());
    EXPECT_FALSE(foes[1]->battlePowerups.at(0)->CurrentStatusIconInstance()) << "it has nothing more to tell";
}

TEST_F(PlayedBattleTest, PointsToTheEndOfTheTurnWhileNothingElseIsLeft) {
    Fight({"MossSnail"});
    Run(2);
    // No card is really played here, so the event that follows a finished card is raised by hand
    // to have the glow considered again. Each call also waits until the glow is there, which makes
    // the later checks for its absence mean something.
    auto useAll = [&] {
        Hero().hand->DiscardHand();
        Hero().OnFinishUseAnimation.Raise();
        Wait("EndTurn/Glow", 2);
    };
    useAll();
    Hero().Draw(EnergyType::RedEnergy, false);
    Run(0.1f);
    // Wait throws when its time runs out, so this says that no glow came for two seconds while an
    // energy was in the hand.
    EXPECT_THROW(Wait("EndTurn/Glow", 2), std::runtime_error);
    useAll();
    Hero().Target->CalculateAndApplyDamage(500, Element::normal, false, true, true);
    Gone("EndTurn/Glow", 1);
}

TEST_F(PlayedBattleTest, AsksNoGestureOfAFallenHero) {
    Fight({"MossSnail"});
    auto* card = Hero().inventory->Items().at(0);
    // Swaps the challenge of the card's first action, so that using it is sure to ask for a swipe.
    // The fatal blow then comes while that request is on the screen, and it must vanish with the
    // hero.
    card->itemInfo->currentStats.actions.at(0).challenge = TemplateRef("Challenges/SwipeRight");
    Hero().UseItemCallback(card);
    WaitFor([] { return Scenes::FindFirst<ItemCriticalChallenge>(); });
    Hero().CalculateAndApplyDamage(500, Element::normal, false, true, false);
    Run(0.1f);
    EXPECT_FALSE(Scenes::FindFirst<ItemCriticalChallenge>());
}

TEST_F(PlayedBattleTest, TakesASwipeForNothingElse) {
    Fight({"MossSnail"});
    auto* card = Hero().inventory->Items().at(0);
    card->itemInfo->currentStats.actions.at(0).challenge = TemplateRef("Challenges/SwipeUp");
    // Both places answer to touch themselves: a token can be dragged and the skill can be tapped.
    // A swipe that starts on them must serve the challenge alone, leaving the hand as it was and
    // opening no popup.
    for (auto* start : {"Hero/Tray/Hand/Tokens/Energy#1", "Hero/Skill/WarriorBar"}) {
        Run(1.5f);
        // Taken before the card is used, so the swipe starts at the spot even if the challenge
        // covers it.
        vec2 from = Find(start).GetRect()->WorldBounds().Center();
        int energies = Hero().hand->cardsInHand();
        Hero().UseItemCallback(card);
        WaitFor([] { return Scenes::FindFirst<ItemCriticalChallenge>(); });
        Input::Press(0, from);
        Run(0.05f);
        Input::Move(0, from + vec2(0, 400));
        Run(0.2f);
        Input::Release(0);
        Run(0.2f);
        EXPECT_FALSE(Scenes::FindFirst<ItemCriticalChallenge>()) << start;
        EXPECT_EQ(Hero().hand->cardsInHand(), energies) << start;
        EXPECT_FALSE(PopupManager::Instance()->ArePopupsOpen()) << start;
        // The next round needs the first use of the card to be over.
        WaitFor([] { return Hero().CanEndTurn(); });
    }
}

TEST_F(PlayedBattleTest, IsPaidByItsSeedHoweverItWasFought) {
    // Wins after the given number of rounds in which the hero only ends its turns. The answer
    // holds item, gold and experience, with 0 for the item if there is none, so that two wins can
    // be compared as a whole.
    auto win = [&](int rounds) {
        Fight({"MossSnail", "Earwig"});
        Hero().currentStats->BaseMaxHp = Hero().currentStats->CurrentHP = 500; // he lets them have their way
        for (int i = 0; i < rounds; i++) {
            Hero().EndTurn();
            for (int wait = 0; wait < 200 && !Hero().isCurrentTurn; wait++) Run(0.1f);
        }
        for (auto* enemy : BattleManager::Instance()->enemyBattleManager->EnemiesAlive())
            enemy->CalculateAndApplyDamage(500, Element::normal, false, true, false);
        Wait("VictoryPopup");
        auto rewards = BattleManager::Instance()->rewards;
        return std::tuple(rewards.rewardItem ? rewards.rewardItem->ItemID : 0, rewards.earnedGold, rewards.earnedExp);
    };
    auto atOnce = win(0);
    EXPECT_NE(std::get<0>(atOnce), 0);
    EXPECT_GE(std::get<1>(atOnce), 10);
    auto& book = Account().BestiaryGameState.BestiaryItemsGameState.ItemsStateByItemID;
    EXPECT_TRUE(book[std::to_string(std::get<0>(atOnce))].IsKnown);
    Kill();
    // Two extra rounds use up more chance than none, yet the pay must be the same. The restart in
    // between keeps the first win from lending anything but its seed.
    EXPECT_EQ(win(2), atOnce);
}

TEST_F(PlayedBattleTest, EndsAsItWouldWithoutPictures) {
    StartGame();
    // A copy for the unseen battle, so that what it does to its hero can't reach the one who
    // fights on the screen.
    auto hero = PlayerState::CopyOf(*NewHero());
    auto unseen = AutomaticBattle::Play(Meet({"Earwig", "Thistlebur", "Aphid"}, true), hero, seed);
    Quit();
    ASSERT_TRUE(unseen.ended);

    Fight({"Earwig", "Thistlebur", "Aphid"}, true); // where heroes play by themselves
    WaitFor([] { return IsOver(); });
    // Both battles have the same foes, so equal rounds and equal health mean that views and
    // animations neither add nor reorder anything that counts.
    EXPECT_EQ(BattleManager::Instance()->roundCount, unseen.rounds);
    EXPECT_EQ(Hero().currentStats->CurrentHP, unseen.healthLeft);
}

TEST_F(PlayedBattleTest, BringsALevelWithAnEnergyAndAPerk) {
    WinALevel();
    // A copy on purpose: the choice below changes the hero's stats, and the last checks need the
    // values from before.
    auto before = Game().CurrentPlayerState()->currentStats;
    auto chosen = ChooseEnergyAndPerk();
    Run(1);
    Tap("VictoryPopup/Panel/Content/Continue");
    Wait("MapV2");

    Kill();
    StartGame();
    auto& saved = *Account().currentDeravState;
    PlayerState hero;
    hero.LoadState(saved);
    auto& perks = hero.baseStats.allCurrentPerks;
    EXPECT_TRUE(std::any_of(perks.begin(), perks.end(), [&](auto& perk) { return perk->PerkName == chosen; }));
    EXPECT_EQ(hero.baseStats.Level, 2);
    EXPECT_GT(hero.baseStats.MaxHP(), before.BaseMaxHp); // what the class gets
    EXPECT_GT(hero.baseStats.EnergyDeckStored.size(), before.EnergyDeckStored.size());
    EXPECT_FALSE(saved.HasPendingLevelUpSelection());
}

TEST_F(PlayedBattleTest, OffersTheSameAfterTheGameWasClosed) {
    WinALevel();
    auto saved = *Game().CurrentPlayerState();
    // Built in the order OpenLevelUp answers in, perks first and then energies, so that the two
    // lists can be compared directly. There are two perks and three energies.
    auto offered = saved.pendingLevelUpPerkOptions;
    offered.insert(offered.end(), saved.pendingLevelUpEnergyOptions.begin(), saved.pendingLevelUpEnergyOptions.end());
    EXPECT_EQ(offered.size(), 2u + 3u);

    Kill();
    StartGame();
    auto hero = Account().currentDeravState;
    EXPECT_TRUE(hero->HasPendingLevelUpSelection());
    EXPECT_EQ(OpenLevelUp(hero, Game().GetDeravClass(PlayerClass::WARRIOR)->allPosiblePerks), offered);
}

TEST_F(PlayedBattleTest, GivesAnEnergyWhereNoPerkIsLeft) {
    StartGame();
    auto perk = [](const char* name) { return Definitions::Find<Perk>("Perks/" + std::string(name)); };
    // One perk the hero already has, one that must not be offered yet, and one that may be taken
    // again although it is owned. With all three given, the last must lead the offer.
    auto known = perk("ThickSkin"), tooEarly = perk("ExtraCup"), stackable = perk("SecondHelping");
    auto hero = NewHero();
    hero->currentStats.Level = 4;
    hero->CurrentPerks = {known->ID, stackable->ID};
    EXPECT_EQ(OpenLevelUp(hero, {known, tooEarly, stackable}).front(), stackable->ID);
    PopupManager::Instance()->CloseAllPopups(true);
    Run(1);

    // Neither perk can be offered now, so the three entries are energies alone. One of them is
    // chosen where the perk would have been, and the deck grows by exactly one.
    EXPECT_EQ(OpenLevelUp(hero, {known, tooEarly}).size(), 3u);
    auto energies = hero->currentStats.EnergyDeckStored.size();
    Run(2.5f);
    Tap("Buttons/Continue");
    Run(2);
    Tap("Options/LevelUpEnergy#3");
    Tap("Buttons/Continue");
    Run(2);
    Tap("Buttons/Continue");
    Gone("LevelUpPopupV2");
    EXPECT_EQ(Game().playerState->baseStats.EnergyDeckStored.size(), energies + 1);
}

TEST_F(PlayedBattleTest, ServesTheLowestOfSeveralLevelsFirst) {
    StartGame();
    auto hero = NewHero();
    hero->currentStats.Level = 4;
    // Two choices are open for a hero of level 4, so they belong to levels 3 and 4, and the dialog
    // has to begin with 3.
    hero->pendingLevelUpSelectionCount = 2;
    OpenLevelUp(hero, {});
    Wait("\"Level 3\"");
}

TEST_F(PlayedBattleTest, OffersOtherPerksOnce) {
    WinALevel();
    auto first = Game().CurrentPlayerState()->pendingLevelUpPerkOptions;
    Tap("LevelUpPopupV2/Panel/Content/Buttons/Continue");
    Run(2);
    Tap("Options/LevelUpEnergy#1");
    Tap("LevelUpPopupV2/Panel/Content/Buttons/Continue");
    Run(2);
    Tap("Buttons/Reroll");
    Run(2);
    auto second = Game().CurrentPlayerState()->pendingLevelUpPerkOptions;
    ASSERT_EQ(second.size(), 2u);
    // The second offer must share nothing with the first, and the button is gone after one use.
    for (int id : second) EXPECT_EQ(std::count(first.begin(), first.end(), id), 0);
    EXPECT_FALSE(Find("Buttons/Reroll").IsActiveInTree());
    EXPECT_TRUE(Game().CurrentPlayerState()->hasReRolledPerksOnLevelUp);
}

TEST_F(PlayedBattleTest, LetsTheHeroChooseGuestsAndThings) {
    Fight({"MossSnail"});
    Run(1);
    auto& hero = *Hero().playerState;
    // The class and the perk are changed during the fight, and the captured soul is put in by
    // hand, so that this single win brings both choices: the guests first, then the things.
    hero.playerClass = NameOf(PlayerClass::NECROMANCER);
    hero.baseStats.AddPerk(Definitions::Find<Perk>("Perks/Scavenger"));
    BattleManager::Instance()->CapturedSoulsToConfirm = {{301, 1, "PantryAnt", "Ruins_Easy", 0}};
    Hero().Target->CalculateAndApplyDamage(500, Element::normal, false, true, false);

    Wait("NecronomiconCapturedSoulsPopup", 20);
    Run(1);
    Drag("Offers/Grid/ItemNecronomicon", "Own/Items/Grid/Cell#6");
    Wait("PickItemPopup");
    Run(1);
    EXPECT_EQ(BattleManager::Instance()->ChosenCapturedSouls.size(), 1u);
    Drag("Offers/Grid/Item#1", "Own/Items/Grid/Cell#5");
    Wait("VictoryPopup");
    Run(2);
    auto& saved = *Game().CurrentPlayerState();
    EXPECT_EQ(saved.Inventory.size(), 5u);
    // Both lists are empty once the choices are made, so nothing is left in the save to be offered
    // again.
    EXPECT_TRUE(saved.pendingBattleItemRewardItemIDs.empty());
    EXPECT_TRUE(saved.PendingNecronomiconTrappedSouls.empty());
}

TEST_F(PlayedBattleTest, AnAuthorMeetsTheFoeWithTheNumbersThatItHasNow) {
    Fight({"Aphid"});
    float health = Hero().Target->currentStats->MaxHP();
    Game().EncounterData->EnemyBrainInstance[0]->baseStats->BaseMaxHp += 50; // as it was before the file changed
    // The short run lets the reload begin. The old battle also satisfies the condition that
    // follows, so waiting at once could end before the new battle stands.
    App::Reload();
    Run(0.2f);
    WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
    EXPECT_EQ(Hero().Target->currentStats->MaxHP(), health);

    Hero().playerState->playerClass = NameOf(PlayerClass::NECROMANCER);
    BattleManager::Instance()->CapturedSoulsToConfirm = {{301, 1, "Aphid", "Ruins_Easy", 0}};
    Hero().Target->CalculateAndApplyDamage(500, Element::normal, false, true, false);
    Wait("NecronomiconCapturedSoulsPopup", 20);
    App::Reload();
    Run(0.2f);
    WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
    // The reload comes while the soul is still being offered. The foe was already beaten, yet the
    // new battle must have it alive again.
    EXPECT_EQ(BattleManager::Instance()->enemyBattleManager->EnemyAliveCount(), 1) << "the one who was trapped";
}
