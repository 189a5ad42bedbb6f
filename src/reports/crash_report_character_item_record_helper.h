// Notes for crash reports which items a combatant uses. Stands on the templates of combatants.
#pragma once

#include "engine/component.h"

class Character;
class Item;
struct CrashReportCharacterUsedItemRecord;

class CrashReportCharacterItemRecordHelper : public Component {
public:
    REFLECTED_TYPE(CrashReportCharacterItemRecordHelper)

protected:
    void Start() override;

private:
    void OnItemUsed(Item* item);

    Ref<Character> character;
    std::shared_ptr<::CrashReportCharacterUsedItemRecord> CrashReportCharacterUsedItemRecord;
};
