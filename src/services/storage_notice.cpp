#include "services/storage_notice.h"

#include "engine/storage/preferences.h"

REFLECTION_TYPE(StorageNotice, Component, notice)

Task<> StorageNotice::Watch() {
    while (true) {
        notice->SetActive(!Preferences::AreKept());
        co_await UnscaledSeconds(3);
    }
}
