// The way of a player through the whole game: run after run with a favourite hero, and everything that the city sells
// as soon as it can be paid, the cheapest first. Tells after how many runs and hours each zone opens: docs/balance.md.
// CLASS=BARD chooses the hero, SEED=5 other runs, RUNS=100 their number.
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <iomanip>
#include <iostream>

#include "benchmark.h"
#include "bestiary/bestiary_manager.h"
#include "city/armory_item_scriptable.h"
#include "city/resource_trades.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "map/zone_manager.h"
#include "played_runs.h"
#include "quests/quest_manager.h"
#include "run/automatic_run.h"

namespace {

class Career {
public:
    explicit Career(PlayerClass hero, int seed) : hero(hero), seed(seed), chance(seed) {
        constexpr float broughtFromTheFirstLesson = 110;
        Account().Gold = broughtFromTheFirstLesson;
    }

    void Play(int runs) {
        for (int i = 1; i <= runs; i++) {
            auto zone = NextZone();
            float before = Account().Gold;
            auto run = AutomaticRun::Play(zone, hero, std::to_string(seed * 1000 + i), AutomaticRun::Player::Careful);
            minutes += MinutesOf(run.battles, run.turns);
            float brought = Account().Gold - before;
            ClaimStories();
            float claimed = Account().Gold - before - brought;
            std::cout << std::setw(4) << i << std::setw(6) << std::fixed << std::setprecision(1) << minutes / 60
                      << " h  " << std::left << std::setw(18) << zone << std::right << (run.won ? "won " : "lost")
                      << std::setw(5) << int(brought) << std::setw(6) << int(claimed) << " gold ";
            Shop();
            std::cout << std::endl;
        }
    }

private:
    // The first that is open and not won yet; every third time one where it is known how to win.
    std::string NextZone() {
        std::vector<std::string> won, ahead;
        for (size_t difficulty = 0; difficulty < 3; difficulty++)
            for (auto& group : ZoneManager::Instance()->allZones) {
                auto& zone = *group->zones[difficulty];
                if (zone.unlockUpgrade && !zone.unlockUpgrade->IsUnlocked()) continue;
                (ZoneManager::IsZoneCompleted(zone) ? won : ahead).push_back(zone.name);
            }
        bool rests = ahead.empty() || chance.Next(3) == 0;
        return rests && !won.empty() ? won[size_t(chance.Next(int(won.size())))] : ahead[0];
    }

    static void ClaimStories() {
        auto& book = *BestiaryManager::Instance();
        auto claim = [](auto& stories) {
            for (auto& story : stories)
                if (story->IsCompleted() && !story->WasClaimed()) story->Claim();
        };
        for (auto& enemy : book.AllEnemiesInBestiaryData()) claim(book.StoriesOf(*enemy));
        for (auto& heroClass : book.AllClassesInBestiaryData()) claim(book.StoriesOf(*heroClass));
        if (Account().TownHallUpgrades.isTavernUnlocked())
            for (auto& quest : std::vector(QuestManager::Instance()->activeQuests))
                QuestManager::Instance()->ClaimQuest(*quest);
    }

    // Planks and bricks are made of what was found.
    static Price Raw(Price price) {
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

    void Shop() const {
        while (true) {
            Price cheapest{1e9f, {}};
            std::string name;
            std::function<void()> buy;
            auto consider = [&](const Definition& offer, const Price& price, std::function<void()> take) {
                if (price.gold >= cheapest.gold || !Purse::OfAccount().CanPay({0, price.resources})) return;
                cheapest = price, name = offer.name, buy = std::move(take);
            };
            auto& townHall = Account().TownHallUpgrades;
            for (auto& upgrade : Definitions::Folder<TownHallUpgradeScriptable>("TownHallUpgrades"))
                if (!upgrade->IsUnlocked() && upgrade->CanBeShown())
                    consider(*upgrade, Raw(upgrade->Cost()),
                             [&townHall, id = upgrade->upgradeID] { townHall.PurchasedUpgrades.push_back(id); });
            for (auto& upgrade : Definitions::Folder<ArmoryItemScriptable>("ArmoryUpgrades"))
                if (townHall.isArmoryUnlocked() && upgrade->Class() == hero && !upgrade->IsBought() &&
                    upgrade->IsRequirementDone())
                    consider(*upgrade, {float(upgrade->Cost), {}},
                             [upgrade] { upgrade->ApplyUpgrade(Account().ArmoryUpgrades); });
            if (!buy || !Purse::OfAccount().Pay(cheapest)) return;
            buy();
            std::cout << "  " << name;
        }
    }

    PlayerClass hero;
    int seed;
    SeededRandom chance;
    float minutes = 0;
};

const Benchmark career{
    "runs in a second, in a career", "", AtLeast(5), [] {
        RunningGame game;
        game.RunFrames(60);
        ClearTheTitleAway();
        auto* name = std::getenv("CLASS");
        int runs = FromEnvironment("RUNS", 60);
        double began = Now();
        Career(FromName<PlayerClass>(name ? name : "WARRIOR").value(), FromEnvironment("SEED", 1)).Play(runs);
        return 1000 * runs / (Now() - began);
    }};

} // namespace
