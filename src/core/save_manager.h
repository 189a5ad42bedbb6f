// Keeps the account and the hero of the current run, in memory and on this device.
#pragma once

#include "core/game_state.h"
#include "engine/date.h"

class SaveManager {
public:
    static constexpr const char* GAME_SAVE_PATH = "/Game.json";
    static constexpr const char* CHARACTER_SAVE_PATH = "/Character.json";
    static constexpr const char* CURRENT_STATE_VERSION = "0.0.8";

    struct Records {
        std::unique_ptr<::GameState> GameState;
        HeroRecord playerStateData;
    };

    std::unique_ptr<::GameState> GameState; // none until the first load
    HeroRecord playerStateData;             // none when no run is current

    static std::unique_ptr<::GameState> GetNewGameState();

    // Answers whether this device holds an account that can be read. Whatever cannot be taken over
    // whole is backed up first, because the next save writes over it.
    static bool GetStateFromLocalSave(Records& records);
    void LoadLocalData(Records records); // makes them current, in today's form

    void SaveGameState();
    void SavePlayerState();

    void InitBaseState(HeroRecord state); // makes the hero current and saves it
    void ResetPlayerState() { playerStateData = nullptr; }
    void DeletePlayerState(); // the account is not saved here

    void CheckStateVersions(); // brings an account of another version to the current form
    void SanitizeSkinState();  // moves the flat list of older versions into the map

    static std::string LoadPref(std::string_view key);
    static void SavePref(std::string_view key, std::string text);
    static void DeletePref(std::string_view key);
    static void DeleteAllData();

private:
    using Clock = std::chrono::steady_clock;

    void LoadState(Records records);
    void SaveGameStateDates();

    Clock::time_point lastSave = Clock::now();
};
