// A strike that lands a moment after its cause. While one lives, nobody in the battle acts, so that the
// same battle has the same end at any speed:
//
//     PendingBlow blow;
//     co_await Seconds(delay);
//     target.TakeDamage(...);
#pragma once

class PendingBlow {
public:
    PendingBlow() { pending++; }
    ~PendingBlow() { pending--; }
    PendingBlow(const PendingBlow&) = delete;

    static bool Any() { return pending > 0; }

private:
    static inline int pending = 0;
};
