#include <csignal>
#include <sys/resource.h>

#include "engine/storage/preferences.h"
#include "support/player.h"

class StorageNoticeTest : public PlayerTest {};

TEST_F(StorageNoticeTest, TellsWhileNothingCanBeSaved) {
    Start("Ui/PopupCanvas");
    Run(1);
    signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    rlimit full{4096, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    Preferences::SetText("/Game.json", std::string(100'000, 'x'));
    Wait("StorageNotice/Notice");
    setrlimit(RLIMIT_FSIZE, &usual);
    Gone("StorageNotice/Notice");
    EXPECT_EQ(TakeErrors().size(), 1u);
}
