/*
 * Keeps books of what the player should have, beside the game's own, and tells where the two part.
 * Reckon runs before a tap and books what the control costs or pays, while Watch runs after a
 * frame and books what dialogs, tiles and battles bring. Both write into the account's sums or,
 * through OfHero, into those of the hero last seen on a map. Differences then sets the sums
 * against the game and takes over its numbers, so an error doesn't carry on into later steps.
 */
#include "players/life_accounts.h"

#include <regex>

#include "app/popup_manager.h"
#include "arena/arena_manager.h"
#include "battle/flow/battle_manager.h"
#include "city/armory_item_scriptable.h"
#include "city/city_town_hall_ui.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "core/account.h"
#include "core/resources_manager.h"
#include "engine/numbers.h"
#include "engine/script/names.h"
#include "engine/ui/label.h"
#include "engine/ui/selectable.h"
#include "events/map_event_button.h"
#include "map/map.h"
#include "support/finger.h"
#include "tutorials/tutorial_popup.h"

using Amounts = LifeAccounts::Amounts;

namespace {

// ---- Reading the screen

std::vector<float> NumbersOn(const Object& object) {
    // No sign is matched, so "+30" and "-30" both read as 30, and the caller decides the
    // direction.
    static const std::regex number(R"(\d+(\.\d+)?)");
    std::vector<float> numbers;
    for (auto* label : object.GetAllInChildren<Label>()) {
        auto text = ShownText(label->GetObject());
        for (std::sregex_iterator found(text.begin(), text.end(), number), end; found != end; ++found)
            numbers.push_back(std::stof(found->str()));
    }
    return numbers;
}

// "120 +30" is 150.
float SumOn(const Object* object) {
    float sum = 0;
    for (float number : object ? NumbersOn(*object) : std::vector<float>()) sum += number;
    return sum;
}

// Empty when it is a picture of something else.
std::string MoneyIn(const Image& picture) {
    if (picture.sprite.Name() == ResourcesManager::Instance()->coinSprite.Name()) return "gold";
    for (auto& [name, resource] : ResourcesManager::Instance()->ResourcesMap)
        if (picture.sprite.Name() == resource->image.Name()) return name;
    return "";
}

// Each picture of gold or of a resource, with the numbers that stand nearest to it. Without any it is one.
Amounts AmountsOn(const Object* object) {
    Amounts amounts;
    for (auto* picture : object ? object->GetAllInChildren<Image>() : std::vector<Image*>()) {
        auto money = MoneyIn(*picture);
        if (money.empty()) continue;
        // Climbs from the picture until some parent holds a number, at the highest the object
        // itself. An icon without a label in a row that says "5" counts 5; if not even the whole
        // object has a number, it counts 1.
        auto* around = &picture->GetObject();
        while (around != object && NumbersOn(*around).empty()) around = around->Parent();
        amounts[money] += NumbersOn(*around).empty() ? 1 : SumOn(around);
    }
    return amounts;
}

// Of a text that tells what the player has and what is needed: gold, then tokens.
Amounts NeededOn(const Object& text) {
    auto numbers = NumbersOn(text);
    // With both costs, a text of 200, 150, 3 and 2 gives 150 gold and 2 tokens. With gold alone
    // there are two numbers, so tokens stay 0; with tokens alone the last number is the need. A
    // text with a coin must hold at least two numbers, or at(1) throws.
    bool costsGold = text.Get<Label>()->text.find("name=coin") != std::string::npos;
    bool costsTokens = !costsGold || numbers.size() > 2;
    return {{"gold", costsGold ? numbers.at(1) : 0}, {"GachaCoin", costsTokens ? numbers.back() : 0}};
}

// ---- Sums

void Book(Amounts& sums, const Amounts& amounts, float sign = 1) {
    for (auto& [money, amount] : amounts) sums[money] += sign * amount;
}

Amounts AmountsOf(float gold, ResourcesData resources) {
    Amounts amounts{{"gold", gold}};
    for (auto& [name, resource] : ResourcesManager::Instance()->ResourcesMap)
        amounts[name] = resources.GetAmount(*resource);
    return amounts;
}

Amounts AmountsOf(const Price& price) {
    Amounts amounts{{"gold", price.gold}};
    for (auto& [resource, quantity] : price.resources) amounts[resource->name] = quantity;
    return amounts;
}

// The hero who walks a map or fights on one; else none.
const PlayerStateData* Wanderer() {
    auto* hero = Finger::HeroOnScreen();
    return hero && hero->Rules().hasMap ? hero : nullptr;
}

// Buttons of a run that pay or cost the gold that their dialog names.
struct Deal {
    std::string_view dialog, button, amount;
    float sign;
};
constexpr Deal deals[] = {
    {"ConfirmBuyPopup", "Yes", "Coins", -1},
    {"ConfirmSellItemPopup", "Yes", "Coins", 1},
    {"ShopPopup", "Upgrade", "Upgrade/Price", -1},
    {"UpgradePopup", "Skip", "Skip/Coins", 1},
    {"UpgradePopup No Ignore", "Skip", "Skip/Coins", 1},
    {"RemoveModifierPopup", "Continue", "Coins", 1},
};

} // namespace

Amounts& LifeAccounts::OfHero() { return heroes[wanderer]; }

// ---- What the player does

void LifeAccounts::Reckon(Object& control) {
    auto* dialog = Finger::Dialog() ? &Finger::Dialog()->GetObject() : nullptr;
    auto place = Finger::DialogName();
    auto is = [&](std::string_view name) { return Finger::Find(name) == &control; };

    if (place == "GiftPopup") Book(account, AmountsOn(dialog));
    else if (place == "ConfirmRefinePopup" && control.name == "Yes") {
        Book(account, AmountsOn(Finger::Find("Taken", dialog)), -1);
        Book(account, AmountsOn(Finger::Find("Given", dialog)));
        account["gold"] -= SumOn(Finger::Find("Content/Gold", dialog));
    } else if (auto* offer = control.GetInParents<TownHallUpgradeItem>(); offer && control.name == "Build")
        Book(account, AmountsOf(offer->Upgrade->Cost()), -1);
    else if (is("ArmoryPanel/Buttons/Buy")) account["gold"] -= SumOn(&control);
    else if (place == "StylesPurchasePopup" && control.name == "Buy")
        Book(account, NeededOn(*dialog->Find("Panel/Content/Price")), -1);
    else if (is("Roll/Button")) {
        float price = NumbersOn(*control.Parent()).back();
        if (account["GachaCoin"] >= price) account["GachaCoin"] -= price;
    }

    if (!Wanderer()) return;
    if (auto* decision = control.GetInParents<MapEventButton>()) mayCost = NumbersOn(decision->GetObject());
    if (place == "EndlessRunPopup" && control.name == "Yes") OfHero()["gold"] = 0;
    for (auto& deal : deals)
        if (place == deal.dialog && control.name == deal.button)
            OfHero()["gold"] += deal.sign * SumOn(Finger::Find(deal.amount, dialog));
}

void LifeAccounts::PassOn(const Amounts& gift, const std::string& heroId) {
    // The gift dialog books all it shows to the account. Of 1007 gold with 7 for the hero, this
    // takes 7 from the account and gives 7 to him.
    Book(account, gift, -1);
    Book(heroes[heroId], gift);
}

// ---- What the game says

void LifeAccounts::Watch() {
    WatchLesson();
    // Has to come before WatchBattle and Read: it sets the wanderer, and their gold would
    // otherwise go to the hero seen before.
    WatchTile();
    WatchBattle();
    WatchLeague();
    if (!Finger::Dialog()) return;
    for (auto* open : PopupManager::Instance()->AllActivePopups()) {
        auto& dialog = open->GetObject();
        // Only what gets past these three checks is noted in read, so a dialog that is hidden or
        // still counting is tried again on the next frame, and one already read isn't booked
        // twice.
        if (!dialog.IsActiveInTree()) continue; // results of an event are shown one after the other
        if (std::ranges::count(read, &dialog, &Ref<Object>::Get)) continue;
        if (dialog.name == "TallyScreenPopup" && Finger::Controls(&dialog).empty()) continue; // it is still counting
        std::erase_if(read, [](auto& each) { return !each; });
        read.push_back(&dialog);
        Read(dialog);
    }
}

void LifeAccounts::Read(const Object& dialog) {
    if (dialog.name == "RewardPopup" && Wanderer()) Book(OfHero(), AmountsOn(&dialog));
    if (dialog.name == "TallyScreenPopup") ReadTally(dialog);
    if (dialog.name == "DailyChallengeTallyPopup") Book(account, AmountsOn(&dialog));
    if (dialog.name == "ArenaEndPopup") account["gold"] += SumOn(dialog.Find("Panel/Share/Value"));
}

// All that the hero has goes home, and a quarter on top. A climb is also paid for its curses.
void LifeAccounts::ReadTally(const Object& tally) {
    if (!Finger::Find("Panel/Rewards", &tally)) { // the first lesson, learned again
        heroes.erase(wanderer);
        return;
    }
    auto shown = AmountsOn(tally.Find("Panel/Rewards"));
    // Taking the sums out empties them, so what the hero had isn't paid home a second time.
    for (auto& [money, exact] : std::exchange(heroes[wanderer], {})) {
        float amount = std::nearbyint(exact); // the greedy find half coins
        // Of 10 gold, 10 + ceil(2.5) = 13 are due.
        float due = amount + std::ceil(amount / 4);
        // Money missing from the list is booked without the quarter. On a climb the curses can
        // raise the sum, so only less than the hero had is wrong; elsewhere it has to be exactly
        // what is due.
        if (!shown.contains(money)) shown[money] = amount; // what comes from the mill isn't listed
        else if (isClimbing ? shown[money] < amount : shown[money] != due)
            wrongTallies.push_back("the tally makes " + NumberText(shown[money]) + " of " + NumberText(amount) + " " +
                                   money);
    }
    Book(account, shown);
    if (Finger::Find("Won", &tally)) Book(account, AmountsOn(tally.Find("Panel/Daily")));
}

// The end of a league's week pays for the run that it ends: the player reads of it later.
void LifeAccounts::WatchLeague() {
    if (!Game().CurrentGameState()) return;
    bool wasCutShort =
        shareOfRanked > 0 && !ArenaManager::HasStateData() && Account().currentLeaderboardVersion.empty();
    // Pays the share kept from the frame before, so the share must be renewed only after this; by
    // now the arena's state is gone.
    if (wasCutShort) account["gold"] += shareOfRanked;
    shareOfRanked = ArenaManager::HasStateData() && ArenaManager::ArenaState().isRanked ? ArenaManager::Share() : 0;
}

// The first purchases never fail for want of gold.
void LifeAccounts::WatchLesson() {
    auto* lesson = Finger::Lesson();
    if (!lesson) return;
    // Raised but not lowered: 20 gold at a price of 50 becomes 50, and 80 stays 80.
    float& gold = account["gold"];
    if (lesson->Tutorial() == TutorialType::City_BuildArmory_Step_1)
        gold =
            std::max(gold, Definitions::Find<TownHallUpgradeScriptable>("TownHallUpgrades/CutleryDrawer")->Cost().gold);
    if (lesson->Tutorial() == TutorialType::City_ArmoryUpgrade)
        gold = std::max(gold, SumOn(Finger::Find("ArmoryPanel/Buttons/Buy")));
}

void LifeAccounts::WatchTile() {
    if (auto* hero = Wanderer()) {
        wanderer = hero->id;
        isClimbing = hero->Kind() == RunKind::Tower;
    }
    // A tile that stops being a resource has been gathered. Its yield was copied while it still
    // lay there, and has to be booked before gathering and liesThere are set anew.
    if (gathering && gathering->type != MapTileType::RESOURCE) Book(OfHero(), liesThere);
    auto* tile = Map::Instance() ? Map::Instance()->currentPlayerTile.Get() : nullptr;
    gathering = tile && tile->type == MapTileType::RESOURCE ? tile : nullptr;
    if (gathering) liesThere = {{tile->resourceData->resourceType, tile->resourceData->amount}};
}

// The gold is the hero's before the dialog of the victory shows it, which a kill may forestall.
void LifeAccounts::WatchBattle() {
    auto* battle = BattleManager::Instance();
    if (!battle || paidBattle == battle || battle->GetOutcome() != BattleManager::Outcome::Won) return;
    if (!Wanderer() || !Finger::Dialog()) return;
    // Set only once the gold can be booked, so a won battle without a dialog is looked at again on
    // the next frame, and later frames don't pay it twice.
    paidBattle = battle;
    OfHero()["gold"] += battle->rewards.earnedGold + battle->rewards.extraEarnedGold;
}

// ---- The comparison

bool LifeAccounts::IsBeingPaid() {
    return Finger::Dialog() && std::ranges::any_of(PopupManager::Instance()->AllActivePopups(), [](auto* dialog) {
               auto& name = dialog->GetObject().name;
               if (!dialog->GetObject().IsActiveInTree()) return true;
               if (name == "TallyScreenPopup") return Finger::Controls(&dialog->GetObject()).empty();
               return name == "GiftPopup" || name == "ArenaEndPopup";
           });
}

std::vector<std::string> LifeAccounts::Differences() {
    // Wrong tallies are told even while a payment is under way; the comparison waits, as the game
    // may already hold what the books don't.
    auto differences = std::exchange(wrongTallies, {});
    if (IsBeingPaid()) return differences;
    auto compare = [&](const std::string& who, Amounts& sums, const Amounts& has) {
        // The exchange puts the game's amount into the books as it compares: with 40 here and 50
        // in the game it tells once, and goes on from 50.
        for (auto& [money, amount] : has)
            if (float sum = std::exchange(sums[money], amount); sum != amount)
                differences.push_back(who + " has " + NumberText(amount) + " " + money + ", not " + NumberText(sum));
    };
    compare("the account", account, AmountsOf(Account().Gold, Account().resources));
    for (auto* underWay : Account().HeroesUnderWay()) {
        auto& hero = **underWay;
        if (!hero.Rules().hasMap) continue;
        float& gold = heroes[hero.id]["gold"];
        // Books at 80 and a game at 65 part by 15; if 15 stands on the decision it was the price,
        // and the books follow. A gain makes the difference negative and so matches none. The
        // numbers are used up by the first try either way.
        if (hero.id == wanderer && std::ranges::count(std::exchange(mayCost, {}), gold - hero.Gold)) gold = hero.Gold;
        compare("the " + hero.Class + " in " + hero.zoneLevel, heroes[hero.id], AmountsOf(hero.Gold, hero.resources));
    }
    return differences;
}
