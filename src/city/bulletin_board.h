// The news board: what each version of the game has brought.
#pragma once

#include "app/base_pop_up.h"
#include "core/game_event_system.h"
#include "engine/definition.h"
#include "engine/text/texts.h"

class DropDown;
class Label;
class ScrollView;

struct BulletinBoardItemData {
    LocalizedText Description;
    std::vector<LocalizedText> SubItems;

    REFLECTED(BulletinBoardItemData)
};
struct BulletinBoardDatabase {
    std::string Version;
    std::vector<BulletinBoardItemData> ItemsInVersion;

    REFLECTED(BulletinBoardDatabase)
};
class BulletinBoardDataGathererScriptable : public Definition {
public:
    REFLECTED_TYPE(BulletinBoardDataGathererScriptable)

    std::vector<BulletinBoardDatabase> bulletinBoardDatabase; // the newest last

    static const BulletinBoardDataGathererScriptable& Instance();

    void CopyLatestUpdateVersion() const; // to the clipboard, for whoever announces it elsewhere
};

// Which versions this device has shown.
struct BulletinBoardVersionRecord {
    std::vector<std::string> AllSeenVersions; // each once, in the order in which they were first seen

    REFLECTED(BulletinBoardVersionRecord)

    static void SetBulletinBoardGatheredVersions(); // notes which ones there are, the newest first
    static bool HasSeenLastVersion();
    static void RecordSeenVersion(const std::string& version);
};

// Over the city's bus, to the button that keeps what was seen.
struct OnBulletinBoardChangedVersionEvent : GameEvent {
    std::string NewVersion;
};
struct OnBulletinBoardOpenedEvent : GameEvent {
    std::string OpenedInVersion;
};

class BulletinBoardPopup : public BasePopUp {
public:
    REFLECTED_TYPE(BulletinBoardPopup)

protected:
    void Start() override;

private:
    void SelectVersion(int option); // the newest is the first one
    void ShowNews();

    Ref<DropDown> versionDropdown;
    Ref<Label> news;
    Ref<ScrollView> scroll;
    const BulletinBoardDatabase* shown = nullptr;
};
