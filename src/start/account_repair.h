// Repairs the records after they were loaded, and brings what older versions of the game kept elsewhere
// to where it belongs now. A second run changes nothing.
#pragma once

#include <set>
#include <string>
#include <vector>

class GameState;
class PlayerStateData;
class SaveManager;

class AccountRepair {
public:
    explicit AccountRepair(SaveManager& saves);

    void Run();
    void MigrateQuests(const std::vector<std::string>& questNames);

private:
    void ValidatePlayerState();
    void TellHeroesApart();
    void Drop(const std::vector<PlayerStateData*>& heroes);
    void DropStrangers();
    void MigrateShop();
    void MigrateEvent();
    void MendHeroesUnderWay();
    void SanitizeValues();
    void CheckFreeGifts();
    void MigrateArenaState();
    void MigrateTowerState();
    void InitializeCosmeticsState();
    void MigrateSeedStates();
    void UpdateSummonsStats();
    std::set<PlayerStateData*> AllHeroes() const; // the current one and all of the account

    SaveManager& saves;
    GameState& account;
};
