/*
 * Checks the count of memory in use and that freed memory can be used again, even when another
 * thread frees it, or goes back to the system. The limits leave some room, since allocators keep a
 * little for themselves.
 */
#include "engine/memory.h"

#include <fstream>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include <gtest/gtest.h>
#include <unistd.h>

namespace {

// The tests that look for leaks rest on this.
TEST(Memory, CountsWhatIsInUse) {
    for (size_t size : {100, 10'000, 1'000'000, 40'000'000}) {
        auto before = Memory::InUse();
        {
            // Always 40 MB in all, from many small blocks to a single big one.
            std::vector<std::string> held(40'000'000 / size, std::string(size, 'x'));
            EXPECT_GE(Memory::InUse(), before + 40'000'000) << size;
        }
        EXPECT_LT(Memory::InUse(), before + 10'000) << size;
    }
}

// As pictures do that are loaded beside the game.
TEST(Memory, SmallObjectsMayEndInAnotherThread) {
    Memory::Prepare();
    auto before = Memory::InUse();
    for (int round = 0; round < 50; round++) {
        std::vector<std::unique_ptr<std::string>> made;
        for (int i = 0; i < 5000; i++)
            made.push_back(std::make_unique<std::string>(size_t(i % 600), char('a' + i % 26)));
        for (int i = 0; i < 5000; i++) EXPECT_EQ(*made[size_t(i)], std::string(size_t(i % 600), char('a' + i % 26)));
        // Each round frees about 1.5 MB of text in a thread that did not make it. If that were
        // lost, 50 rounds would add up to some 73 MB, far above the limit.
        std::thread([&] { made.clear(); }).join();
    }
    EXPECT_LT(Memory::InUse(), before + 4'000'000) << "they are used again";
}

#ifndef GELMARK_SANITIZE // which keeps what is freed, to see who still uses it
TEST(Memory, WhatIsNoLongerUsedGoesBackToTheSystem) {
    Memory::Prepare();
    auto resident = [] {
        size_t all = 0, held = 0;
        // The second number is the resident memory, in pages.
        std::ifstream("/proc/self/statm") >> all >> held;
        return held * size_t(sysconf(_SC_PAGESIZE));
    };
    std::vector<std::unique_ptr<std::string>> pictures, others; // that lie between them
    for (int i = 0; i < 300; i++) {
        pictures.push_back(std::make_unique<std::string>(1'000'000, 'x'));
        others.push_back(std::make_unique<std::string>(1000, 'x'));
    }
    pictures.clear();
    auto before = resident();
    Memory::GiveBack();
    // Added on the left, because a difference of unsigned numbers could wrap around.
    EXPECT_LT(resident() + 150'000'000, before);
}
#endif

} // namespace
