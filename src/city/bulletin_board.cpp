#include "city/bulletin_board.h"

#include "city/shrine_panel_button.h"
#include "engine/storage/preferences.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"

REFLECTION(BulletinBoardItemData, void, Description, SubItems)
REFLECTION(BulletinBoardDatabase, void, Version, ItemsInVersion)
REFLECTION_TYPE(BulletinBoardDataGathererScriptable, Definition, bulletinBoardDatabase)
REFLECTION(BulletinBoardVersionRecord, void, AllSeenVersions)
REFLECTION_TYPE(BulletinBoardPopup, BasePopUp, versionDropdown, news, scroll)

static constexpr const char* allSeenVersionsKey = "BulletinBoardAllSeenVersions";

const BulletinBoardDataGathererScriptable& BulletinBoardDataGathererScriptable::Instance() {
    return *Definitions::Find<BulletinBoardDataGathererScriptable>("News");
}

// ---- What was seen

static BulletinBoardVersionRecord ReadRecord() {
    BulletinBoardVersionRecord record; // stays empty when the text can't be read
    FromSaveText(Preferences::GetText(allSeenVersionsKey), record);
    return record;
}

bool BulletinBoardVersionRecord::HasSeenLastVersion() {
    auto& newest = BulletinBoardDataGathererScriptable::Instance().bulletinBoardDatabase.back().Version;
    return std::ranges::count(ReadRecord().AllSeenVersions, newest) > 0;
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
    SelectVersion(0);
}

void BulletinBoardPopup::SelectVersion(int option) {
    auto& versions = BulletinBoardDataGathererScriptable::Instance().bulletinBoardDatabase;
    shown = &versions.at(versions.size() - 1 - size_t(option));
    ShowNews();
    scroll->SetVerticalPosition(1);
    BulletinBoardVersionRecord::RecordSeenVersion(shown->Version);
    OnVersionShown.Raise();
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
        BaseShrinePanelButtonUI::Start();
        BulletinBoardPopup::OnVersionShown.Add(this, &BulletinBoardButtonUI::UpdateNotificationIcon);
    }
    bool ShouldShowNotificationIcon() const override { return !BulletinBoardVersionRecord::HasSeenLastVersion(); }
};

} // namespace
