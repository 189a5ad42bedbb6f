// What a card says is what it does, to the number.
#include "battle/combatants/enemy_ai_base.h"
#include "core/account.h"
#include "core/save_manager.h"
#include "engine/frame.h"
#include "engine/ui/label.h"
#include "items/item_action_effects.h"
#include "items/item_detail_widgets.h"
#include "items/item_scriptable.h"
#include "items/item_tool_tip.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "perks/promises_fixture.h"

namespace {

// Compares the numbers written on cards with what happens in battle when the same action is used.
// Told builds the real tooltip and adds up its lines, while Strike and UseItemAction carry the
// action out. Begin sets up a battle with the perk or modifier in question, and End must clear it
// away before the next Begin. The last test needs no blow: it presses the lines of the tooltip and
// works out again the sums that explain them.
class CardNumbersTest : public PromisesTest {
protected:
    void End() { // the next battle begins with nobody else in it
        Battle().GetObject().Parent()->Destroy();
        // A frame of no length lets the destruction take place without any time passing in the
        // game.
        Frame::Step(0);
    }
    // The lines of a hit, added up as a player does it.
    float Told(const ItemAction& action) { return Told(action, &Hero(), *Hero().currentStats); }
    // The host may be null, as for a card read outside a battle; the stats then have to be enough.
    float Told(const ItemAction& action, Character* host, const CharacterStats& stats) {
        auto* block = Object::Instantiate("Items/Preview/Action")->Get<ItemToolTipActionContainer>();
        block->Setup(action, host, &stats, *Card().itemInfo);
        float sum = 0;
        for (auto* line : block->GetObject().GetAllInChildren<ItemToolTipAction>(true)) {
            auto text = line->GetObject().GetInChildren<Label>()->text;
            if (text.empty()) continue;
            // The first number opens the sum and later lines count only if they begin with a plus:
            // "30", then "+6", then "2 turns" gives 36.
            if (sum == 0 || text.starts_with('+')) sum += NumbersIn(text).front();
        }
        block->GetObject().Destroy();
        return sum;
    }
};

TEST_F(CardNumbersTest, AHitTakesWhatItsCardTellsWhateverThePerk) {
    auto heavy = Definitions::Find<ItemActionBaseEffect>("ItemEffects/HeavyHeart");
    // The names are read from the folder, so a new perk is tested without being listed here.
    for (auto& name : NamesIn<Perk>("Perks")) {
        SCOPED_TRACE(name);
        auto perk = Definitions::Find<Perk>("Perks/" + name);
        Begin([&](PlayerState& hero) { hero.baseStats.AddPerk(perk); });
        for (auto element : {Element::normal, Element::fire, Element::thunder, Element::ice, Element::earth}) {
            auto action = Hit(30, element);
            action.CustomEffects = {heavy};
            // The card has to be read before the blow, because the blow may change the stats that
            // the text is worked out from.
            float told = Told(action);
            EXPECT_EQ(told, Strike(Hero(), Foe(0), action)) << NameOf(element);
        }
        End();
    }
}

TEST_F(CardNumbersTest, AWateryHeroGetsTheHealthAndTheShieldThatTheCardTells) {
    Begin([](PlayerState&) {});
    Status(Hero(), "Weaken_1", Foe(0));
    Health(Hero()) = 500;
    ItemAction heal, shield;
    heal.self = shield.self = true;
    heal.HealStat = shield.ShieldStat = 20;
    float told = Told(heal);
    // Makes sure that the weakness lowers the number at all; otherwise the comparisons below would
    // hold even if both sides ignored it.
    EXPECT_LT(told, 20);
    Hero().UseItemAction(&Card(), heal);
    EXPECT_EQ(Health(Hero()), 500 + told);
    told = Told(shield);
    Hero().UseItemAction(&Card(), shield);
    EXPECT_EQ(Hero().currentStats->CurrentShield, told);

    auto wash = std::make_shared<ItemActionRemoveDebuffEffect>();
    wash->totalToRemove = 1;
    // This comes last, since using it takes away the weakness that the checks above rely on. The
    // text must already reckon with the debuff gone, because the washing happens before the
    // healing.
    heal.CustomEffects = {wash};
    told = Told(heal);
    EXPECT_EQ(Healed([&] { Hero().UseItemAction(&Card(), heal); }), told) << "it washes him first";
}

TEST_F(CardNumbersTest, AllCardsBurnAsLongAsTheLastFire) {
    Begin([](PlayerState&) {});
    // The first burn has one turn's end behind it when the second is laid on, so the two would
    // differ in what they tell if the marks were not brought into line.
    Status(Hero(), "Burn_1", Foe(0))->OnEndTurn(Hero());
    auto fire = Status(Hero(), "Burn_1", Foe(0));
    // Without this count the loop below would also pass when no card is marked.
    EXPECT_EQ(Marked(Hero(), StatusType::Burn), 2);
    for (auto* card : Hero().inventory->Items())
        for (auto& mark : card->statusEffects) EXPECT_EQ(mark->Tooltip(card), fire->Tooltip());
}

TEST_F(CardNumbersTest, TellsEffectsAsPerksStrengthenThem) {
    const struct {
        const char *perk, *status, *description, *explanation;
    } cases[]{{"HotTemper", "Burn_1", "Burn ×2", "2 fire damage"},
              {"ColdHands", "Freeze_1", "Freeze ×1", "takes 2 energies to break"},
              {"DoubleDrip", "Leak_2", "Leak 3", "3 plain damage"},
              {"DeepRoots", "Poison_3", "Poison 3", "Poison +2 each turn"}};
    for (auto& [perk, status, description, explanation] : cases) {
        SCOPED_TRACE(perk);
        Begin(
            [&](PlayerState& hero) { hero.baseStats.AddPerk(Definitions::Find<Perk>("Perks/" + std::string(perk))); });
        auto action = Hit(1);
        action.debuffs = {Definitions::Find<StatusEffect>("Statuses/" + std::string(status))->Clone()};
        // The text must be the same with the hero as host and with no host, so the perk has to
        // work through the stats alone.
        for (auto* host : {&Hero(), static_cast<::Player*>(nullptr)}) {
            auto told = ItemToolTip::AsUsed(action, host, Hero().currentStats.get()).GetDebuffsMerged().at(0);
            EXPECT_EQ(told->Description(), description);
            EXPECT_NE(told->Tooltip().find(explanation), std::string::npos) << told->Tooltip();
        }
        Strike(Hero(), Foe(0), action);
        // The status that the foe now carries must explain itself in the same words as the card
        // did.
        auto held = Foe(0).currentStats->statusEffects.at(0)->Tooltip();
        EXPECT_NE(held.find(explanation), std::string::npos) << held;
        End();
    }
}

// Players read the cards of foes before a fight, too.
TEST_F(CardNumbersTest, FoesTellTheSameBeforeAFightWhateverTheCurse) {
    for (auto& name : NamesIn<BattleModifier>("Modifiers")) {
        SCOPED_TRACE(name);
        Begin([&](PlayerState& hero) { hero.AllModifiers = {Definitions::Find<Modifier>("Modifiers/" + name)}; });
        // The left side has no host and takes the stats from the encounter, as they are known
        // before the fight; the right side asks the foe who stands in the battle. The curse must
        // show in both.
        EXPECT_EQ(Told(Hit(30), nullptr, *Battle().encounter->EnemyBrainInstance[0]->baseStats),
                  Told(Hit(30), &Foe(0), *Foe(0).currentStats));
        End();
    }
}

// Of each card, with decks of all sizes: "8 * 0.4 (+3)".
TEST_F(CardNumbersTest, WhatEnergiesAddIsTheSumThatExplainsIt) {
    SetUpBattle({"MossSnail"});
    Game().saveManager = std::make_unique<SaveManager>();
    // The save is made by hand because no game was started here; it has to be in place before the
    // account is changed.
    Game().saveManager->GameState = SaveManager::GetNewGameState();
    Account().TownHallUpgrades.PurchasedUpgrades = {38614};
    auto& formula = *Object::Instantiate("Items/Preview/Formula")->Get<EfficencyInfo>();
    int sums = 0;
    for (auto& item : Definitions::Folder<ItemScriptable>("Items"))
        for (int energies = 1; energies < 20; energies += 3) {
            CharacterStats stats;
            for (auto [type, count] : {std::pair{EnergyType::RedEnergy, energies},
                                       {EnergyType::BlueEnergy, 4},
                                       {EnergyType::GreenEnergy, 5},
                                       {EnergyType::WhiteEnergy, 2}})
                stats.EnergyDeckStored.insert(stats.EnergyDeckStored.end(), size_t(count), type);
            // Working a card out writes to its currentStats, so a fresh clone is used for each
            // deck and nothing carries over from the one before.
            auto card = item->Clone();
            card->WorkOutFor(&stats);
            for (auto& action : card->currentStats.actions) {
                auto* block = Object::Instantiate("Items/Preview/Action")->Get<ItemToolTipActionContainer>();
                block->OnViewInfo.Add(&formula, [&](const EfficencyFormulaData& data, bool) { formula.Setup(data); });
                block->Setup(action, nullptr, &stats, *card);
                for (auto* line : block->GetObject().GetAllInChildren<ItemToolTipAction>(true)) {
                    PointerEvent press;
                    // The formula is shared by all lines, so it is emptied first; a line that
                    // explains nothing would otherwise seem to show the rows of the one before.
                    formula.Setup({});
                    line->OnPointerDown(press);
                    auto rows = formula.GetObject().Find("Rows")->Children();
                    // The mark promises an explanation, so it must be there exactly when pressing
                    // the line brings up at least one row.
                    EXPECT_EQ(line->GetObject().Find("Mark")->IsActive(), std::ranges::any_of(rows, &Object::IsActive))
                        << item->name << ": " << line->GetObject().GetInChildren<Label>()->text;
                    for (auto* row : rows) {
                        if (!row->IsActive()) continue;
                        // A part that is missing or hidden counts as the given value: 0 where it
                        // is added, 1 for the status, which then leaves the product as it is.
                        auto number = [&](const char* part, float without) {
                            auto* label = row->Find(part);
                            return label && label->IsActive() ? NumbersIn(label->Get<Label>()->text).front() : without;
                        };
                        float product =
                            (number("Average", 0) + number("Total", 0)) * number("Multiplier", 0) * number("Status", 1);
                        // In "8 * 0.4 (+3)" the product is 3.2, which is rounded to the 3 points
                        // shown.
                        EXPECT_EQ(Round(product), number("Points", 0)) << item->name << " " << row->name << energies;
                        sums++;
                    }
                }
                block->GetObject().Destroy();
            }
        }
    // The checks sit inside loops over whatever is found, so this makes sure that enough rows were
    // really compared.
    EXPECT_GT(sums, 1000);
}

} // namespace
