// All perks of the game, those that the player has met first.
#include "bestiary/bestiary_main_tab.h"
#include "bestiary/discoveries.h"
#include "core/asset_data_manager.h"
#include "engine/ui/recycling_list.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"

namespace {

// A snapshot taken when the list is built. isNew implies isKnown, so a perk that is not known
// never gets a dot.
struct Entry {
    Shared<Perk> perk;
    bool isKnown, isNew;
};

class BestiaryPerkItem : public Component {
    REFLECT_TYPE(BestiaryPerkItem, Component, notificationIcon, perkView, unknownView)

    void Setup(const Entry& entry) {
        // A row may have shown another perk before, so both views and the dot are set every time.
        // An unknown perk is not handed to the view at all.
        if (entry.isKnown) perkView->Setup(entry.perk);
        perkView->GetObject().SetActive(entry.isKnown);
        unknownView->SetActive(!entry.isKnown);
        notificationIcon->SetActive(entry.isNew);
    }

private:
    Ref<Object> notificationIcon, unknownView;
    Ref<PerkView> perkView;
};

class BestiaryPerksTabContent : public BestiaryMainTab {
    REFLECT_TYPE(BestiaryPerksTabContent, BestiaryMainTab, perks)

    static bool HasPendingKnownPerkToConfirm() {
        // Built afresh from the account on each call, so the icon goes out as soon as OpenTab has
        // marked the perks as seen.
        return std::ranges::any_of(AllEntries(), [](auto& entry) { return entry.isNew; });
    }
    bool HasToShowNotificationIcon() const override { return HasPendingKnownPerkToConfirm(); }

    void OpenTab() override {
        BestiaryMainTab::OpenTab();
        auto entries = AllEntries();
        // Stable, so that within the known and the unknown perks the order of AllPerks remains.
        std::ranges::stable_partition(entries, [](auto& entry) { return entry.isKnown; });
        // Marks the account's state but not the entries, which were copied before. The pointer
        // needs no check, since AllEntries leaves out perks without a state.
        for (auto& entry : entries)
            if (entry.isNew) Discoveries::Of(*entry.perk)->HasSeenPerk = true; // its dot stays for this visit
        perks->Show(std::move(entries),
                    [](Object& row, const Entry& entry) { row.Need<BestiaryPerkItem>().Setup(entry); });
        perks->Refill(); // from the top
    }

private:
    static std::vector<Entry> AllEntries() {
        std::vector<Entry> entries;
        for (auto& perk : AssetDataManager::Instance()->AllPerks) {
            if (!perk->ShowsInBestiary || perk->Hidden) continue;
            // A perk that the book has no entry for is left out, not shown as unknown.
            if (auto* state = Discoveries::Of(*perk))
                entries.push_back({perk, state->IsKnown, state->IsKnown && !state->HasSeenPerk});
        }
        return entries;
    }

    Ref<RecyclingList> perks;
};

} // namespace
