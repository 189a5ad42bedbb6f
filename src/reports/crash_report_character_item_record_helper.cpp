/*
 * Keeps a record of the items one combatant uses and shares it with the crash report context,
 * where it grows as the fight goes on.
 */
#include "reports/crash_report_character_item_record_helper.h"

#include "battle/combatants/character.h"
#include "items/item.h"
#include "items/item_scriptable.h"
#include "services/crash_report_context.h"

REFLECTION_TYPE(CrashReportCharacterItemRecordHelper, Component, character)

void CrashReportCharacterItemRecordHelper::Start() {
    auto* context = CrashReportContext::Instance();
    // Without a context there is neither a record nor a subscription, so OnItemUsed can rely on
    // the record.
    if (!context) return;
    CrashReportCharacterUsedItemRecord = std::make_shared<::CrashReportCharacterUsedItemRecord>();
    CrashReportCharacterUsedItemRecord->CharacterName = character->CharacterName();
    context->CharacterUsedItemRecords.push_back(CrashReportCharacterUsedItemRecord);
    character->OnItemUsedEvent.Add(this, &CrashReportCharacterItemRecordHelper::OnItemUsed);
}

void CrashReportCharacterItemRecordHelper::OnItemUsed(Item* item) {
    auto& names = CrashReportCharacterUsedItemRecord->UsedItemNames;
    // The newest goes first: using A and then B leaves B, A.
    names.insert(names.begin(), item->itemInfo->Name);
}
