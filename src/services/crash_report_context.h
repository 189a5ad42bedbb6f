// What a crash report says about the moment: the state of the services, the account and the hero,
// and the player's last actions.
//
//     CrashReportContext::TrackActionPerkAdded(perk.get(), "Level Up");
//
// All of it may be called at any time: without a context, as in a test, nothing is kept.
#pragma once

#include <deque>

#include "engine/definition.h"
#include "engine/scenes.h"

class GameState;
class Modifier;
class Perk;
class PlayerStateData;

// What a combatant of the battle has used, the last item first.
struct CrashReportCharacterUsedItemRecord {
    std::vector<std::string> UsedItemNames;
    std::string CharacterName;

    REFLECTED(CrashReportCharacterUsedItemRecord)
};

class CrashReportContext : public Component, public Single<CrashReportContext> {
public:
    REFLECTED_TYPE(CrashReportContext)

    static constexpr size_t MAX_ACTION_RECORDS = 40;

    // Set when a battle is set up, and when a panel of the city opens.
    std::vector<std::string> CachedLastPlayerEnemyNames;
    std::vector<std::shared_ptr<CrashReportCharacterUsedItemRecord>> CharacterUsedItemRecords;
    std::string CachedLastCityFeatureOpened;

    Task<> Setup();
    bool CrashReportInitialized() const { return crashReportInitialized; }

    // Straight into the crash report.
    static void Log(std::string_view line);
    static void LogException(std::string_view what);

    // Facts of the moment, by key.
    static void UpdateKeyMetadata(std::string_view key, std::string_view data);
    static void UpdateInternetConnectionKeyMetadata();
    static void UpdateServicesInitializationStateKeyMetadata();
    static void UpdateAuthorizationManagerCurrentStateKeyMetadata();
    static void UpdateAverageFPSsMetadata(std::string_view averageFPS);
    static void UpdatePlayerGameStateKeyMetadata(const GameState* gameState);
    static void UpdatePlayerStateKeyMetadata(const PlayerStateData* playerStateData); // with the last actions

    // What the player did. source: where in the game.
    using Names = std::vector<std::string>;
    using Perks = std::vector<Shared<Perk>>;
    static void TrackActionOpenEvent(std::string_view eventName, std::string_view source);
    static void TrackActionEventDecision(std::string_view eventName, std::string_view decision);
    static void TrackActionOpenInventory(const PlayerStateData* playerStateData);
    static void TrackActionAddCurse(const Modifier* modifier, std::string_view source);
    static void TrackActionCheckCurse(const Modifier* modifier, std::string_view source);
    static void TrackActionRemoveCurse(const Modifier* modifier, std::string_view source);
    static void TrackActionLevelUp(const Perks& perkOptions);
    static void TrackActionConfirmLevelUp(const Perk* chosenPerk, bool reRolled, const Perks& perkOptions);
    static void TrackActionOpenEncounter(const Names& enemyNames, std::string_view openedFrom);
    static void TrackActionOpenShop(const Names& availableItemNames);
    static void TrackActionClosedShop(const Names& purchasedItemNames, const Names& upgradedItemNames);
    static void TrackActionEncounterEnded(std::string_view droppedItemName);
    static void TrackActionItemPurchased(std::string_view itemName);
    static void TrackActionPerkAdded(const Perk* perk, std::string_view source);
    static void TrackActionPopupOpened(std::string_view popupName);
    static void TrackActionPendingPopupOpened(std::string_view popupName);
    static void TrackActionPopupClosed(std::string_view popupName);
    static void TrackActionPopupDecision(std::string_view popupName, std::string_view decision);

    const std::deque<std::string>& LastPlayerActions() const { return CachedLastPlayerActionsRecord; } // oldest first

protected:
    void Awake() override;

private:
    using Details = std::initializer_list<std::pair<std::string_view, Json>>;
    static void AddActionToRecord(std::string_view actionName, Details details);
    Task<> WaitForAuthorizationManager();

    std::deque<std::string> CachedLastPlayerActionsRecord;
    bool crashReportInitialized = false;
    bool debugActionsRecord = false; // also shows them in the debug log
};
