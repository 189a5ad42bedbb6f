#include "engine/memory.h"

#include <fstream>
#include <memory>
#include <string>
#include <thread>
#include <vector>

#include <gtest/gtest.h>
#include <unistd.h>

#ifndef GELMARK_SANITIZE // which has an allocator of its own

namespace {

// As pictures do that are loaded beside the game.
TEST(Memory, SmallObjectsMayEndInAnotherThread) {
    Memory::Prepare();
    auto before = Memory::InUse();
    for (int round = 0; round < 50; round++) {
        std::vector<std::unique_ptr<std::string>> made;
        for (int i = 0; i < 5000; i++)
            made.push_back(std::make_unique<std::string>(size_t(i % 600), char('a' + i % 26)));
        for (int i = 0; i < 5000; i++) EXPECT_EQ(*made[size_t(i)], std::string(size_t(i % 600), char('a' + i % 26)));
        std::thread([&] { made.clear(); }).join();
    }
    EXPECT_LT(Memory::InUse(), before + 4'000'000) << "they are used again";
}

TEST(Memory, WhatIsNoLongerUsedGoesBackToTheSystem) {
    Memory::Prepare();
    auto resident = [] {
        size_t all = 0, held = 0;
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
    EXPECT_LT(resident() + 150'000'000, before);
}

} // namespace
#endif
