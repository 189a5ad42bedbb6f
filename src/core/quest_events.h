// QuestEvents: the events by which gameplay informs quests, the bestiary and a few panels. The QuestManager creates it;
// Instance() is the one created last.
#pragma once

#include "engine/date.h"
#include "engine/event.h"

class CharacterStats;
class QuestDefinition;
class ResourceDefinition;
class StatusEffect;
class ZoneDefinition;

class QuestEvents : public Referable {
public:
    QuestEvents();
    ~QuestEvents();
    static QuestEvents* Instance(); // never none

    Event<const QuestDefinition&> OnQuestActivated, OnQuestClaimed, OnQuestProgress;
    Event<const QuestDefinition&> OnQuestCompleted; // nobody listens yet

    // Shown to the player: id and time.
    Event<const std::string&, Date> OnMonsterAcknowledged;
    Event<int, Date> OnPerkAcknowledged, OnItemAcknowledged;
    // Owner, quest and time.
    Event<const std::string&, const std::string&, Date> OnEnemyLoreQuestClaimed, OnClassLoreQuestClaimed;

    Event<int> OnMonsterKilledInBossZoneByTurnsTaken;
    Event<int> OnReachedLevel;
    Event<const std::string&> OnMosterKilled;
    Event<> OnDeadlyDamageDodged;
    Event<> OnThiefDefeated, OnNecromancerDefeated, OnAlchemistDefeated, OnBardHelped, OnPaladinFightWon;
    Event<const ZoneDefinition&, const std::string&> OnZoneCompleted; // with the name of the hero's class
    Event<> OnItemUpgraded;
    Event<> OnNextTowerLevelReached;
    Event<> OnCurseObtained;
    Event<> OnAllItemsFromShopPurchased, OnItemPickPocketedFromShop;
    Event<> OnRankedColosseumMatchEnded;
    Event<float> OnTotalShield, OnDamageTarget, OnBurnDamage, OnHealed;
    Event<int> OnPoisonStackNullified;
    Event<const StatusEffect&, const CharacterStats&> OnApplyStatusEffect; // to an enemy
    Event<const ResourceDefinition&, float> OnResourcesAdded;
    Event<> OnDailyChallengeWon;
    Event<> OnBattlePreRewardsWon, OnBattleWon; // before and after the rewards
    Event<> OnReachedCity;

private:
    static inline Ref<QuestEvents> instance;
};
