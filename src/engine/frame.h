// One frame of the game, in its fixed order.
#pragma once

class Frame {
public:
    // Time, input and pointer events, fixed steps, Start, Update, tasks, tweens and animations, LateUpdate, layout,
    // end-of-frame tasks, removal of what was destroyed, scene changes.
    static void Step(float seconds);
    static void RemoveDestroyed();            // that step alone
    static void End(bool tellObjects = true); // destroys everything; the time starts anew
};
