// Dots that say: there is something new here, or something that can be done now.
#pragma once

#include "engine/object.h"

// Stands on the dot and shows or hides it after every change of the account.
class NotificationIconBase : public Component {
public:
    REFLECTED(NotificationIconBase)

    virtual bool NotificationIconActive() const = 0;
    void UpdateView();

protected:
    void Start() override;
};
