// The way of a player through the whole game: run after run with a favourite hero, and everything that the city sells
// as soon as it can be paid, the cheapest first. Tells when each zone opens, and what each run brought that is new:
// docs/balance.md. CLASS=BARD chooses the hero, SEED=5 other runs, RUNS=100 their number; CAREERS=8 plays as many, each
// with another hero.
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <iomanip>
#include <iostream>
#include <set>

#include "arena/arena_manager.h"
#include "benchmark.h"
#include "bestiary/bestiary_manager.h"
#include "city/armory_item_scriptable.h"
#include "city/resource_trades.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/class_unlocks.h"
#include "core/resources_manager.h"
#include "cosmetics/player_skin_item_manager.h"
#include "engine/text/letter_case.h"
#include "gifts/daily_reward_manager.h"
#include "gifts/gift_manager.h"
#include "modes/daily_challenge_data.h"
#include "modes/daily_challenge_manager.h"
#include "played_runs.h"
#include "quests/quest_manager.h"
#include "store/store_manager.h"
#include "support/automatic_run.h"
#include "zones/tower_manager.h"
#include "zones/zone_manager.h"

namespace {

constexpr int runsInADay = 3;

using Things = std::set<std::string>;

class Career {
public:
    // Who isn't careful thinks in every second run only.
    Career(PlayerClass favourite, int seed, bool careful)
        : favourite(favourite), seed(seed), careful(careful), chance(seed) {
        constexpr float broughtFromTheFirstLesson = 110;
        Account().Gold = broughtFromTheFirstLesson;
        Shop(); // as the lessons of the city want it
    }

    // Each run goes the same way: choose hero and zone, play, claim, spend, and compare what is
    // known with what was known before. The progress itself lives in the global account, so a game
    // with a loaded account must be running.
    void Play(int runs) {
        for (int i = 1; i <= runs; i++) {
            // Days begin with runs 1, 4, 7 and so on.
            if (i % runsInADay == 1) BeginDay();
            auto known = Known();
            // Runs 6, 12, 18 and so on climb a tower, provided that there is a tower state. The
            // next line relies on this check, since back() needs a list that isn't empty.
            bool climbs = i % 6 == 0 && !Account().AllTowerStates.empty();
            auto hero =
                climbs ? FromName<PlayerClass>(Account().AllTowerStates.back().Champion->Class).value() : NextHero();
            auto zone = climbs ? HardestTower() : NextZone();
            // A careless career thinks in the even runs and not in the odd ones.
            auto player = careful || i % 2 == 0 ? AutomaticRun::Player::Careful : AutomaticRun::Player::Careless;
            float before = Account().Gold;
            // The seed joins career and run: seed 5 and run 12 give "5012". Careers with different
            // seeds share none as long as they have fewer than 1000 runs.
            auto run = climbs ? AutomaticRun::Climb(zone, player)
                              : AutomaticRun::Play(zone, hero, std::to_string(seed * 1000 + i), player);
            minutes += MinutesOf(run.battles, run.turns);
            float brought = Account().Gold - before;
            ClaimStories();
            // Takes the run's own share off again: from 200 gold to 260 after the run and 290
            // after the stories, 60 were brought and 30 claimed.
            float claimed = Account().Gold - before - brought;
            bool savesUp = Shop();
            RollForDresses();
            // Surplus is sold just when neither the run nor the shopping brought anything new. The
            // second visit to the shop then spends what the sale earned.
            if (Known() == known) {
                SellSurplus();
                savesUp = Shop();
            }
            // Known is asked again, because the second visit may have bought something. While
            // there is something to save up for, a colour may cost 200 gold at most; otherwise the
            // limit is out of reach.
            if (Known() == known) BuyAColour(savesUp ? 200 : 1e9f);
            auto news = Known();
            // What was known before is taken out, so that only the new things of this run are
            // left.
            for (auto& each : known) news.erase(each);
            // Runs 1 to 15 go into the first place, 16 to 30 into the second, and later ones
            // aren't counted.
            if (i <= 30) Count(news, nothingNew[size_t(i > 15)]);
            std::cout << std::setw(4) << i << std::setw(6) << std::fixed << std::setprecision(1) << minutes / 60
                      << " h  " << std::left << std::setw(12) << NameOf(hero) << std::setw(18) << zone << std::right
                      << (run.won ? "won " : "lost") << std::setw(5) << int(brought) << std::setw(6) << int(claimed)
                      << std::setw(6) << int(Account().Gold) << " left ";
            for (auto& each : news) std::cout << "  " << each;
            std::cout << std::endl;
        }
    }

    struct Missing {
        int all = 0, butStories = 0;
    };
    std::array<Missing, 2> nothingNew{}; // of the first 15 runs, of the next 15

private:
    static void Count(const Things& news, Missing& missing) {
        // No news at all counts in both numbers, since all_of is true for an empty set. A story
        // alone counts in butStories, and a story with a new pet in neither.
        missing.all += news.empty();
        missing.butStories += std::ranges::all_of(
            news, [](auto& each) { return each.starts_with("story:") || each.starts_with("Quest_"); });
    }

    // What the account owns and has done, that a player would tell a friend about.
    static Things Known() {
        // Play compares two of these sets, so something that isn't entered here can't show up as
        // news. The prefixes keep kinds apart that might share a name, and Count tells stories by
        // theirs.
        Things known;
        for (auto& upgrade : Definitions::Folder<TownHallUpgradeScriptable>("TownHallUpgrades"))
            if (upgrade->IsUnlocked()) known.insert(upgrade->name);
        for (auto& upgrade : Definitions::Folder<ArmoryItemScriptable>("ArmoryUpgrades"))
            if (upgrade->IsBought()) known.insert(upgrade->name);
        for (auto& [playerClass, definition] : Game().DeravClasses())
            if (IsHere(playerClass)) known.insert("class:" + std::string(NameOf(playerClass)));
        for (auto& pet : Account().PetsState.AllUnlockedPetsIDs) known.insert("pet:" + pet);
        for (auto& [skin, state] : Account().unlockedSkinDictonary) {
            known.insert("dress:" + skin);
            // Skin and style together make the entry, so that each further colour of the same
            // dress is new.
            for (int style : state.styleIndexUnlocks) known.insert("colour:" + skin + std::to_string(style));
        }
        for (auto& hero : Account().HallOfFameSlimes)
            known.insert("fame:" + hero.Champion->Class + std::to_string(hero.TowerDifficultyLevel));
        for (auto& quest : QuestManager::Instance()->allQuests)
            if (quest->WasClaimed()) known.insert(quest->name);
        ForEachStory([&](auto& story) {
            if (story.WasClaimed())
                known.insert("story:" + story.OwnerID + (story.questRequirements.empty() ? "" : "+"));
        });
        return known;
    }

    static bool IsHere(PlayerClass playerClass) {
        // The flag is a pointer and may be null; such a class counts as not here, except for the
        // warrior, who needs no flag.
        auto* unlocked = ClassUnlockFlag(Account(), playerClass);
        return playerClass == PlayerClass::WARRIOR || (unlocked && *unlocked);
    }

    // The favourite, once he has come; but each new one is tried out.
    PlayerClass NextHero() {
        // Choosing a hero also marks him as played, because insert answers true just the first
        // time. IsHere has to be asked first: otherwise locked classes would be marked and never
        // get their trial run once they open.
        for (auto& [playerClass, definition] : Game().DeravClasses())
            if (IsHere(playerClass) && played.insert(playerClass).second) return playerClass;
        return IsHere(favourite) ? favourite : PlayerClass::WARRIOR;
    }

    // The first that is open and not won yet; every third time one where it is known how to win.
    std::string NextZone() {
        std::vector<std::string> won, ahead;
        // Difficulty is the outer loop, so all zones of the first difficulty stand in the lists
        // before those of the second, and ahead[0] is the easiest that is left.
        for (size_t difficulty = 0; difficulty < 3; difficulty++)
            for (auto& group : ZoneManager::Instance()->allZones) {
                auto& zone = *group->zones[difficulty];
                // A zone without an upgrade to unlock it is open from the start.
                if (zone.unlockUpgrade && !zone.unlockUpgrade->IsUnlocked()) continue;
                (ZoneManager::IsZoneCompleted(zone) ? won : ahead).push_back(zone.name);
            }
        // Chance isn't asked when nothing lies ahead. With nothing won yet there is nowhere to
        // rest, and the next line still takes the first zone ahead, so at least one zone must be
        // open.
        bool rests = ahead.empty() || chance.Next(3) == 0;
        return rests && !won.empty() ? won[size_t(chance.Next(int(won.size())))] : ahead[0];
    }

    static std::string HardestTower() {
        std::string hardest;
        // The zones are in order of difficulty, so the last one that is unlocked wins.
        for (auto& zone : TowerManager::Instance()->allTowerZonesByDifficulty)
            if (zone->IsUnlocked()) hardest = zone->name;
        return hardest;
    }

    // Who looks in takes what the day brings, solves a riddle and visits the arena. Videos aren't watched.
    void BeginDay() {
        auto& days = *DailyRewardManager::Instance();
        // The index moves on together with the gift, so the next day hands out the following
        // reward.
        if (days.HasMoreRewards()) GiftManager::Gift(days.Rewards()[size_t(Account().dailyRewardIndexToClaim++)].gift);
        GiftManager::Gift(StoreManager::Instance()->FreeCoin());
        SolveARiddle();
        if (Account().TownHallUpgrades.isArenaUpgraded()) VisitTheArena();
    }

    static void SolveARiddle() {
        auto& dojo = *DailyChallengeManager::Instance();
        if (!dojo.DailyChallengeActive()) return;
        // Takes the first riddle that is open and not yet solved, then returns: one a day at most.
        // When there is none, nothing is given.
        for (auto& riddle : dojo.AllDailyChallenges()) {
            if (dojo.HasCompletedChallenge(riddle->challengeID) || !dojo.IsOpen(*riddle)) continue;
            // Entered before the event is raised, so that whoever listens already finds the riddle
            // among the completed ones.
            Account().ChallengesCompleted.push_back(riddle->challengeID);
            QuestEvents::Instance()->OnDailyChallengeWon.Raise();
            for (auto& gift : riddle->challengeRewards) GiftManager::Gift(gift);
            return;
        }
    }

    // Every second round is won there by average builds.
    void VisitTheArena() {
        ArenaManager::StartRun(*Game().ArenaDeravClasses().at(PlayerClass::WARRIOR), true);
        // No battle is fought here. Each pass notes a result by the toss of a coin and raises the
        // level, until the manager says that the run is over.
        auto& arena = ArenaManager::ArenaState();
        for (; !ArenaManager::IsOver(); arena.arenaLevel++)
            arena.enemyResults.push_back({Account().currentElo, chance.Next(2) == 0});
        ArenaManager::EndArenaRun(false);
        ArenaManager::UnlockTierSkins();
    }

    static void ForEachStory(const std::function<void(const LoreQuestDefinition&)>& visit) {
        auto& book = *BestiaryManager::Instance();
        for (auto& enemy : book.AllEnemiesInBestiaryData())
            for (auto& story : book.StoriesOf(*enemy)) visit(*story);
        for (auto& heroClass : book.AllClassesInBestiaryData())
            for (auto& story : book.StoriesOf(*heroClass)) visit(*story);
    }

    static void ClaimStories() {
        ForEachStory([](auto& story) {
            if (story.IsCompleted() && !story.WasClaimed()) story.Claim();
        });
        // Walks through a copy of the active quests, because claiming one may change the list
        // during the loop.
        if (Account().TownHallUpgrades.isTavernUnlocked())
            for (auto& quest : std::vector(QuestManager::Instance()->activeQuests))
                QuestManager::Instance()->ClaimQuest(*quest);
    }

    // One token is kept for a colour, in case a run brings nothing else.
    void RollForDresses() {
        auto& token = ResourcesManager::Instance()->gachaCoinDefinition;
        constexpr float price = 3, kept = 1; // "gachaCoinsRollCost" of the stall's panel
        // A roll needs 4 tokens though it costs 3. With 7 tokens there are two rolls, 7 to 4 and 4
        // to 1, and the last one stays.
        while (Purse::OfAccount().Amount(*token) >= price + kept) {
            auto skins = PlayerSkinItemManager::Instance()->AllSkinItems();
            // Rebuilt for each roll, since the dress just given is owned by then. Out go premium
            // skins, owned ones and those of classes that aren't here yet; a skin of class NONE
            // suits everybody.
            std::erase_if(skins, [](auto* skin) {
                return skin->premiumSkin || skin->IsOwned() ||
                       (skin->playerClass != PlayerClass::NONE && !IsHere(skin->playerClass));
            });
            // Leaves before paying, so no token is spent when there is nothing to win.
            if (skins.empty()) return;
            Purse::OfAccount().Pay({0, {{token, price}}});
            GiftManager::Gift({"stylist", skins[size_t(chance.Next(int(skins.size())))]->itemID});
        }
    }

    // What lies about in the mill, beyond the dearest thing that is built of it.
    static void SellSurplus() {
        constexpr float kept = 60;
        for (auto& [name, resource] : ResourcesManager::Instance()->ResourcesMap) {
            // With 85 in stock and a sell value of 2, 25 are paid and 50 gold earned. A stock of
            // 60 or less isn't touched, nor is a resource that sells for nothing.
            float surplus = Purse::OfAccount().Amount(*resource) - kept;
            if (surplus <= 0 || resource->sellValue <= 0) continue;
            Purse::OfAccount().Pay({0, {{resource, surplus}}});
            Purse::OfAccount().Earn({surplus * resource->sellValue});
        }
    }

    // Of something in the wardrobe: a treat for who got nothing else.
    static void BuyAColour(float most) {
        for (auto* skin : PlayerSkinItemManager::Instance()->AllSkinItems())
            for (int style = 1; style <= int(skin->styles.size()); style++) {
                auto& colour = skin->styles[size_t(style) - 1];
                Price price{float(colour.goldPrice),
                            {{ResourcesManager::Instance()->gachaCoinDefinition, float(colour.gachaPrice)}}};
                // Pay stands last on purpose: it is tried when everything else fits, and if it
                // succeeds the price is gone and the colour must be entered. If it fails the
                // search goes on, and after one colour it ends.
                if (!skin->IsOwned() || skin->IsStyleOwned(style) || price.gold > most ||
                    !Purse::OfAccount().Pay(price))
                    continue;
                Account().unlockedSkinDictonary[skin->itemID].styleIndexUnlocks.push_back(style);
                return;
            }
    }

    // Planks and bricks are made of what was found.
    static Price Raw(Price price) {
        // Turns a price in refined goods into what they are made from. If a plank takes 3 wood and
        // 2 coins, 10 planks become 30 wood and 20 more gold. A part without a trade stays as it
        // is.
        Price raw{price.gold, {}};
        for (auto& part : price.resources) {
            auto recipe = part;
            for (auto& trade : Definitions::Folder<ResourceRefinementItemDefinition>("Refinery"))
                if (trade->refinedResourceDefinition == part.resourceDefinition) {
                    recipe = {trade->requiredResourceDefinition, part.quantity * float(trade->resourceRefinementCost)};
                    raw.gold += part.quantity * float(trade->coinsRefinementCost);
                }
            raw.resources.push_back(recipe);
        }
        return raw;
    }

    // For the heroes who have been played, and the pets that live here.
    bool IsWanted(const ArmoryItemScriptable& upgrade) const {
        // Gear of a class is wanted once NextHero has sent that class out. A pet's upgrade is
        // matched by its name in small letters, so "DogSnack" fits the pet "dog"; this needs pet
        // ids in small letters.
        if (upgrade.armoryUpgradeType != ArmoryUpgradeType::PET) return played.contains(upgrade.Class());
        return std::ranges::any_of(Account().PetsState.AllUnlockedPetsIDs, [&](auto& pet) {
            return LowerCase(upgrade.name).starts_with(pet); // "DogSnack"
        });
    }

    // Answers whether there is something left to save up for.
    bool Shop() const {
        // Each pass finds the cheapest thing and buys it, until the gold doesn't reach. With 100
        // gold and things for 40, 50 and 90 it buys the first two, stops at the third with 10 left
        // and answers true.
        while (true) {
            Price cheapest{1e9f, {}};
            std::function<void()> buy;
            auto consider = [&](const Price& price, std::function<void()> take) {
                // Gold is left out of the question, so that a thing can be the cheapest though it
                // is still too dear. Things that lack resources are passed over, and of two equal
                // prices the first stays.
                if (price.gold >= cheapest.gold || !Purse::OfAccount().CanPay({0, price.resources})) return;
                cheapest = price, buy = std::move(take);
            };
            auto& townHall = Account().TownHallUpgrades;
            for (auto& upgrade : Definitions::Folder<TownHallUpgradeScriptable>("TownHallUpgrades"))
                if (!upgrade->IsUnlocked() && upgrade->CanBeShown())
                    consider(Raw(upgrade->Cost()),
                             [&townHall, id = upgrade->upgradeID] { townHall.PurchasedUpgrades.push_back(id); });
            for (auto& upgrade : Definitions::Folder<ArmoryItemScriptable>("ArmoryUpgrades"))
                if (townHall.isArmoryUnlocked() && IsWanted(*upgrade) && !upgrade->IsBought() && !upgrade->WhyLocked())
                    consider({float(upgrade->Cost), {}},
                             [upgrade] { upgrade->ApplyUpgrade(Account().ArmoryUpgrades); });
            // An empty buy means that nothing was found, and the answer is false. If Pay fails,
            // there is something that lacks gold alone, and the answer is true. Nothing is handed
            // over before it is paid.
            if (!buy || !Purse::OfAccount().Pay(cheapest)) return bool(buy);
            buy();
        }
    }

    const PlayerClass favourite;
    const int seed;
    const bool careful;
    SeededRandom chance;
    // The constructor's own visit to the shop already reads this through IsWanted. The warrior is
    // in it from the start, so his gear is wanted at once and NextHero doesn't try him out as a
    // newcomer.
    std::set<PlayerClass> played{PlayerClass::WARRIOR};
    float minutes = 0;
};

double PlayCareers(bool careful) {
    auto* name = std::getenv("CLASS");
    // A name that isn't a class makes value() throw, which ends this benchmark as missed.
    auto first = FromName<PlayerClass>(name ? name : "WARRIOR").value();
    int runs = FromEnvironment("RUNS", 60), seed = FromEnvironment("SEED", 1), careers = FromEnvironment("CAREERS", 1);
    double seconds = 0;
    std::array<Career::Missing, 2> nothingNew{};
    for (int i = 0; i < careers; i++) {
        // Each career gets a game of its own. The one before has been closed by then and its data
        // folder removed, so no account is carried over.
        RunningGame game;
        game.RunFrames(60);
        ClearTheTitleAway();
        std::vector<PlayerClass> heroes;
        for (auto& [playerClass, definition] : Game().DeravClasses())
            if (playerClass != PlayerClass::WARRIOR_TUTORIAL) heroes.push_back(playerClass);
        // The first career plays the hero of CLASS and the following ones go on from there, round
        // the end of the list: with 6 heroes and the chosen one at place 4, the places are 4, 5,
        // 0, 1.
        auto place = size_t(std::ranges::find(heroes, first) - heroes.begin()) + size_t(i);
        // Opening the game stays outside the time, while the constructor's shopping is inside.
        double began = WorkTime();
        Career career(heroes[place % heroes.size()], seed + i, careful);
        career.Play(runs);
        seconds += (WorkTime() - began) / 1000;
        for (size_t part : {0, 1}) {
            nothingNew[part].all += career.nothingNew[part].all;
            nothingNew[part].butStories += career.nothingNew[part].butStories;
        }
    }
    // The sums run over all careers, so 10 such runs in 4 careers are printed as 2.5.
    auto average = [&](int missing) { return float(missing) / float(careers); };
    std::cout << std::setprecision(3) << std::defaultfloat << average(nothingNew[0].butStories)
              << " of the first 15 runs and " << average(nothingNew[1].butStories)
              << " of the next 15 brought at most a story or a quest's gold\n"
              << average(nothingNew[0].all) << " of the first 15 runs and " << average(nothingNew[1].all)
              << " of the next 15 brought nothing new\n";
    return careers * runs / seconds;
}

const Benchmark careful{"runs in a second, in a careful career", "", AtLeast(5), [] { return PlayCareers(true); }};
const Benchmark careless{"runs in a second, in a careless career", "", AtLeast(5), [] { return PlayCareers(false); }};

} // namespace
