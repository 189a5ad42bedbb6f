/*
 * Builds the news board's text from a database of versions and remembers which of them have been
 * read. The button stores the name of the newest version at its start and shows its mark while
 * that name is missing from the saved record. The popup lists the versions newest first, and each
 * selection sends an event over the city's bus, on which the button adds the version to the record
 * and refreshes its mark.
 */
#include "city/bulletin_board.h"

#include <ranges>

#include "app/popup_manager.h"
#include "city/city_bus.h"
#include "city/city_manager.h"
#include "city/shrine_panel_button.h"
#include "engine/device.h"
#include "engine/storage/preferences.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"

REFLECTION(BulletinBoardItemData, void, Description, SubItems)
REFLECTION(BulletinBoardDatabase, void, Version, ItemsInVersion)
REFLECTION_TYPE(BulletinBoardDataGathererScriptable, Definition, bulletinBoardDatabase)
REFLECTION(BulletinBoardVersionRecord, void, AllSeenVersions)
REFLECTION_TYPE(BulletinBoardPopup, BasePopUp, versionDropdown, news, scroll)

static constexpr const char *allSeenVersionsKey = "BulletinBoardAllSeenVersions",
                            *versionsListKey = "BulletinBoardVersionsList",
                            *lastVersionKey = "BulletinBoardLastVersion";

const BulletinBoardDataGathererScriptable& BulletinBoardDataGathererScriptable::Instance() {
    return *Definitions::Find<BulletinBoardDataGathererScriptable>("News");
}

void BulletinBoardDataGathererScriptable::CopyLatestUpdateVersion() const {
    auto& newest = bulletinBoardDatabase.back();
    auto text = newest.Version + " is Live!\n\nChanges:";
    for (auto& item : newest.ItemsInVersion) {
        text += "\n - " + item.Description.Text();
        for (auto& part : item.SubItems) text += "\n  - " + part.Text();
    }
    for (std::string_view mark : {"<color=#964B00>", "</color>"})
        for (size_t at; (at = text.find(mark)) != std::string::npos;) text.erase(at, mark.size());
    Device::CopyToClipboard(text);
}

// ---- What was seen

static BulletinBoardVersionRecord ReadRecord() {
    BulletinBoardVersionRecord record; // stays empty when the text can't be read
    FromSaveText(Preferences::GetText(allSeenVersionsKey), record);
    return record;
}

// Walks the database backwards, so that the front is the newest version. The database must hold at
// least one entry, or there is no front to store.
void BulletinBoardVersionRecord::SetBulletinBoardGatheredVersions() {
    BulletinBoardVersionRecord all;
    for (auto& entry : BulletinBoardDataGathererScriptable::Instance().bulletinBoardDatabase | std::views::reverse)
        all.AllSeenVersions.push_back(entry.Version);
    Preferences::SetText(versionsListKey, ToSaveText(all));
    Preferences::SetText(lastVersionKey, all.AllSeenVersions.front());
}

bool BulletinBoardVersionRecord::HasSeenLastVersion() {
    // Compares with the name that SetBulletinBoardGatheredVersions stored, not with the database,
    // so the answer is current only once that has run.
    return std::ranges::count(ReadRecord().AllSeenVersions, Preferences::GetText(lastVersionKey)) > 0;
}

void BulletinBoardVersionRecord::RecordSeenVersion(const std::string& version) {
    auto record = ReadRecord();
    if (std::ranges::count(record.AllSeenVersions, version) > 0) return;
    record.AllSeenVersions.push_back(version);
    Preferences::SetText(allSeenVersionsKey, ToSaveText(record));
}

// ---- The board

void BulletinBoardPopup::Start() {
    auto& versions = BulletinBoardDataGathererScriptable::Instance().bulletinBoardDatabase;
    for (auto version = versions.rbegin(); version != versions.rend(); ++version)
        versionDropdown->AddOption(version->Version);
    versionDropdown->OnChanged.Add(this, &BulletinBoardPopup::SelectVersion);
    Texts::OnLocaleChanged.Add(this, &BulletinBoardPopup::ShowNews);
    // This first selection also dispatches the event, so merely opening the board in the city
    // marks the newest version as seen.
    SelectVersion(0);
}

void BulletinBoardPopup::SelectVersion(int option) {
    auto& versions = BulletinBoardDataGathererScriptable::Instance().bulletinBoardDatabase;
    // Options count from the newest, entries from the oldest: of 5 versions, option 0 is entry 4
    // and option 4 is entry 0. The pointer leads into the definition's own vector, which must not
    // change meanwhile.
    shown = &versions.at(versions.size() - 1 - size_t(option));
    ShowNews();
    // Done here and not in ShowNews, so that a change of language rewrites the text without moving
    // the reader.
    scroll->SetVerticalPosition(1);
    if (auto* city = CityManager::Instance())
        city->GameEventSystem.Dispatch(OnBulletinBoardChangedVersionEvent{.NewVersion = shown->Version});
}

void BulletinBoardPopup::ShowNews() {
    std::string text;
    for (auto& item : shown->ItemsInVersion) {
        text += (text.empty() ? "" : "\n\n") + item.Description.Text();
        for (auto& part : item.SubItems) text += "\n   •  " + part.Text();
    }
    news->text = text;
}

// ---- The way to it

namespace {

class BulletinBoardButtonUI : public BaseShrinePanelButtonUI {
    REFLECT_TYPE(BulletinBoardButtonUI, BaseShrinePanelButtonUI)

    void Start() override {
        // Comes before the base's Start, so that the newest name is stored before anything there
        // can ask for the icon.
        BulletinBoardVersionRecord::SetBulletinBoardGatheredVersions();
        BaseShrinePanelButtonUI::Start();
        auto& bus = CityBus();
        bus.AddEventListener(this, &BulletinBoardButtonUI::OnChangedVersion);
        bus.AddEventListener(this, &BulletinBoardButtonUI::OnOpened);
    }
    bool ShouldShowNotificationIcon() const override { return !BulletinBoardVersionRecord::HasSeenLastVersion(); }

private:
    void OnChangedVersion(const OnBulletinBoardChangedVersionEvent& event) { RecordSeenVersion(event.NewVersion); }
    void OnOpened(const OnBulletinBoardOpenedEvent& event) { RecordSeenVersion(event.OpenedInVersion); }

    // Who has read old news only gets to see the latest, too.
    void RecordSeenVersion(const std::string& version) {
        BulletinBoardVersionRecord::RecordSeenVersion(version);
        UpdateNotificationIcon();
        // If 1.1 is recorded while 1.2 is the newest and unseen, the icon stays on and the board
        // opens; its own start then reports 1.2, so this does not repeat. A board that is already
        // open is left alone.
        if (ShouldShowNotificationIcon() && !IsBoardOpen()) OpenPopup();
    }
    static bool IsBoardOpen() {
        return std::ranges::any_of(PopupManager::Instance()->AllActivePopups(),
                                   [](auto* popup) { return dynamic_cast<BulletinBoardPopup*>(popup); });
    }
};

} // namespace
