// Every test begins in English, whichever language the one before it has played in.
#include <gtest/gtest.h>

#include "engine/text/texts.h"

namespace {

class BackToEnglish : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { Texts::SetLocale(0); }
};
[[maybe_unused]] const bool listens = (testing::UnitTest::GetInstance()->listeners().Append(new BackToEnglish), true);

} // namespace
