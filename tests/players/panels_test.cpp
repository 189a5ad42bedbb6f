// Random battles of all classes, with friends, perks and curses, fought by a finger that also looks around. In
// every frame each panel must show what the rules say. FIGHTS=50 SEED=7 fights the fifty battles from seed 7 on.
#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/battle_ally_character.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/view/battle_character_view.h"
#include "battle/view/character_ui_view.h"
#include "battle/view/status_ui.h"
#include "classes/class_scriptable.h"
#include "classes/skill_activation_progress.h"
#include "core/random_extensions.h"
#include "engine/motion/animator.h"
#include "engine/palette.h"
#include "engine/text/texts.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "items/item_data.h"
#include "items/item_energy.h"
#include "items/item_scriptable.h"
#include "items/item_view.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/power_up_status_icon.h"
#include "perks/statuses/status_effect.h"
#include "perks/statuses/status_icon.h"
#include "support/battle_player.h"
#include "support/finger.h"

namespace {

// A variable that is set but isn't a number reads as 0, as atoi gives it, and not as the usual
// value: FIGHTS=many fights nothing.
int Setting(const char* name, int usual) {
    auto* text = std::getenv(name);
    return text ? std::atoi(text) : usual;
}

// A part that is missing or switched off reads as empty text, so callers await "" where nothing
// should be written. An active part must carry a Label.
std::string TextOf(const Object& object, std::string_view part) {
    auto* found = object.Find(part);
    return found && found->IsActive() ? found->Get<Label>()->text : "";
}

constexpr float flight = 0.8f; // of an energy to a card, or into another hand

// After each frame the finger calls Compare, which puts what is drawn and what the rules hold into
// two texts and hands both to Expect. Expect remembers in differing how long they have disagreed.
// Fight drives it all: Begin sets up the battle, then LookAround, PlayTurn and WaitImpatiently
// take turns until it ends.
class PanelsTest : public BattlePlayerTest {
protected:
    // Pictures may take a moment to get there.
    void Expect(const std::string& what, const std::string& shown, const std::string& real, float patience = 0) {
        // Agreement forgets the entry, so a later difference gets its full patience again.
        if (shown == real) {
            differing.erase(what);
            return;
        }
        // A new entry starts as an empty text and time 0. The test for 0 starts its clock even
        // when the real value is itself empty, which the exchange alone would take for unchanged.
        auto& [awaited, since] = differing[what];
        // Only a change of the real value restarts the clock. With patience 0.8, a value that
        // changes again after 0.5 seconds gives the picture until 1.3; a picture that moves but
        // stays wrong gains no time.
        if (std::exchange(awaited, real) != real || since == 0) since = Clock::time;
        // Even with no patience the first differing frame passes, since 0 <= 0; the difference
        // must last until the clock has moved on. The key in told runs from the colon, so ":
        // heart" is told once, whoever's heart it is. Hence each name passed in needs a colon:
        // without one, substr throws. The insert comes last, so that a difference still within its
        // patience isn't marked as told.
        if (Clock::time - since <= double(patience) || !told.insert(what.substr(what.find(':'))).second) return;
        ADD_FAILURE() << what << " shows \"" << shown << "\", and is \"" << real << "\" in round "
                      << BattleManager::Instance()->roundCount << "\n"
                      << finger->Story();
    }

    void Compare() {
        if (!IsFought()) return;
        auto* battle = BattleManager::Instance();
        std::vector<Character*> fighters = battle->Allies;
        // Fallen foes drop out here, so their panels are no longer held to anything.
        auto foes = battle->enemyBattleManager->EnemiesAlive();
        fighters.insert(fighters.end(), foes.begin(), foes.end());
        for (auto* fighter : fighters) {
            ComparePanel(*fighter);
            CompareCards(*fighter);
            CompareHand(*fighter);
        }
        CompareSkill();
        CompareTurn(fighters);
    }

    // Of the classes whose bar tells a number.
    void CompareSkill() {
        auto& meter = *Hero().playerState->skillProgress;
        // No progress is awaited as empty text and not as "0". The percent sign below follows the
        // same rule: 40 gives "40%", and nothing gives "" rather than a lone "%".
        auto number = meter.currentDamageProgress > 0 ? NumberText(meter.currentDamageProgress) : "";
        std::map<std::string, std::string> charges{
            {"WARRIOR", meter.ChargeText()}, {"SORCERER", number}, {"BERSERKER", number.empty() ? "" : number + "%"}};
        auto charge = charges.find(Hero().className);
        // Classes that aren't in the map have no number to compare.
        if (charge == charges.end()) return;
        Expect("skill: charge", TextOf(*Hero().UIView->skillContainer->Child(0), "Charge/Text"), charge->second,
               2); // sparks fly there
    }

    void ComparePanel(const Character& fighter) {
        auto name = fighter.CharacterName();
        auto& stats = *fighter.currentStats;
        auto& panel = *fighter.UIView->statusUI;
        // A blow may take health below zero, but the label stops there: -3 of 40 is awaited as 0
        // of 40.
        auto health = NumberText(std::max(0.f, stats.CurrentHP)) + "/" + NumberText(stats.MaxHP());
        // The backslashes keep two question marks and a slash from being read as a trigraph; the
        // text is plain question marks around a slash.
        Expect(name + ": heart", panel.hpLabel->text, isHidden ? "?\?/?\?" : health);
        Expect(name + ": bar", NumberText(panel.hpFillBar->fillAmount), NumberText(stats.CurrentHP / stats.MaxHP()));
        // This compares two pictures with each other: the bar of lost health trails behind the
        // fill bar and has 0.8 seconds to catch up with it.
        Expect(name + ": lost health", NumberText(panel.hpDamageBar->fillAmount),
               NumberText(panel.hpFillBar->fillAmount), 0.8f);

        // Only these three states count as a standing badge. In any other, such as while it is
        // still leaving, it counts as gone, and its number isn't read.
        auto state = panel.shieldAnim->CurrentState();
        bool hasBadge = state == "held" || state == "more" || state == "struck";
        Expect(name + ": shield badge", hasBadge ? "there" : "gone", stats.CurrentShield > 0 ? "there" : "gone", 0.1f);
        if (hasBadge && !isHidden) Expect(name + ": shield", panel.shieldLabel->text, NumberText(stats.CurrentShield));

        // Multisets make the order of the icons irrelevant but keep duplicates: two equal icons
        // need two equal statuses.
        std::multiset<std::string> shown, real;
        int folded = 0;
        for (auto* icon : panel.statusGrid->Children()) {
            // Status icons below are gathered whether active or not, so one that is folded away
            // still has to match its status.
            if (icon->Get<BattleIcon>() && !icon->IsActive()) folded++;
            if (icon->Get<StatusIcon>())
                shown.insert(icon->Find("Icon")->Get<Image>()->sprite->name + " " + TextOf(*icon, "Count"));
        }
        for (auto& status : stats.statusEffects) {
            real.insert(status->Icon->name + " " + status->IconCount());
            // A status that has run out must have left the list. The awaited text is empty, so it
            // is reported if it is still there after the first frame that finds it.
            Expect(name + ": " + status->Name(), status->Duration == 0 ? "still there" : "", "");
        }
        Expect(name + ": statuses", Joined(shown), Joined(real));
        for (auto& powerUp : fighter.battlePowerups)
            if (auto* icon = powerUp->CurrentStatusIconInstance(); icon && icon->GetObject().IsActive())
                Expect(name + ": " + powerUp->icon->name, TextOf(icon->GetObject(), "Count"), powerUp->IconCount());
        // A hidden "More" reads as "+0", so one check covers both cases: with nothing folded it
        // must be hidden or say "+0", and with three folded it must say "+3".
        auto* more = panel.statusGrid->Find("More");
        Expect(name + ": folded icons", more->IsActive() ? TextOf(*more, "Text") : "+0", "+" + NumberText(folded));
    }

    static std::string Joined(const std::multiset<std::string>& all) {
        std::string text;
        for (auto& each : all) text += each + ", ";
        return text;
    }

    // What energies change on a card has the time of a flight, because the rules count an energy
    // before its picture lands.
    void CompareCards(const Character& fighter) {
        for (auto* card : fighter.inventory->Items()) {
            auto name = fighter.CharacterName() + ", " + card->itemInfo->Name + ": ";
            auto& info = *card->itemInfo;
            auto* view = card->GetView();
            auto& looks = view->GetObject();
            auto isShown = [&](const char* part) { return looks.Find(part) && looks.Find(part)->IsActive(); };
            Expect(name + "exhausted", isShown("Exhausted") ? "yes" : "no", card->Exhausted() ? "yes" : "no", flight);
            // A card without a limit per turn has no such text to compare.
            if (info.UsesPerTurn > 0)
                Expect(name + "uses", TextOf(looks, "Uses"),
                       std::to_string(info.currentTurnUses) + "/" + std::to_string(info.UsesPerTurn), flight);
            if (info.isConsumable()) {
                auto& memory = card->persistanData();
                // Uses still waiting in the queue count as spent: of 3 uses, with 1 queued and 1
                // done, one pip must be lit.
                int left = info.currentStats.Uses - memory.inQueueCount - memory.currentUses, lit = 0;
                for (auto* pip : looks.Find("Pips")->Children())
                    if (pip->IsActive() && pip->Get<Image>()->color == Palette::Get("Honey")) lit++;
                // Lit pips can't be fewer than none, so an overdrawn count is awaited as 0.
                Expect(name + "uses left", NumberText(lit), NumberText(std::max(left, 0)), flight);
            }
            for (size_t i = 0; i < card->currentCost.size(); i++) {
                auto& slot = *card->currentCost[i];
                Expect(name + "slot " + std::to_string(i + 1), NumberText(FillOf(slot)), NumberText(slot.percent),
                       0.8f);
            }
        }
    }
    static float FillOf(const ItemEnergy& slot) { return slot.GetObject().Find("Fill")->Get<Image>()->fillAmount; }

    void CompareHand(const Character& fighter) {
        auto& hand = *fighter.hand;
        std::multiset<std::string> shown, real;
        // Tokens already dying are left out, as are grabbed and used energies on the side of the
        // rules, since both are on their way out of the hand.
        for (auto* token : hand.handParent->Children())
            if (token->IsActive() && !token->IsDying())
                shown.insert(token->FindBelow("Front")->Get<Image>()->sprite->name +
                             (token->FindBelow("Back")->IsActive() ? " double" : ""));
        // An energy filled beyond 1 is a double one, which the token shows by its active "Back".
        for (auto* energy : hand.energies)
            if (!energy->Grabbed && !energy->IsBeenUse)
                real.insert(energy->energyData->Background->name + (energy->fillPercent > 1 ? " double" : ""));
        Expect(fighter.CharacterName() + ": hand", Joined(shown), Joined(real), flight);
        bool isSeen = hand.CanvasGroup->alpha > 0;
        if (fighter.isCurrentTurn) Expect(fighter.CharacterName() + ": hand", isSeen ? "seen" : "hidden", "seen");
    }

    void CompareTurn(const std::vector<Character*>& fighters) {
        std::string open, acting;
        for (auto* fighter : fighters) {
            if (fighter->UIView->InventoryActive()) open += fighter->CharacterName() + " ";
            if (fighter->isCurrentTurn) acting = fighter->CharacterName();
        }
        // Each name in open ends with a space. "Rat " has its first space at 3, and 3 + 1 is not
        // below its size of 4, so that is one tray; a second name makes the text longer. With no
        // tray open, npos + 1 wraps to 0, which isn't below 0, so none passes as well. This needs
        // names without spaces.
        Expect("trays: open", open.find(' ') + 1 < open.size() ? open : "one", "one");
        // Between turns nobody acts, and the name on display is not checked.
        if (acting.empty()) return;
        // The hero comes first, then the foes; whoever has no text among the enemies is looked up
        // as a pet.
        auto expected = Hero().isCurrentTurn            ? Texts::Get("Hud", "battle_your_turn")
                        : Texts::Has("Enemies", acting) ? Texts::Get("Enemies", acting)
                                                        : Texts::Get("Pets", acting + "_name");
        Expect("turn: name", ObjectsCalled("Hud/Turn/Text").at(0)->Get<Label>()->text, expected, 0.1f);
    }

    // ---- The battle

    static constexpr PlayerClass classes[]{PlayerClass::WARRIOR, PlayerClass::THIEF,      PlayerClass::SORCERER,
                                           PlayerClass::BARD,    PlayerClass::ALCHEMIST,  PlayerClass::BERSERKER,
                                           PlayerClass::PALADIN, PlayerClass::NECROMANCER};

    // Hero, perks, curses, cards, foes and helpers all come from the finger's one source of
    // chance, in this order. A draw added or moved changes everything after it, and an old seed
    // then gives a different battle.
    void Begin(int seed) {
        StartGame();
        finger = std::make_unique<Finger>(seed);
        auto& chance = finger->chance;
        // The class follows from the seed by remainder: of eight classes, seed 10 takes the one at
        // index 2, the sorcerer.
        auto record = Account().currentDeravState = NewHero(classes[seed % std::size(classes)]);
        record->currentStats.SkillLevel = chance.Next(3);
        record->currentStats.BaseEnergyDraw += chance.Next(4);
        Saves().InitBaseState(record);
        Game().SetupState(record);
        auto& hero = *Game().playerState;
        for (auto& perk : TakeRandom(chance, hero.currentClassData()->allPosiblePerks, chance.Next(2) ? 5 : 30))
            hero.AddPerk(perk, false);
        for (auto& curse : TakeRandom(chance, Definitions::Folder<Modifier>("Modifiers"), chance.Next(5)))
            hero.AddModifier(curse->ID);
        for (auto& card : TakeRandom(chance, Definitions::Folder<ItemScriptable>("Items/Household"), 8))
            hero.AddItem(*card, false, false);
        Game().SavePlayerState();
        // Read once the curses are on the hero and before the first Compare, which awaits question
        // marks for health by it.
        isHidden = hero.HasUnknownModifier();

        auto foes = TakeRandom(chance, Definitions::Folder<EnemyAIBase>("Enemies"), 1 + chance.Next(3));
        Game().EncounterData =
            std::make_shared<EncounterData>(foes, "RuinsEnviroment", chance.Next(6) == 0, false, seed);
        SeedManager::Instance()->StartNewRun(record->GameSeed);
        // Set after the run has started, so that what draws from RunRandom follows the test's seed
        // and not the one in the record.
        SeedManager::Instance()->RunRandom = SeededRandom(seed);
        Game().StartBattle();
        WaitFor([] { return BattleManager::Instance(); });
        finger->afterFrame = [this] { Compare(); };
        // The battle may be over before the hero's first turn, so that ends the wait too.
        WaitFor([] { return !IsFought() || Hero().isCurrentTurn; });
        auto helpers = Definitions::Folder<AllyScriptable>("Pets");
        for (auto& each : Definitions::Folder<AllyScriptable>("Allies")) helpers.push_back(each);
        for (auto& friendly : TakeRandom(chance, helpers, chance.Next(3))) {
            auto& level = friendly->LevelDefinition(chance.Next(6));
            Hero().SpawnAlly(friendly->id, friendly->deravName, friendly->allyClass,
                             std::make_shared<CharacterStats>(level.Stats()), level.Inventory(), false);
        }
    }

    // At others' cards, at the speed and the hand; then back to his own, by what is seen.
    void LookAround() {
        // He may tap foes and friends alike, which can leave another's tray open. PlayTurn comes
        // next and needs his own, hence the way back below.
        auto& chance = finger->chance;
        auto* battle = BattleManager::Instance();
        std::vector<Character*> others(battle->Allies.begin(), battle->Allies.end());
        for (auto* foe : battle->enemyBattleManager->EnemiesAlive()) others.push_back(foe);
        for (int looks = chance.Next(4); looks > 0; looks--) {
            switch (chance.Next(4)) {
            case 0: finger->Tap("Safe/EnemyItems"); break;
            case 1: finger->Tap("Hero/Speed"); break;
            default: finger->Tap(GetRandom(chance, others)->View->GetObject());
            }
            finger->Wait(float(chance.Next(10)) * 0.1f);
        }
        // Three tries at most. The second button is tapped only when the first could not be.
        for (int taps = 0; taps < 3 && !IsOwnTrayOpen(); taps++) {
            EXPECT_TRUE(finger->Tap("Tray/ReturnToYou") || finger->Tap("Safe/EnemyItems")) << "there is no way back";
            finger->Wait(0.5f);
        }
        EXPECT_TRUE(IsOwnTrayOpen()) << finger->Story();
    }
    static bool IsOwnTrayOpen() { return Hero().UIView->InventoryActive(); }

    // Somebody else acts, and the player has time to press what he likes.
    void WaitImpatiently() {
        auto isAwaited = [] {
            return !IsFought() || Finger::Dialog() || (Hero().isCurrentTurn && Finger::IsAwaited());
        };
        for (int waits = 0; waits < 300 && !isAwaited(); waits++) {
            if (finger->chance.Next(6) == 0) finger->Tap("Safe/EnemyItems");
            finger->Wait(0.3f);
        }
    }
    // No battle manager counts as not fought, so this may be asked before the battle exists.
    static bool IsFought() {
        auto* battle = BattleManager::Instance();
        return battle && battle->GetOutcome() == BattleManager::Outcome::None;
    }

    void Fight(int seed) {
        Begin(seed);
        // A hero who attacks by himself gets no taps: the finger only lets time pass, and the
        // panels are compared meanwhile.
        bool isWatched = Hero().autoAttack; // as in the arena
        if (isWatched) finger->WaitUntil([] { return !IsFought(); }, 60);
        // Eight rounds bound a battle that nobody wins. Answering a dialog uses up one of them in
        // place of a turn.
        for (int round = 0; round < 8 && IsFought() && !isWatched; round++) {
            if (Finger::Dialog()) finger->Answer();
            else LookAround(), finger->PlayTurn();
            WaitImpatiently();
        }
        // Taken off before leaving, so that no frame of a closing battle is compared.
        finger->afterFrame = nullptr;
        Quit();
    }

    std::unique_ptr<Finger> finger;
    bool isHidden = false;
    std::map<std::string, std::pair<std::string, double>> differing; // from what, and since when
    // Kinds of difference already reported, kept from the colon on.
    std::set<std::string> told;
};

} // namespace

TEST_F(PanelsTest, ShowWhatTheRulesSay) {
    // The usual eight fights, seeds 0 to 7, bring each class once.
    int first = Setting("SEED", 0), count = Setting("FIGHTS", 8);
    // Stops after the first battle with a failure; the trace names its seed, so that it can be
    // fought again alone with FIGHTS=1.
    for (int seed = first; seed < first + count && !HasFailure(); seed++) {
        SCOPED_TRACE("SEED=" + std::to_string(seed));
        Fight(seed);
    }
}
