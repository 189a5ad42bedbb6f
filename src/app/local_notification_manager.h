// Reminders that the phone shows while the game is closed.
#pragma once

#include "engine/definition.h"
#include "engine/scenes.h"
#include "engine/text/texts.h"

class NotificationDefinition : public Definition {
public:
    REFLECTED_TYPE(NotificationDefinition)

    int id = 0;
    LocalizedText titleText, descriptionText;

    void Send(double delayInSeconds) const; // once, in the language of now
    void Cancel() const;
};

class LocalNotificationManager : public Component, public Single<LocalNotificationManager> {
public:
    REFLECTED_TYPE(LocalNotificationManager)

protected:
    void Awake() override;
    void Start() override;

private:
    Task<> AskForPermission();
};
