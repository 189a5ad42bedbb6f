// Keeps the account and the hero of the current run: in memory, on this device, and mirrored online.
// What is on the device counts; the online copy is written when somebody asks for it.
#pragma once

#include "core/game_state.h"
#include "core/stopwatch.h"
#include "engine/date.h"
#include "engine/storage/save_file.h"
#include "engine/task.h"

class ClassScriptable;

class SaveManager : public Referable {
public:
    static constexpr const char* GAME_SAVE_PATH = "/Game.json";
    static constexpr const char* CHARACTER_SAVE_PATH = "/Character.json";
    static constexpr const char* CLOUD_GAME_SAVE_PATH = "CloudGameSave";
    static constexpr const char* CLOUD_CHARACTER_SAVE_PATH = "CloudCharacterSave";
    static constexpr const char* CLOUD_SAVE_ARENA_INVENTORY_PATH_V2 = "CloudSaveArenaInventories_V2";
    static constexpr const char* HAS_PENDING_GAME_STATE_KEY = "HasPendingGameState";
    static constexpr const char* PENDING_LOCAL_GAME_STATE_KEY = "PendingLocalGameState";
    static constexpr const char* PENDING_LOCAL_PLAYER_STATE_KEY = "PendingLocalPlayerState";
    static constexpr const char* PENDING_CLOUD_GAME_STATE_KEY = "PendingCloudGameState";
    static constexpr const char* PENDING_CLOUD_PLAYER_STATE_KEY = "PendingCloudPlayerState";
    static constexpr const char* HAS_TO_CHECK_PENDING_STATE_CONFLICTS = "HasToCheckPendingStateConflicts";
    static constexpr const char* CURRENT_STATE_VERSION = "0.0.8";

    struct Records {
        std::unique_ptr<::GameState> GameState;
        HeroRecord playerStateData;
        bool isWhole = true; // nothing was damaged, and it says of which version it is
    };

    SaveManager() { TimeSpentPlayingFromLastSave.Start(); }

    std::unique_ptr<::GameState> GameState; // none until the first load
    HeroRecord playerStateData;             // none when no run is current
    Stopwatch TimeSpentPlayingFromLastSave;

    Task<> Setup(); // chooses between this device's copy and the online one, and makes it current
    bool Initialized() const { return initialized; }

    // ---- Saving: say what has changed. It is written at the end of the frame, account and hero together, all or
    // nothing, so that a kill never finds one half of what happened.

    void SaveGameState(bool alsoSaveCloudState = false);
    // For what must be on the disk before the game goes on, and for preferences that change together with the account.
    void WriteNow(SaveFile::Changes preferences = {});
    void SaveArenaInventories(); // online, for the opponents of others

    // ---- Heroes

    static HeroRecord CreateStateData(const ClassScriptable& classScriptable);
    static void ReInitializeStateCharacterStats(PlayerStateData& state); // perks, from the saved ids

    void InitBaseState(HeroRecord state); // makes the hero current and saves it; the live state of another one ends
    void ResetPlayerState() { playerStateData = nullptr; }
    void DeletePlayerState();                             // the story's run is over when it was this hero's
    void DeleteDailyPlayerState(const std::string& seed); // of the current day; nothing is saved here

    // The arena's last opponents and the player's own builds, round by round.
    void AddEnemyPlayerDataRound(ArenaSnapshot data, int round);
    void AddPlayerDataRound(const PlayerStateData& data, int round);

    // ---- Loading

    static std::unique_ptr<::GameState> GetNewGameState();

    // Answers whether this device holds an account that can be read. Whatever cannot be taken over
    // whole is backed up first, because the next save writes over it.
    static bool GetStateFromLocalSave(Records& records);
    void LoadLocalData(Records records); // makes them current, in today's form

    void CheckStateVersions(); // brings an account of another version to the current form
    void SanitizeSkinState();  // moves the flat list of older versions into the map

    // ---- Two copies of one account: parked until the player has chosen, while the device's one is played

    // Forced: the online account has changed, so that the copies differ whatever they say.
    Task<> CheckStateConflicts(bool forceCheck);
    static bool HasPendingStateConflicts();
    void PresentPendingStateConflicts(); // opens the chooser

    // ---- Preferences

    static std::string LoadPref(std::string_view key);
    static void SavePref(std::string_view key, std::string text);
    static void DeletePref(std::string_view key);
    static void DeleteAllData();

    void KeepCopy() const; // of both records, before what this game can't use leaves them

private:
    void LoadState(Records records);
    void SaveGameStateDates();

    // Keeps texts that cannot be taken over whole: both together, since each may hold a copy of the
    // hero that is better than the other's.
    static void BackUp(const std::string& account, const std::string& hero);

    Task<> WriteAtEndOfFrame();
    bool MayWriteOnline() const;
    static void SaveOnline(std::map<std::string, std::string> texts); // nobody waits for it
    Task<std::optional<Records>> ReadCloud();
    static Task<Records> GetStateFromCloudSave(); // without an account when there is none; throws when it can't say
    static Records ReadCloudTexts(const std::string& account, const std::string& hero);
    void Compare(const ::GameState& local, const HeroRecord& hero, const Records& cloud); // parks a conflict
    void ChooseLocalCopy();
    void ChooseCloudCopy();
    static void StartAnew();
    static void ResetStateConflictPrefKeys();

    bool initialized = false;
    bool saveOnline = false; // with the next write
    bool heroIsDeleted = false;
    TaskHandle writing;
    // The copy online was read and compared in this session. Before that nothing may replace it.
    bool cloudIsSettled = false;
};
