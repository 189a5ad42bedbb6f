// Dots that say: there is something new here, or something that can be done now.
#pragma once

#include "engine/object.h"
#include "engine/task.h"

// Stands on the dot and shows or hides it: at once after a change of the account, and within a moment after whatever
// else its rule depends on, such as the time or what the player has read.
class NotificationIconBase : public Component {
public:
    REFLECTED(NotificationIconBase)

    static constexpr float refreshInterval = 0.2f; // seconds

    virtual bool NotificationIconActive() const = 0;
    void UpdateView();

protected:
    void Start() override;

private:
    Task<> KeepUpToDate();
};
