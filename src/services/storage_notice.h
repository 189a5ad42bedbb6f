// Tells the player while progress can't be saved, because the device is full for example, and for a while what became
// of a saved game that was damaged or has turned up.
#pragma once

#include "engine/scenes.h"
#include "engine/text/texts.h"

class Label;

class StorageNotice : public Component, public Single<StorageNotice> {
public:
    REFLECTED_TYPE(StorageNotice)

    static void Tell(const std::string& text, TextArguments arguments = {}); // one of the Popups, for a minute

protected:
    void Awake() override { ClaimInstance(this); }
    void Start() override { StartTask(Watch()); }

private:
    Task<> Watch();

    Ref<Object> notice;
    Ref<Label> label;
    LocalizedText news;
    double newsEnd = 0;
    std::string foundFile; // the last one that was told of
};
