// What is seen of blows, throws and bites, frame by frame.
#include "battle/combatants/pet_scriptable.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/item_to_spawn.h"
#include "core/asset_data_manager.h"
#include "core/face.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/ui/canvas.h"
#include "events/map_event_actions.h"
#include "items/item_scriptable.h"
#include "perks/powerups/perk.h"
#include "perks/statuses/status_effect.h"
#include "support/battle_player.h"

namespace {

class BattleLooksTest : public BattlePlayerTest {
protected:
    // Plays the first card of that name in the hero's inventory and returns at once, before the
    // blow has landed. Tests have to run the time on themselves.
    void Use(const std::string& card) {
        for (auto* item : Hero().inventory->Items())
            if (item->itemInfo->name == card) return Hero().UseItemCallback(item);
        FAIL() << "no " << card;
    }
    // Whatever of it was in the hand is seen no more, soon after it has hit or was eaten.
    void ExpectTheHandToBeEmpty() {
        Run(0.45f);
        for (auto* thing : Hero().View->GetObject().GetAllInChildren<ItemToSpawn>(true))
            EXPECT_FALSE(thing->GetObject().IsActive()) << thing->GetObject().Path();
    }
    // Starts a fight against the hero's own double without walking the map. State and encounter
    // must be in place before StartBattle(), and it returns only when it is the hero's turn.
    // Changes to the hero, such as a pet or a perk, have to be made before this call.
    void FightReflection(const std::shared_ptr<PlayerStateData>& hero) {
        Saves().InitBaseState(hero);
        Game().SetupState(hero);
        Game().EncounterData =
            MapEventActionFightClone::Find("doppelganger_derav")->MakeEncounter(1, "RuinsEnviroment");
        SeedManager::Instance()->StartNewRun(hero->GameSeed);
        Game().StartBattle();
        WaitFor([] { return BattleManager::Instance() && Hero().isCurrentTurn; });
    }
};

TEST_F(BattleLooksTest, BlowsAndThrowsReachEveryFoe) {
    Fight({"MossSnail", "PantryAnt", "Aphid"}, false, PlayerClass::ALCHEMIST);
    auto& line = *BattleManager::Instance()->enemyBattleManager;
    for (auto* foe : line.Enemies) {
        // Enough health to outlive the four hits that each foe takes here.
        foe->currentStats->CurrentHP = foe->currentStats->BaseMaxHp = 100;
        if (foe != line.Enemy()) line.FocusEnemy(foe);
        for (std::string card : {"toothpick", "vinegar_drop"}) {
            SCOPED_TRACE(foe->CharacterName() + ", " + card);
            Run(1);
            bool thrown = card == "vinegar_drop";
            // Both uses are given at once, so the second blow starts while the first is still
            // being finished.
            for (int uses = 0; uses < 2; uses++) Use(card);
            for (int blow = 0; blow < 2; blow++) { // the second one begins before he is quite home
                float health = foe->currentStats->CurrentHP;
                // Steps of a hundredth, 200 at most, so that the positions below are read right at
                // the moment of the hit and not somewhere on the way back.
                for (int i = 0; i < 200 && foe->currentStats->CurrentHP == health; i++) Run(0.01f);
                ASSERT_LT(foe->currentStats->CurrentHP, health);
                auto* hand = Hero().View->itemPivot.Get();
                // For a throw it is the thrown thing that must be at the foe, for a blow the body
                // that the hand belongs to.
                vec3 there =
                    (thrown ? Hero().View->GetObject().GetAllInChildren<ItemToSpawn>(true).back()->GetTransform()
                            : hand->Parent()->GetTransform())
                        .Position();
                vec3 way = there - foe->View->GetTransform().Position();
                // Measured on the ground only; height is left out, since a foe may be hit higher
                // or lower.
                EXPECT_LT(glm::length(vec2(way.x, way.z)), 1.2f) << blow;
            }
            if (thrown) ExpectTheHandToBeEmpty();
        }
    }
    Use("salt_cure");
    // Together with the 0.45 in ExpectTheHandToBeEmpty() the card has 1.4 to be used up.
    Run(0.95f);
    ExpectTheHandToBeEmpty();
}

TEST_F(BattleLooksTest, WhomThornsFellDuringHisBlowLiesAtHisPlace) {
    Fight({"MossSnail", "PantryAnt", "Aphid"});
    auto& line = *BattleManager::Instance()->enemyBattleManager;
    // The last in the line, brought to the front to be hit.
    auto* foe = line.Enemies.back();
    line.FocusEnemy(foe);
    Run(1);
    foe->currentStats->CurrentHP = foe->currentStats->BaseMaxHp = 100;
    foe->ApplyStatusEffect({Definitions::Find<StatusEffect>("Statuses/Thorn_1")->Clone()}, foe);
    // With 1 health left, the thorns that answer his own blow fell him while he is away from his
    // place.
    Hero().currentStats->CurrentHP = 1;
    Use("toothpick");
    WaitFor([] { return !Hero().IsAlive(); });
    auto& body = *Hero().View->itemPivot->Parent();
    WaitFor([&] { return !body.IsActiveInTree(); });
    // By the time the body vanishes it must lie within 1 of the hero's place, not beside the foe.
    vec3 way = body.GetTransform().Position() - Hero().View->GetTransform().Position(); // from his puddle
    EXPECT_LT(glm::length(vec2(way.x, way.z)), 1);
}

TEST_F(BattleLooksTest, AStolenEnergyIsSeenToLeaveItsOwner) {
    Fight({"MouseThief"});
    Run(1);
    Hero().EndTurn();
    auto& hand = Hero().hand->energies;
    // `hand` is a reference and follows the game, `before` is a copy. The energy that is in the
    // copy but no longer in the hand is the stolen one.
    auto before = hand;
    WaitFor([&] { return hand.size() < before.size(); });
    auto stolen = std::ranges::find_if(before, [&](auto* each) { return std::ranges::count(hand, each) == 0; });
    auto& token = (*stolen)->GetObject();
    vec2 owner(Camera::Main()->ToScreen(Hero().View->GetTransform().Position()));
    // Both points are on the screen: the token must still be near its owner when it is taken.
    EXPECT_LT(glm::distance(vec2(token.GetTransform().Position()), owner), 300);
    // Ten looks over half a second, in which nothing may lie over the token.
    for (int i = 0; i < 10; i++) {
        EXPECT_FALSE(Canvas::Cover(&token)) << "on its way, " << i;
        Run(0.05f);
    }
}

TEST_F(BattleLooksTest, TellsThatAPetWhoFallsWillBeBack) {
    StartGame();
    auto hero = NewHero();
    hero->AddItem(*AssetDataManager::Instance()->AllPetsByID().at("cat")->petItem, {});
    FightReflection(hero);
    auto fall = [&](Character& pet) {
        pet.TakeDamage(500, Element::normal, false, false, nullptr);
        Run(0.5f);
    };
    // The reflection's pet falls first, while the message can't be there yet because of the hero's
    // own. Index 0 is the reflection itself. Find() throws when nothing is found, which is what is
    // wanted here.
    fall(*BattleManager::Instance()->enemyBattleManager->Enemies.at(1)); // the reflection's
    EXPECT_THROW(Find("\"Catkin rests until your next run.\""), std::exception);
    fall(*Hero().Allies.at(0));
    Wait("\"Catkin rests until your next run.\"");
}

TEST_F(BattleLooksTest, TellsWhosePerkItIs) {
    StartGame();
    auto hero = NewHero();
    hero->CurrentPerks.push_back(Definitions::Find<Perk>("Perks/HeadStart")->ID);
    FightReflection(hero);
    Run(1);
    // The reflection carries the hero's perk too, so the same perk is read twice: with a line on
    // whose it is at the enemy, and without it at the hero. The enemy's second icon is the
    // reflection's own.
    Tap("EnemyPanels/Panel/Icons/PowerUpIcon#1");
    Wait("\"Its perk tells it:\nDraw 2 more energies in the first turn.\"");
    Tap("Hero/Panel/Icons/PowerUpIcon");
    Wait("\"Draw 2 more energies in the first turn.\"");
    Tap("EnemyPanels/Panel/Icons/PowerUpIcon#2");
    Wait("\"It knows what you are thinking.\"");
}

TEST_F(BattleLooksTest, GlaresNoLongerThanTheMomentOfASkill) {
    Fight({"MossSnail"});
    Run(1);
    auto& hero = Hero().View->GetObject();
    // Looks the face up anew on each call, so it tells what the eyes are like now.
    auto eyes = [&] { return hero.GetInChildren<Face>()->eyes->Need<SpriteRenderer>().sprite->name; };
    EXPECT_EQ(eyes(), "eyes-calm");
    Object::Instantiate("Effects/Skills/Warrior", &hero);
    Run(0.1f);
    EXPECT_EQ(eyes(), "eyes-fierce");
    // Used while the eyes are still fierce, so that the blow falls into the moment of the skill;
    // afterwards they must be calm all the same.
    Use("toothpick");
    Run(3);
    EXPECT_EQ(eyes(), "eyes-calm");
}

} // namespace
