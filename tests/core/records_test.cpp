/*
 * Tests the text form of the account on its own, without a save manager. One test writes a full
 * account, reads it and writes it again; the other reads damaged text and checks which fields
 * survive and which of the three grades of Readable is reported.
 */
#include <gtest/gtest.h>

#include "core/game_state.h"

namespace {

// Fills one field of each awkward kind: a nested record, lists of enums and structs, maps, and
// text with quotes and a line break that must be escaped. The same hero hangs in two places.
GameState FullAccount() {
    GameState account;
    account.Gold = 12.5f;
    account.currentDeravState = std::make_shared<PlayerStateData>();
    account.currentDeravState->Class = "WARRIOR";
    account.currentDeravState->Inventory = {{"", {1, 0}, 42, nullptr}};
    account.currentDeravState->EventsMetadata["well"] = "a \"coin\"\n";
    account.currentDeravState->currentStats.EnergyDeckStored = {EnergyType::BlueEnergy, EnergyType::RedEnergy};
    account.AllTowerStates.push_back({.Champion = account.currentDeravState});
    account.unlockedSkinDictonary["hat"].styleIndexUnlocks = {2, 0};
    return account;
}

TEST(Records, ComeBackAsTheyWereSaved) {
    auto text = ToSaveText(FullAccount());
    GameState read;
    EXPECT_EQ(FromSaveText(text, read), Readable::Whole);
    // Comparing the texts covers every field that is written without naming it.
    EXPECT_EQ(ToSaveText(read), text);
    EXPECT_EQ(read.currentDeravState->EventsMetadata["well"], "a \"coin\"\n");
    EXPECT_FALSE(read.arenaState.playerStateData);
    EXPECT_FALSE(read.currentDeravState->lastPopupOpened);
}

TEST(Records, KeepWhatCanBeRead) {
    GameState read;
    auto* text = R"({"Gold": "much", "totalRuns": 7, "unknown": [], "seenStylistIDs": ["a", 5, "b"],
        "unlockedSkinDictonary": {"m_Keys": ["hat", "hat", "cap"], "m_Values": [{"styleIndexUnlocks": [1]}, {}]},
        "totalRunsCompleted": 1e300, "currentDeravState": {"Class": "THIEF", "Gold": 3, "mapData": 5}})";
    EXPECT_EQ(FromSaveText(text, read), Readable::Partly);
    EXPECT_EQ(read.totalRuns, 7);
    // 1e300 doesn't fit the field, so it keeps its default of 0.
    EXPECT_EQ(read.totalRunsCompleted, 0);
    // "hat" occurs twice among the keys, and the first value counts.
    EXPECT_EQ(read.unlockedSkinDictonary["hat"].styleIndexUnlocks, std::vector{1});
    EXPECT_EQ(read.currentDeravState->Gold, 3);
    EXPECT_EQ(FromSaveText("{\"Gold\": ", read), Readable::No);
}

} // namespace
