#include "perks/marked_numbers.h"

#include <gtest/gtest.h>

TEST(MarkedNumbers, StandOutWithTheirSignsAndPercents) {
    EXPECT_EQ(MarkNumbers("Nothing here.", "N"), "Nothing here.");
    EXPECT_EQ(MarkNumbers("Fire +12 %, then 3.5.", "N"),
              "Fire <color=N><b>+12 %</b></color>, then <color=N><b>3.5</b></color>.");
    EXPECT_EQ(MarkNumbers("Every 2nd hit, cada 3.er golpe.", "N"),
              "Every <color=N><b>2nd</b></color> hit, cada <color=N><b>3.er</b></color> golpe.");
    EXPECT_EQ(MarkNumbers("<sprite name=icon:d4> x-ray 7", "N"),
              "<sprite name=icon:d4> x-ray <color=N><b>7</b></color>");
}
