/*
 * Polls the state of the storage and shows or hides one notice. Tell replaces the current news and
 * starts its minute again; without an instance the news is dropped.
 */
#include "services/storage_notice.h"

#include "engine/storage/preferences.h"
#include "engine/text/localized_label.h"
#include "engine/ui/label.h"

REFLECTION_TYPE(StorageNotice, Component, notice, label)

void StorageNotice::Tell(const std::string& text, TextArguments arguments) {
    auto* self = Instance();
    if (!self) return;
    self->news = {"Popups", text, std::move(arguments)};
    self->newsEnd = Clock::unscaledTime + 60;
}

Task<> StorageNotice::Watch() {
    while (true) {
        bool isKept = Preferences::AreKept();
        auto& found = Preferences::GetSaveFile().FoundFile();
        if (found != foundFile) Tell("storage_found", {foundFile = found});
        // Full storage goes before news, whose minute runs on meanwhile. News told at 100 ends at
        // 160, but is hidden at the next look, up to 3 seconds later.
        LocalizedLabel::Show(*label, isKept ? news : LocalizedText("Popups", "storage_full"));
        notice->SetActive(!isKept || Clock::unscaledTime < newsEnd);
        co_await UnscaledSeconds(3);
    }
}
