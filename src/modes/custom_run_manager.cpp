/*
 * Turns a seed text into a hero ready to set out, and answers what the account knows of runs with
 * that seed. The hero carries the seed and the kind of run, and the lookups go by these: the kind
 * picks the daily or the custom records, the seed picks the entry. CreateDeravData restarts chance
 * and builds the hero; StartRun is what sends him off.
 */
#include "modes/custom_run_manager.h"

#include "app/popup_manager.h"
#include "city/shrine.h"
#include "classes/class_scriptable.h"
#include "core/account.h"
#include "core/game_events.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "modes/custom_run_popup.h"
#include "perks/powerups/perk.h"
#include "run/run.h"
#include "services/crash_report_context.h"
#include "zones/zone_manager.h"

namespace {

// Kinds other than Daily fall to the custom records, here and in BestRuns.
RunsBySeed& StartedRuns(const PlayerStateData& hero) {
    return hero.Kind() == RunKind::Daily ? Account().DailyRunState.LatestDailyRunStatesBySeed
                                         : Account().CustomRunStates.CustomRunsStatesBySeed;
}

RunsBySeed& BestRuns(const PlayerStateData& hero) {
    return hero.Kind() == RunKind::Daily ? Account().DailyRunState.BestTimeWonDailyRunStatesBySeed
                                         : Account().CustomRunStates.CompletedRunsStatesBySeed;
}

} // namespace

void CustomRunManager::OpenCustomRunPopup(const std::string& seed) {
    PopupManager::Instance()->OpenPopup<CustomRunPopup>("CustomRunPopup")->Setup(CreateDeravData(seed, false));
}

HeroRecord CustomRunManager::CreateDeravData(const std::string& seed, bool isDailyRun) {
    auto& seeds = *SeedManager::Instance();
    auto run = seeds.GenerateCustomRunData(seed);
    seeds.StartNewRun(seed);
    // The energy deck is drawn first and the perk second from this one stream; swapping the draws
    // or adding one before them would give a known seed another hero.
    auto& chance = *seeds.MetaGameRandom;

    // A copy, because the deck and the inventory are overwritten below and the shared class must
    // stay as defined.
    auto playerClass = Copy(*Game().GetDeravClass(run.ClassName));
    playerClass->baseStats.EnergyDeckStored = GetRandom(chance, playerClass->allPosibleStartingDecks).startingEnergies;
    playerClass->startingInventory = Game().GetInventories(run.ClassName + "_1").at(size_t(run.InitialInventoryIndex));
    auto hero = SaveManager::CreateStateData(*playerClass);
    Shrine::FullArmoryUpgradedPlayer(*hero, *playerClass);

    auto& perk = GetRandom(chance, playerClass->allPosibleStartingPerks);
    // Added before the health is filled, so that a perk that raises the maximum counts.
    hero->currentStats.AddPerk(perk);
    hero->currentStats.CurrentHP = hero->currentStats.MaxHP(); // nobody sets out wounded
    hero->CurrentPerks.push_back(perk->ID);
    CrashReportContext::TrackActionPerkAdded(perk.get(),
                                             isDailyRun ? "Daily Run Starting Perk" : "Custom Run Starting Perk");

    if (auto* look = Account().CosmeticsState.ShrineCosmeticsByClassTypeMap.Find(run.ClassName))
        hero->playerDeravSkinSelection = *look;
    hero->GameSeed = seed;
    hero->zoneLevel = run.ZoneName;
    hero->SetKind(isDailyRun ? RunKind::Daily : RunKind::Custom);
    return hero;
}

HeroRecord CustomRunManager::RunInProgress(const PlayerStateData& hero) {
    auto* started = StartedRuns(hero).Find(hero.GameSeed);
    // None when the seed has no entry; an entry without RunData gives none too.
    return started ? started->RunData : nullptr;
}

std::optional<TimeSpan> CustomRunManager::BestTime(const PlayerStateData& hero) {
    auto* best = BestRuns(hero).Find(hero.GameSeed);
    if (!best || !best->RunData) return {};
    // Older versions kept lost runs of the player's own seeds as well.
    if (hero.Kind() == RunKind::Custom && !best->RunData->DefeatedReason.empty()) return {};
    return ParseTimeSpan(best->RunData->TotalRunTime);
}

bool CustomRunManager::PaysOnlyWins(const PlayerStateData& hero) {
    return std::ranges::count(Account().CustomRunStates.PlayedCustomRunStatesBySeed, hero.GameSeed) > 0;
}

void CustomRunManager::StartRun(const HeroRecord& newHero) {
    auto& bus = Game().persistentEventSystem;
    if (newHero->Kind() == RunKind::Daily) {
        // Noted as played before the event goes out, so listeners find the seed in the list
        // already.
        Account().DailyRunState.PlayedDailyRunStatesBySeed.push_back(newHero->GameSeed);
        bus.Dispatch(OnDailyRunStartedEvent{{}, newHero->GameSeed});
    } else bus.Dispatch(OnCustomRunStartedEvent{{}, newHero->GameSeed});
    Run::Start(newHero, ZoneManager::Instance()->GetZoneByName(newHero->zoneLevel));
}
