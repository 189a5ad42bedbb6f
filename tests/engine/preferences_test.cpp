#include <csignal>
#include <random>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/storage/preferences.h"

namespace fs = std::filesystem;

namespace {

class PreferencesTest : public testing::Test {
protected:
    void SetUp() override {
        char name[] = "/tmp/gelmark-test-XXXXXX";
        folder = mkdtemp(name);
        Preferences::Open(folder);
    }
    void TearDown() override {
        Preferences::Open({});
        fs::remove_all(folder);
    }
    // In a process of its own, so that it can be killed, limited or run beside this one.
    template <class Call> static pid_t Fork(Call call) {
        pid_t child = fork();
        if (child == 0) {
            call();
            _exit(testing::Test::HasFailure());
        }
        return child;
    }
    static bool Passed(pid_t child) {
        int status = 0;
        waitpid(child, &status, 0);
        return WIFEXITED(status) && WEXITSTATUS(status) == 0;
    }
    fs::path folder;
};

TEST_F(PreferencesTest, KeepsValuesOfEachKind) {
    std::string text("/a\0\"é\n", 8);
    Preferences::SetText("/Game.json", text);
    Preferences::SetInt("LocaleKey", -2147483647 - 1);
    Preferences::SetFloat("SFXVolume", 0.1f);
    Preferences::SetFloat("one", 1);
    Preferences::SetText("empty", "");
    Preferences::Open(folder);
    EXPECT_EQ(Preferences::GetText("/Game.json"), text);
    EXPECT_EQ(Preferences::GetInt("LocaleKey"), -2147483647 - 1);
    EXPECT_EQ(Preferences::GetFloat("SFXVolume", 1), 0.1f);
    EXPECT_EQ(Preferences::GetFloat("one"), 1);
    EXPECT_EQ(Preferences::GetInt("one", 7), 7);
    EXPECT_TRUE(Preferences::Has("empty"));

    Preferences::Delete("empty");
    EXPECT_FALSE(Preferences::Has("empty"));
    Preferences::GetStore().Write("elsewhere", "key", 1);
    Preferences::DeleteAll();
    EXPECT_FALSE(Preferences::Has("/Game.json"));
    EXPECT_TRUE(Preferences::GetStore().Read("elsewhere", "key"));
}

} // namespace
