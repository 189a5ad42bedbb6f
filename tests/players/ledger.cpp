/*
 * Keeps a second set of books on a hero's cards and gold and throws Wrong as soon as the game
 * tells another story. Cards from the save record, the live grids and the screen are all turned
 * into the same sorted list of entries, so one comparison serves for them all. Open fills the
 * books and must come first; Book and BookBattle change them after the game has done its part,
 * since they look up in the live hero where cards ended up. The audits only compare and leave the
 * books as they are.
 */
#include "players/ledger.h"

#include <algorithm>
#include <iterator>

#include "app/base_pop_up.h"
#include "core/current_run.h"
#include "core/save_manager.h"
#include "engine/numbers.h"
#include "engine/script/names.h"
#include "engine/storage/preferences.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"
#include "items/inventory_slot.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "items/map_inventory.h"
#include "support/finger.h"

namespace {

Ledger::Entry EntryAt(bool isInBackpack, vec2 slot, int id, const PersistantItemData& state) {
    return {{isInBackpack, int(slot.x), int(slot.y)}, {id, state.currentUses, state.metadata, state.isStartingCard}};
}

Ledger::Entries InOrder(Ledger::Entries entries) {
    std::ranges::sort(entries);
    return entries;
}

// Both lists must be sorted. Equal entries are counted, not merged: two in the first against one
// in the second leave one, so a doubled card shows up.
Ledger::Entries Except(const Ledger::Entries& all, const Ledger::Entries& some) {
    Ledger::Entries rest;
    std::ranges::set_difference(all, some, std::back_inserter(rest));
    return rest;
}

Ledger::Entries EntriesOf(const PlayerStateData& hero) {
    // Checked first, because the loop below steps through the states without looking for their
    // end.
    if (hero.itemPersistantData.size() != hero.Inventory.size() + hero.backPack.size())
        throw Ledger::Wrong("the record hasn't one state for each card");
    Ledger::Entries entries;
    auto state = hero.itemPersistantData.begin();
    // One run of states serves both grids, the inventory's first. With 3 cards there and 2 in the
    // backpack, the fourth state belongs to the first card of the backpack.
    for (auto* grid : {&hero.Inventory, &hero.backPack})
        for (auto& item : *grid) {
            if (state->slot != item.slot) throw Ledger::Wrong("the record's states don't lie where their cards do");
            entries.push_back(EntryAt(grid == &hero.backPack, item.slot, item.id, *state++));
        }
    return InOrder(entries);
}

// Empty if both are the same. A card that has merely moved is named twice, as lacking at one cell
// and as had at the other.
std::string Differences(const Ledger::Entries& due, const Ledger::Entries& found) {
    std::string text;
    for (auto& entry : Except(due, found)) text += "\n  lacks " + entry.Text();
    for (auto& entry : Except(found, due)) text += "\n  has " + entry.Text();
    return text;
}

// A guest or a pet may fall in battle.
bool Summons(const Ledger::Card& card) { return !ItemManager::GetClone(card.id)->baseStats.Passives.empty(); }

std::string NumbersOf(const ItemScriptable& item) {
    std::string text;
    for (auto& action : item.currentStats.actions)
        for (float number : {action.Damage(), action.ShieldAmount(), action.Heal()}) text += " " + NumberText(number);
    return text;
}

// A fresh clone, worked out for the hero's present base stats, gives the numbers that the card
// must show.
void AuditLooks(const Item& card, const BackpackInventory& grid) {
    auto due = ItemManager::GetClone(card.itemInfo->ItemID);
    due->WorkOutFor(&Hero().baseStats);
    auto name = due->Name + " in " + NumberedPath(grid.GetObject());
    if (NumbersOf(*card.itemInfo) != NumbersOf(*due))
        throw Ledger::Wrong(name + " shows" + NumbersOf(*card.itemInfo) + " for" + NumbersOf(*due));
    // A card may cover several cells, so it is only asked to cover the middle of the one its slot
    // names.
    vec2 cell = Finger::MiddleOf(grid.GetInventorySlot(card.slotPosition)->GetObject());
    if (card.GetObject().IsActiveInTree() && !card.GetObject().GetRect()->WorldBounds().Contains(cell))
        throw Ledger::Wrong(name + " lies beside its cell");
}

} // namespace

// ---- Cards

Ledger::Card Ledger::Card::Of(const Item& shown) {
    auto& memory = shown.persistanData();
    return {shown.itemInfo->ItemID, memory.currentUses, memory.metadata, memory.isStartingCard};
}

ivec2 Ledger::Card::Size() const { return ItemManager::GetClone(id)->size; }
// Only for a card that has an upgrade, as Upgrade is followed unchecked. The uses start again at
// 0.
Ledger::Card Ledger::Card::Better() const {
    return {ItemManager::GetClone(id)->Upgrade->ItemID, 0, metadata, isStartingCard};
}

std::string Ledger::Card::Text() const {
    return ItemManager::GetClone(id)->Name + (uses ? " used " + std::to_string(uses) : "") +
           (metadata.empty() ? "" : " " + metadata) + (isStartingCard ? " of the start" : "");
}

std::string Ledger::Entry::Text() const {
    return card.Text() + (cell.isInBackpack ? " in the backpack at " : " at ") + std::to_string(cell.x) + "," +
           std::to_string(cell.y);
}

std::string Ledger::Text(const std::vector<Card>& some) {
    std::string text;
    for (auto& card : some) text += "\n  " + card.Text();
    return some.empty() ? " nothing" : text;
}

Ledger::Entries Ledger::Live() {
    Entries entries;
    for (bool isBackpack : {false, true}) {
        auto& grid = isBackpack ? *Hero().currentBackpack : *Hero().currentInventory;
        for (auto& item : grid.itemData)
            entries.push_back(EntryAt(isBackpack, item.slot, item.id, *grid.FindState(item.slot)));
    }
    return InOrder(entries);
}

// Whatever is drawn there, whether the grid knows of it or not.
Ledger::Entries Ledger::Shown(const BackpackInventory& grid, bool isBackpack) {
    Entries entries;
    for (auto* child : grid.GetObject().Children())
        if (auto* card = child->IsActive() ? child->Get<Item>() : nullptr)
            entries.push_back(EntryAt(isBackpack, card->slotPosition, card->itemInfo->ItemID, card->persistanData()));
    return InOrder(entries);
}

// ---- Room

bool Ledger::IsFree(Cell cell, ivec2 size, const std::optional<Entry>& lifted) const {
    // The upper bound is open: in a grid 5 wide, a card 2 wide fits at x = 3, since 3 + 2 isn't
    // greater than 5.
    ivec2 from(cell.x, cell.y), grid = cell.isInBackpack ? PlayerState::backpackSize : PlayerState::inventorySize;
    if (cell.x < 0 || cell.y < 0 || glm::any(glm::greaterThan(from + size, grid))) return false;
    return std::ranges::none_of(cards, [&](const Entry& other) {
        ivec2 at(other.cell.x, other.cell.y);
        // Two cards clash only if they overlap on both axes. One of 2x1 at 0,0 leaves 2,0 free,
        // since 2 isn't less than 0 + 2. An empty lifted equals no entry, so then every card
        // counts.
        return other != lifted && other.cell.isInBackpack == cell.isInBackpack &&
               glm::all(glm::lessThan(at, from + size)) && glm::all(glm::lessThan(from, at + other.card.Size()));
    });
}

// The inventory comes before the backpack, and each is searched column by column: 0,1 is tried
// before 1,0.
std::optional<Ledger::Cell> Ledger::RoomFor(ivec2 size) const {
    for (bool isInBackpack : {false, true})
        for (int x = 0; x < PlayerState::backpackSize.x; x++)
            for (int y = 0; y < PlayerState::backpackSize.y; y++)
                if (IsFree({isInBackpack, x, y}, size)) return Cell{isInBackpack, x, y};
    return std::nullopt;
}

// ---- Booking

void Ledger::Open(const PlayerStateData& hero) {
    // Replaces cards and gold, but leaves the waiting cards as they were.
    heroId = hero.id;
    cards = EntriesOf(hero);
    gold = hero.Gold;
}

void Ledger::CountGold() { gold = Hero().Gold; }

// Strikes out one card, even if several equal ones wait.
void Ledger::GiveUp(const Card& waitingCard) {
    auto found = std::ranges::find(waiting, waitingCard);
    if (found == waiting.end()) throw Wrong(waitingCard.Text() + " never waited for room");
    waiting.erase(found);
}

// Where the deed leaves the place of a card to the game, the ledger learns it from the live hero.
void Ledger::Book(const Deed& deed) {
    gold += deed.gold;
    if (deed.gone) std::erase(cards, *deed.gone);
    // Taken after the gone card is struck out, so a moved card isn't among those that left, but
    // its new place is among the arrived.
    auto live = Live(), arrived = Except(live, cards), left = Except(cards, live);
    // The entry is a copy on purpose: place passes an element of arrived, which is erased here.
    // That erasure also keeps a second equal card from claiming the same arrival.
    auto enter = [&](Entry entry) {
        if (!IsFree(entry.cell, entry.card.Size())) throw Wrong("there is no room for " + entry.Text());
        std::erase(arrived, entry);
        cards.insert(std::ranges::upper_bound(cards, entry), entry);
    };
    // A card without a given cell is looked for among the arrivals by what it is, not by where it
    // lies. If it isn't there, only a lack of room excuses it.
    auto place = [&](const Card& card) {
        auto found = std::ranges::find(arrived, card, &Entry::card);
        if (found != arrived.end()) enter(*found);
        else if (!RoomFor(card.Size())) waiting.push_back(card);
        else throw Wrong(card.Text() + " hasn't come to the hero, who" + Differences(cards, live));
    };
    // A moved card may push one other aside. Say A goes from 0,0 to 2,0, where B lay, and B lands
    // on 0,0: left holds just B at 2,0. B is struck out before A enters, or its cell would count
    // as taken, and then finds its new place among the arrivals.
    bool isSwap = deed.gone && deed.come == deed.gone->card && left.size() == 1;
    if (isSwap) std::erase(cards, left[0]);
    if (deed.to) enter({*deed.to, *deed.come});
    else if (deed.come) place(*deed.come);
    if (isSwap) place(left[0].card);
    // Whatever else the game has changed, beyond the deed, comes out here.
    Compare("the live hero", live);
}

void Ledger::AuditBattle(const Entries& fighting) const {
    for (auto& entry : Except(fighting, cards))
        if (!Summons(entry.card)) throw Wrong("the hero fights with " + entry.Text());
    // Cards in the backpack don't fight, so their absence is no fault.
    for (auto& entry : Except(cards, fighting))
        if (!entry.cell.isInBackpack && !Summons(entry.card)) throw Wrong("the hero fights without " + entry.Text());
}

void Ledger::BookBattle(const Entries& left, std::optional<Card> won) {
    // The loop runs over a list of its own, so cards can be erased from the books meanwhile.
    for (auto& was : Except(cards, left)) {
        if (was.cell.isInBackpack) continue;
        // Matched by cell, since uses and metadata may have changed in battle.
        auto is = std::ranges::find(left, was.cell, &Entry::cell);
        bool isUsed =
            ItemManager::GetClone(was.card.id)->isConsumable() && (is == left.end() || is->card.uses > was.card.uses);
        // With the perk, a card used twice may come back with 0 uses, which the test above
        // wouldn't accept. The player state is checked before Hero() is asked.
        bool isRefilled = is != left.end() && is->card.id == was.card.id && is->card.uses == 0 && Game().playerState &&
                          Hero().baseStats.HasUnlimitedConsumablesPerk();
        if (!isUsed && !isRefilled && !Summons(was.card)) throw Wrong("the battle has changed " + was.Text());
        auto entry = std::ranges::find(cards, was);
        if (is == left.end()) cards.erase(entry);
        else entry->card = {was.card.id, is->card.uses, is->card.metadata, was.card.isStartingCard};
    }
    Book({.come = won});
    CountGold();
}

// ---- Auditing

void Ledger::Compare(const std::string& where, const Entries& found) const {
    // Order counts here too, so found must be sorted like the books.
    if (found != cards) throw Wrong(where + Differences(cards, found));
}

void Ledger::Audit() const {
    Compare("the live hero", Live());
    if (Hero().Gold != gold) throw Wrong("the hero has " + NumberText(Hero().Gold) + " gold for " + NumberText(gold));
    AuditSaved();
    AuditScreen();
}

void Ledger::AuditSaved() const {
    auto audit = [&](const std::string& where, const PlayerStateData& hero) {
        Compare(where, EntriesOf(hero));
        if (hero.Gold != gold) throw Wrong(where + " has " + NumberText(hero.Gold) + " gold for " + NumberText(gold));
    };
    PlayerStateData last;
    FromSaveText(Preferences::GetText(SaveManager::CHARACTER_SAVE_PATH), last);
    // The character save may hold another hero, and is then passed over; the account must always
    // have this one.
    if (last.id == heroId) audit("the saved hero", last);

    GameState account;
    FromSaveText(Preferences::GetText(SaveManager::GAME_SAVE_PATH), account);
    auto heroes = account.HeroesUnderWay();
    auto kept = std::ranges::find(heroes, heroId, [](auto* hero) { return (*hero)->id; });
    if (kept == heroes.end()) throw Wrong("the saved account has lost the hero");
    // Three steps: from the iterator to the pointer, to the handle it points at, to the hero.
    audit("the hero of the saved account", ***kept);
}

void Ledger::AuditScreen() const {
    // A card still held by the hand belongs to no grid, so this must not run in the middle of a
    // drag.
    if (auto* hand = InventoryManagement::Instance())
        if (auto* card = hand->GetObject().GetInChildren<Item>()) throw Wrong(Card::Of(*card).Text() + " floats");
    for (auto* view : Scenes::FindAll<HeroCards>()) {
        if (auto* backpack = dynamic_cast<MapInventory*>(view); backpack && !backpack->IsOpen) continue;
        auto shown = Shown(*view->mainInventory, false);
        // No new sort is needed: both parts are sorted, and inventory entries come before those of
        // the backpack.
        std::ranges::copy(Shown(*view->backpackInventory, true), std::back_inserter(shown));
        Compare(NumberedPath(view->GetObject()), shown);
        for (auto* grid : {view->mainInventory.Get(), view->backpackInventory.Get()})
            for (auto* card : grid->Items()) AuditLooks(*card, *grid);
    }
}
