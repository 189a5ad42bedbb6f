// Tells the player while progress can't be saved, because the device is full for example.
#pragma once

#include "engine/object.h"

class StorageNotice : public Component {
public:
    REFLECTED_TYPE(StorageNotice)

protected:
    void Start() override { StartTask(Watch()); }

private:
    Task<> Watch();

    Ref<Object> notice;
};
