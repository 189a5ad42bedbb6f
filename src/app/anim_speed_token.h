// A wish for how fast a combatant moves while it waits. Of several the slowest one holds.
#pragma once

struct AnimSpeedToken {
    float Modifier = 1;
};
