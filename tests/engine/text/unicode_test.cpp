/*
 * Checks lengths in UTF-16 units: the emoji counts two, so a cut at three drops it whole.
 */
#include "engine/text/unicode.h"

#include <gtest/gtest.h>

TEST(UnicodeTest, CountsAndCutsAsServicesDo) {
    EXPECT_EQ(Utf16Length("añ😀!"), 5u);
    EXPECT_EQ(CutToUtf16Length("añ😀!", 3), "añ");
    EXPECT_EQ(CutToUtf16Length("añ😀!", 4), "añ😀");
    EXPECT_EQ(CutToUtf16Length("añ", 10), "añ");
}
