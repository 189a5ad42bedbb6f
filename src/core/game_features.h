// Events by which the GameManager calls the managers of the rooms above it without including them. Each manager
// subscribes in its Awake; an event without a listener does nothing:
//
//     Game().features.setUpQuests.Add(this, &QuestManager::Setup);
#pragma once

#include "engine/event.h"

enum class TutorialType : int;
struct GiftMessage;

struct GameFeatures {
    // When the game starts, in this order.
    Event<> checkGiftMessages;  // GiftsMessagesManager::CheckForMessageGiftIfNecessary
    Event<> initializeDailyRun; // DailyRunManager::InitializeDailyRun

    // With every account that becomes the current one, in this order.
    Event<> initSkinsState;                   // PlayerSkinItemManager
    Event<> sanitizeBestiary;                 // BestiaryManager::SanitizeBestiaryState
    Event<> chooseDailyRewards;               // DailyRewardManager: another table once the sorcerer is unlocked
    Event<> setUpQuests;                      // QuestManager::Setup, which first hands its names to MigrateQuests
    Event<> setUpArenaLeague;                 // ArenaLeaderboardManager::Setup
    Event<> setUpDailyChallenge;              // DailyChallengeManager::Setup
    Event<const GiftMessage&> addMessageGift; // GiftsMessagesManager::TryAddMessageGift, which knows the claimed ones

    Event<> arenaBuilt; // ArenaLeaderboardManager::RegisterToLeaderboard
    // When somebody who has come further leaves the first adventure.
    Event<> completeFirstTutorials; // TutorialManager::CompleteFirstTutorials

    Event<> resetFirstTutorials;            // TutorialManager, when somebody plays the first adventure again
    Event<TutorialType> tutorialIsPossible; // TutorialManager: shows it when its time has come

    // During a run.
    std::string dailySeed;                               // of today's run: DailyRunManager::CurrentDailyRunData
    Event<const std::vector<std::string>&> petsUnlocked; // ids of those that the run has freed: GiftPopup
};
