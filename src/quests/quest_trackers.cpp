// The moments of play that quests count. Data files name them.
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/game_events.h"
#include "core/game_manager.h"
#include "core/live_scene.h"
#include "core/player_state.h"
#include "core/resource_definition.h"
#include "items/item_data.h"
#include "perks/modifiers/modifier.h"
#include "perks/statuses/status_effect.h"
#include "quests/quest_tracker.h"
#include "zones/zone_manager.h"

namespace {

// Either of these two can be null, so a tracker that uses one tests it before reading from it.
PlayerState* RunOfMap() { return Game().playerState.get(); }
PlayerState* LiveRun() { return Game().RealCurrentPlayerState(); }

// One more whenever it happens.
template <auto Moment> class OncePer : public QuestTracker {
protected:
    // Moment is a pointer to a member of QuestEvents, fixed at compile time, so a tracker of this
    // kind needs no code of its own beyond naming its event.
    void Listen(QuestEvents& moments) override {
        (moments.*Moment).Add(Ears(), std::function<void()>([this] { AddProgress(1); }));
    }
};

#define COUNTS(Tracker, Moment)              \
    class Tracker : public OncePer<Moment> { \
        REFLECT_TYPE(Tracker, QuestTracker)  \
    };

COUNTS(QuestThiefDefeatedTracker, &QuestEvents::OnThiefDefeated)
COUNTS(QuestNecromancerDefeatedTracker, &QuestEvents::OnNecromancerDefeated)
COUNTS(QuestAlchemistTracker, &QuestEvents::OnAlchemistDefeated)
COUNTS(QuestBardTracker, &QuestEvents::OnBardHelped)
COUNTS(QuestPaladinTracker, &QuestEvents::OnPaladinFightWon)
COUNTS(QuestTowerCursesTracker, &QuestEvents::OnCurseObtained)
COUNTS(QuestClimbTowerFloorsTracker, &QuestEvents::OnNextTowerLevelReached)
COUNTS(QuestUpgradeXItemsTracker, &QuestEvents::OnItemUpgraded)
COUNTS(QuestPurchaseEveryItemInStoreTracker, &QuestEvents::OnAllItemsFromShopPurchased)
COUNTS(QuestStealItemsFromShopTracker, &QuestEvents::OnItemPickPocketedFromShop)
COUNTS(QuestDodgeDeadlyDamageTracker, &QuestEvents::OnDeadlyDamageDodged)

// An amount that adds up, or of which the best counts.
template <auto Moment, auto Count> class AmountOf : public QuestTracker {
protected:
    // Count decides what the same number means. Amounts of 5 and then 7 reach the quest as two
    // additions through AddProgress, but as two values to be compared through OverrideProgress.
    void Listen(QuestEvents& moments) override {
        (moments.*Moment).Add(Ears(), [this](float amount) { (this->*Count)(amount); });
    }
};

#define SUMS(Tracker, Moment, Count)                 \
    class Tracker : public AmountOf<Moment, Count> { \
        REFLECT_TYPE(Tracker, QuestTracker)          \
    };

SUMS(QuestHealHPTracker, &QuestEvents::OnHealed, &QuestTracker::AddProgress)
SUMS(QuestBurnDamageTracker, &QuestEvents::OnBurnDamage, &QuestTracker::AddProgress)
SUMS(QuestMaxDamageTracker, &QuestEvents::OnDamageTarget, &QuestTracker::OverrideProgress)
SUMS(QuestMaxShieldTracker, &QuestEvents::OnTotalShield, &QuestTracker::OverrideProgress)

class QuestMaxPoisonDamageTracker : public QuestTracker {
    REFLECT_TYPE(QuestMaxPoisonDamageTracker, QuestTracker)

protected:
    void Listen(QuestEvents& moments) override {
        // The effect that was applied is ignored; what counts is the poison that its bearer has
        // now. If that stands at 8, 8 is reported, even when the new effect was of another kind.
        // As this is a standing total and not an increase, it goes to OverrideProgress. The search
        // ends at the first poison found.
        moments.OnApplyStatusEffect.Add(Ears(), [this](const StatusEffect&, const CharacterStats& stats) {
            for (auto& status : stats.statusEffects)
                if (status->StatusType() == ::StatusType::Poison) return OverrideProgress(float(status->Duration));
        });
    }
};

class QuestKillBossesTracker : public QuestTracker {
    REFLECT_TYPE(QuestKillBossesTracker, QuestTracker)

protected:
    void Listen(QuestEvents& moments) override {
        moments.OnMosterKilled.Add(Ears(), [this](const std::string& enemyId) {
            auto enemy = AssetDataManager::Instance()->GetEnemy(enemyId);
            // An id for which no enemy is found counts for nothing.
            if (enemy && enemy->enemyType == EnemyType::Boss) AddProgress(1);
        });
    }
};

class QuestKillBossInOneTurnTracker : public QuestTracker {
    REFLECT_TYPE(QuestKillBossInOneTurnTracker, QuestTracker)

protected:
    void Listen(QuestEvents& moments) override {
        moments.OnMonsterKilledInBossZoneByTurnsTaken.Add(Ears(), [this](int turnsTaken) {
            // Counts for 0 or 1 turns taken, no longer for 2.
            if (turnsTaken < 2) AddProgress(1);
        });
    }
};

class FindResourceTracker : public QuestTracker {
    REFLECT_TYPE(FindResourceTracker, QuestTracker, resourceDefinition)

    Shared<ResourceDefinition> resourceDefinition;

protected:
    void Listen(QuestEvents& moments) override {
        moments.OnResourcesAdded.Add(Ears(), [this](const ResourceDefinition& resource, float amount) {
            // Definitions are compared by address, so the event must hand over the same object
            // that the data refers to; an equal copy would not count. With no resource set nothing
            // matches. The amount is rounded in Tell, each addition by itself.
            if (&resource == resourceDefinition.get()) AddProgress(amount);
        });
    }
};

// ---- At the end of a run that was won

class ZoneTracker : public QuestTracker {
protected:
    // The one question left to the kinds below. Listen is shared by them and adds 1 for each
    // completed zone that Counts accepts. It is asked while the event is being raised, so what it
    // reads of the run must still be there at that time.
    virtual bool Counts(const ZoneDefinition& zone) const = 0;
    void Listen(QuestEvents& moments) override {
        moments.OnZoneCompleted.Add(Ears(), [this](const ZoneDefinition& zone, const std::string&) {
            if (Counts(zone)) AddProgress(1);
        });
    }
};

class QuestClearZoneTracker : public ZoneTracker {
    REFLECT_TYPE(QuestClearZoneTracker, QuestTracker, zoneToComplete)

    Shared<ZoneDefinition> zoneToComplete;
    // The same object is meant, not an equal one; without a zone in the data nothing counts.
    bool Counts(const ZoneDefinition& zone) const override { return &zone == zoneToComplete.get(); }
};

class QuestTowerZoneCompletedTracker : public ZoneTracker {
    REFLECT_TYPE(QuestTowerZoneCompletedTracker, QuestTracker, towerZoneDefinition)

    Shared<TowerZoneDefinition> towerZoneDefinition;
    bool Counts(const ZoneDefinition& zone) const override { return &zone == towerZoneDefinition.get(); }
};

class QuestClearAnyZoneWithoutUsingCampfiresTracker : public ZoneTracker {
    REFLECT_TYPE(QuestClearAnyZoneWithoutUsingCampfiresTracker, QuestTracker, difficultyToTrackIndex)

    int difficultyToTrackIndex = 0;
    bool Counts(const ZoneDefinition& zone) const override {
        // Tested first: without a run, or after a single campfire, the place of the zone no longer
        // matters.
        if (!LiveRun() || LiveRun()->HasTakenAnyCampfire) return false;
        for (auto& group : ZoneManager::Instance()->allZones) {
            // The difficulty of a zone is its position within its group, counted from 0: the third
            // zone of a group counts when difficultyToTrackIndex is 2. The order of the zones in a
            // group therefore carries meaning. The first group that has the zone decides, and no
            // other is searched.
            auto found = std::ranges::find(group->zones, &zone, [](auto& member) { return member.get(); });
            if (found != group->zones.end()) return found - group->zones.begin() == difficultyToTrackIndex;
        }
        return false; // one of the tower's
    }
};

class QuestDontTakeDamageTracker : public ZoneTracker {
    REFLECT_TYPE(QuestDontTakeDamageTracker, QuestTracker)

    bool Counts(const ZoneDefinition&) const override { return RunOfMap() && !RunOfMap()->HasTakenDamage; }
};

class QuestEncounterEveryEventInARunTracker : public ZoneTracker {
    REFLECT_TYPE(QuestEncounterEveryEventInARunTracker, QuestTracker)

    bool Counts(const ZoneDefinition& zone) const override {
        // The events of all maps of the zone are added up: maps with 2 and 3 ask for 5 encountered
        // tiles in the run. More than that counts, too.
        int events = 0;
        for (auto& map : zone.mapDefinitions) events += map->eventCount;
        return events > 0 && RunOfMap() && RunOfMap()->EventTilesEncountered >= events; // the first lesson has none
    }
};

class QuestEndTowerCursesTracker : public ZoneTracker {
    REFLECT_TYPE(QuestEndTowerCursesTracker, QuestTracker, cursesCountToTrack)

    int cursesCountToTrack = 0;
    bool Counts(const ZoneDefinition&) const override {
        // Every entry of AllModifiers counts, whatever it is. With 3 to track, 3 or 4 entries are
        // enough and 2 are not; with 0, any completed zone of a live run will do. The cast keeps
        // the comparison between signed numbers.
        return LiveRun() && int(LiveRun()->AllModifiers.size()) >= cursesCountToTrack;
    }
};

// ---- At the end of a battle that was won

class QuestWinBattleWithOneHPLeftTracker : public QuestTracker {
    REFLECT_TYPE(QuestWinBattleWithOneHPLeftTracker, QuestTracker)

protected:
    void Listen(QuestEvents& moments) override {
        moments.OnBattleWon.Add(Ears(), [this] {
            auto* battle = BattleManager::Instance();
            // Exactly 1 is asked for, so a hero with 2 left adds nothing. The battle and its
            // player are tested first because either may be missing.
            if (battle && battle->Player && battle->Player->currentStats->CurrentHP == 1) AddProgress(1);
        });
    }
};

class QuestWinBattleWithouthItemsTracker : public QuestTracker {
    REFLECT_TYPE(QuestWinBattleWithouthItemsTracker, QuestTracker)

protected:
    void Listen(QuestEvents& moments) override {
        moments.OnBattlePreRewardsWon.Add(Ears(), [this] {
            // The inventory is read while the event is raised, so an item that is added afterwards
            // does not spoil the win. Without a battle manager or a live run nothing counts.
            if (BattleManager::Instance() && LiveRun() && LiveRun()->currentInventory->itemData.empty()) AddProgress(1);
        });
    }
};

// ---- Beside the runs

class QuestDailyChallengeTracker : public QuestTracker {
    // Counts in two ways. A win raises the event directly and so passes by Tell, with its test of
    // the run and its waiting for the end of a battle. In the city the whole number of completed
    // challenges is reported as an override, which goes through Tell like any other.
    REFLECT_TYPE(QuestDailyChallengeTracker, QuestTracker)

protected:
    void Listen(QuestEvents& moments) override {
        // A riddle counts, though nothing that is done in it does.
        moments.OnDailyChallengeWon.Add(Ears(), [this] { OnProgressTracked.Raise(1); });
        ListenInCity(); // each arrival there calls Listen anew
    }

private:
    // Reports the total, not what is new: with 7 completed challenges it says 7 each time, so
    // calling it again adds nothing twice.
    void CountAll() { OverrideProgress(float(Account().ChallengesCompleted.size())); }
    // The tavern may have been built only now.
    void ListenInCity() {
        auto* city = LiveScene::Find(LiveScene::Kind::City);
        // Outside the city only the wins themselves are heard.
        if (!city) return;
        CountAll();
        // This listener belongs to the tracker and not to Ears(), so UnBind does not end it.
        // Removing it first keeps one listener however often Listen is called. If it is called
        // while unbound, CountAll finds no handlers and changes nothing.
        city->GameEventSystem.RemoveEvent<OnTownHallUpgradedFeature>(this, &QuestDailyChallengeTracker::CountAll);
        city->GameEventSystem.AddEventListener<OnTownHallUpgradedFeature>(this, &QuestDailyChallengeTracker::CountAll);
    }
};

class QuestRankedColosseumMatchFinishWithCoinsTracker : public QuestTracker {
    REFLECT_TYPE(QuestRankedColosseumMatchFinishWithCoinsTracker, QuestTracker, targetCoins)

    float targetCoins = 0;

protected:
    void Listen(QuestEvents& moments) override {
        moments.OnRankedColosseumMatchEnded.Add(Ears(), [this] {
            auto& arena = Account().arenaState;
            // Only the gold at the end of the match is asked for, not who won. Reaching the target
            // exactly is enough: with 10 as the target, 10 counts and 9.5 does not.
            if (arena.playerStateData && arena.playerStateData->Gold >= targetCoins) AddProgress(1);
        });
    }
};

} // namespace
