/*
 * Fills the page of one card and slides it in. Open shows the card and its upgrade, then gathers
 * the sources: foes that drop it, chests, the shop, events and starting inventories, each tested
 * by its own helper. The sources become rows of the drop table, where a foe's row leads on to its
 * own page through the city's bus, while the other rows are just a picture with a word. The back
 * button also speaks through the bus and leaves the closing to whoever listens.
 */
#include "bestiary/bestiary_item_extra_info_panel.h"

#include "battle/combatants/enemy_ai_base.h"
#include "bestiary/bestiary_events.h"
#include "bestiary/bestiary_grid_item.h"
#include "bestiary/bestiary_manager.h"
#include "core/asset_data_manager.h"
#include "core/game_manager.h"
#include "core/player_state_data.h"
#include "engine/json.h"
#include "engine/motion/tween.h"
#include "engine/templates.h"
#include "engine/text/localized_label.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"
#include "events/give_random_item.h"
#include "items/item.h"
#include "items/item_data.h"
#include "items/item_scriptable.h"
#include "zones/zone_manager.h"

REFLECTION_TYPE(BestiaryItemExtraInfoPanel, Component, backButton, itemTitle, itemDescription, itemContainer,
                itemUpgradeContainer, noUpgradeView, noDropTableView, dropTable)

namespace {

using Items = std::vector<Shared<ItemScriptable>>;

// Whoever drops it, or another place.
struct Source {
    // Null for a place; the row then uses the picture and the name instead.
    Shared<EnemyAIBase> enemy;
    SpriteRef picture;
    const char* name = "";
};

// One place of the list: a foe, or a picture with a word.
class BestiaryGridCustomItem : public Component {
    REFLECT_TYPE(BestiaryGridCustomItem, Component, enemy, place, picture, placeName)

    Ref<BestiaryGridItem> enemy;
    Ref<Object> place;
    Ref<Image> picture;
    Ref<Label> placeName;
};

// Compares by ItemID and not by pointer, so a separate copy of the same card counts as well.
bool Holds(const Items& items, const ItemScriptable& item) {
    return std::ranges::any_of(items, [&](auto& each) { return each->ItemID == item.ItemID; });
}

// The goods of the map's shop, as its dialog has them.
const Items& AllPosibleShopItems() {
    // Read from the popup's template on the first call and kept from then on, so later calls cost
    // no parsing.
    static const Items goods = [] {
        Items all;
        auto& shop = Templates::Find("Popups/ShopPopup")->at("ShopPopup");
        for (auto* list : {"allForceItems", "allPosiblesItems"}) {
            // Each list is read into a vector of its own and then appended, so that reading the
            // second can't disturb what the first one gave.
            Items some;
            ReadValue(shop.at(list), some);
            all.insert(all.end(), some.begin(), some.end());
        }
        return all;
    }();
    return goods;
}

bool IsInChest(RewardListType chest, const ItemScriptable& item) {
    return Holds(AssetDataManager::Instance()->GetItemScriptableRandomList(NameOf(chest), false), item);
}

bool IsGivenByEvents(const ItemScriptable& item) {
    // Ascended cards count at once. For the rest, zones, events, decisions and actions are walked
    // until one gift fits: either its class items draw from a chest that holds the card, or its
    // own list names it. Other kinds of action give null in the cast and are passed over.
    if (Holds(AssetDataManager::Instance()->AllAscendedItems, item)) return true;
    for (auto& zone : AssetDataManager::Instance()->MapEventsByZone)
        for (auto& event : zone.mapEventAssets)
            for (auto& decision : event->ActionList)
                for (auto& action : decision.ActionList)
                    if (auto* gift = dynamic_cast<const MapEventActionGiveRandomItem*>(action.Get()))
                        if ((gift->classItems && IsInChest(gift->rewardType, item)) || Holds(gift->allItems, item))
                            return true;
    return false;
}

bool IsStartedWith(const ItemScriptable& item) {
    return std::ranges::any_of(Game().GetAllInventories(), [&](auto& inventory) {
        return std::ranges::any_of(inventory->itemData, [&](auto& each) { return each.id == item.ItemID; });
    });
}

} // namespace

void BestiaryItemExtraInfoPanel::Awake() {
    backButton->OnClick.Add(this, [] { CityBus().Dispatch(OnBestiaryReturnItemExtraInfoRequestEvent{}); });
}

void BestiaryItemExtraInfoPanel::Open(const Shared<ItemScriptable>& item) {
    GetObject().SetActive(true);
    LocalizedLabel::Show(*itemTitle, {"Items", item->Name, {}});
    itemDescription->GetObject().SetActive(bool(item->ExtraDescription));
    LocalizedLabel::Show(*itemDescription, item->ExtraDescription);
    ShowCard(item, *itemContainer);
    ShowCard(item->Upgrade, *itemUpgradeContainer);
    noUpgradeView->SetActive(!item->Upgrade);
    PopulateItemDropTable(*item);
    // A slide still running is completed first, so that two of them don't move the panel at once
    // when it is opened again.
    Tween::CompleteAll(GetObject());
    Tween::MoveAnchoredX(GetObject(), 0, 0.35f).From(1080).Ease(Ease::OutCubic);
}

void BestiaryItemExtraInfoPanel::ShowCard(const Shared<ItemScriptable>& item, Object& container) {
    // Cleared before the test for null, so a card without an upgrade doesn't keep the upgrade of
    // the card shown before.
    container.DestroyChildren();
    if (!item) return;
    auto& hero = Game().CurrentPlayerState();
    // Points at the stats inside the hero's state but shares ownership of the whole state, which
    // therefore lives as long as the card holds this pointer. With no hero the pointer is null.
    std::shared_ptr<const CharacterStats> stats(hero, hero ? &hero->currentStats : nullptr);
    auto* card = Item::MakeAlone(item->Clone(), stats, &container, false);
    card->GetObject().GetRect()->SetAnchoredPosition(vec2(0));
    container.GetTransform().SetLocalScale(item->size == vec2(1) ? 0.65f : 0.55f);
}

void BestiaryItemExtraInfoPanel::PopulateItemDropTable(const ItemScriptable& item) {
    auto& bestiary = *BestiaryManager::Instance();
    std::vector<Source> sources;
    // A foe that lives in no zone group is left out, because the tap below takes the first of its
    // groups and needs one to exist.
    for (auto& enemy : bestiary.EnemiesThatDrop(item))
        if (!bestiary.ZoneGroupsOf(*enemy).empty()) sources.push_back({enemy, {}});
    if (IsInChest(RewardListType::NormalChest, item) || IsInChest(RewardListType::AscendedChest, item))
        sources.push_back({nullptr, SpriteRef("node-chest"), "book_from_chest"});
    if (Holds(AllPosibleShopItems(), item)) sources.push_back({nullptr, SpriteRef("node-shop"), "book_from_shop"});
    if (IsGivenByEvents(item)) sources.push_back({nullptr, SpriteRef("node-event"), "book_from_event"});
    if (IsStartedWith(item)) sources.push_back({nullptr, SpriteRef("city-shrine"), "book_from_start"});

    noDropTableView->SetActive(sources.empty());
    dropTable->Show(std::move(sources), [](Object& row, const Source& source) {
        auto& view = row.Need<BestiaryGridCustomItem>();
        // Both views are switched for each source, as a reused row may have shown the other kind
        // before.
        view.enemy->GetObject().SetActive(bool(source.enemy));
        view.place->SetActive(!source.enemy);
        if (source.enemy)
            view.enemy->Setup(source.enemy, [enemy = source.enemy] {
                // A foe of several groups opens under the first, in the zone manager's order,
                // together with that group's first zone.
                auto land = BestiaryManager::Instance()->ZoneGroupsOf(*enemy).front();
                auto& zone = ZoneManager::Instance()->AllZonesByNameMap().at(land)->zones.front();
                CityBus().Dispatch(OnBestiaryOpenNPCExtraInfoRequestEvent{{}, enemy->enemyID, land, zone});
            });
        else {
            view.picture->sprite = source.picture;
            LocalizedLabel::Show(*view.placeName, {"Bestiary", source.name, {}});
        }
    });
    dropTable->Refill(); // from the top
}
