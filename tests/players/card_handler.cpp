/*
 * Plays the hero's cards at random through touches and keeps a ledger of what each touch should
 * have changed. A step finds the table in front, then carries a card, presses a button, upgrades
 * or leaves, and books the expected result. Audit compares the ledger and the remembered offers
 * with what the game shows, and throws Wrong where they differ. Audit has to see a table before a
 * card is taken from it, because that first look records the offers. Some deeds are cut short by
 * killing the game or by grabbing another card at once.
 */
#include "players/card_handler.h"

#include <algorithm>

#include "app/popup_manager.h"
#include "arena/arena_shop_main_ui.h"
#include "core/current_run.h"
#include "core/random_extensions.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/script/names.h"
#include "engine/ui/button.h"
#include "events/anvil.h"
#include "events/item_question_popup.h"
#include "items/backpack_inventory.h"
#include "items/inventory_management.h"
#include "items/inventory_slot.h"
#include "items/item_scriptable.h"
#include "items/map_inventory.h"
#include "support/finger.h"

namespace {

using Wrong = Ledger::Wrong;

// Keyed by the name of the dialog's root object. ShopPopup is looked at more closely in InFront,
// where it becomes the anvil if it shows the hero's own cards.
const std::map<std::string, Venue> venuesByDialog{
    {"ShopPopup", Venue::Shop},
    {"UpgradePopup", Venue::Smith},
    {"UpgradePopup No Ignore", Venue::Smith},
    {"GreedyChestEventPopup", Venue::Trunk},
    {"PickRewardPopup", Venue::Chest},
    {"PickItemPopup", Venue::Scavenger},
    {"NoSpacePopup", Venue::NoRoom},
    {"NecronomiconCapturedSoulsPopup", Venue::Guests},
};

// Accepts null, so the result of a search can be passed straight in. A usable button that the
// finger can't reach doesn't count as lit.
bool IsLit(const Object* button) { return button && button->Get<Button>()->IsUsable() && Finger::Reach(*button); }

// A missing label counts as 0, which means no gold changes hands. Text that doesn't begin with a
// number makes std::stof throw.
float NumberOn(std::string_view label, const Object& below) {
    auto* shown = Finger::Find(label, &below);
    return shown ? std::stof(ShownText(*shown)) : 0;
}

vec2 MiddleOfCell(const BackpackInventory& grid, ivec2 cell) {
    return Finger::MiddleOf(grid.GetInventorySlot(cell)->GetObject());
}

} // namespace

// ---- What lies in front

std::optional<CardHandler::Table> CardHandler::InFront() {
    // The order decides which table wins: a question hides them all, an open backpack lies above
    // any other dialog, and a dialog lies above the arena's shop.
    auto* dialog = Finger::Dialog();
    if (dynamic_cast<QuestionPopup*>(dialog)) return std::nullopt;
    if (auto* backpack = MapInventory::Instance(); backpack && backpack->IsOpen)
        return Table{Venue::Backpack, &backpack->GetObject(), backpack};
    auto* arena = ArenaShopMainUI::Instance();
    auto* root = dialog ? &dialog->GetObject() : arena ? &arena->GetObject() : nullptr;
    if (!root) return std::nullopt;
    auto* own = root->GetInChildren<HeroCards>();
    if (!dialog) return Table{Venue::ArenaShop, root, own};
    auto known = venuesByDialog.find(root->name);
    if (known != venuesByDialog.end())
        return Table{known->second == Venue::Shop && own ? Venue::Anvil : known->second, root, own};
    // A dialog that isn't listed may be ignored only while it shows none of his cards; otherwise
    // cards could change hands unbooked.
    if (own) throw Wrong("the walk doesn't know what becomes of cards in " + root->name);
    return std::nullopt;
}

bool CardHandler::IsAtCards() { return InFront().has_value(); }

std::vector<Item*> CardHandler::Table::OwnCards() const {
    auto cards = own ? own->GetObject().GetAllInChildren<Item>() : std::vector<Item*>();
    // Cards that the finger can't reach are dropped, so the choice falls only on cards that can be
    // picked up now.
    std::erase_if(cards, [](auto* card) { return !Finger::Reach(card->GetObject()); });
    return cards;
}

std::vector<Item*> CardHandler::Table::Offers() const {
    auto cards = root->GetAllInChildren<Item>();
    // What lies in his own grids or on the anvil is already his. Unlike OwnCards, this doesn't ask
    // whether a card can be reached, so covered offers are still audited.
    std::erase_if(cards, [](Item* card) {
        return card->GetObject().GetInParents<HeroCards>() || card->GetObject().GetInParents<Anvil>();
    });
    return cards;
}

// Null when the table has no cards of his own, and also when the grid exists but its tab isn't
// open.
BackpackInventory* CardHandler::Table::Grid(bool backpack) const {
    auto* grid = !own ? nullptr : backpack ? own->backpackInventory.Get() : own->mainInventory.Get();
    return grid && grid->GetObject().IsActiveInTree() ? grid : nullptr;
}

// ---- Auditing

void CardHandler::Audit() {
    ledger.Audit();
    auto table = InFront();
    if (!table) return;
    // The open backpack covers this dialog, so a single control found in it is already an error.
    if (auto* hidden = table->venue == Venue::Backpack ? Finger::Dialog() : nullptr)
        for (auto* control : Finger::Controls(&hidden->GetObject()))
            throw Wrong(NumberedPath(*control) + " takes touches behind the backpack");

    std::vector<Card> offers;
    for (auto* card : table->Offers()) offers.push_back(Card::Of(*card));
    // Sorted so that the order on screen doesn't matter when the lists are compared.
    std::ranges::sort(offers);
    if (table->venue == Venue::NoRoom) {
        // The single card on show must be one that the ledger has waiting for room. Nothing is
        // recorded in offered for this venue.
        if (offers.size() == 1 && std::ranges::count(ledger.Waiting(), offers[0])) return;
        throw Wrong("room is asked for" + Ledger::Text(offers) + "\nbut there waits" + Ledger::Text(ledger.Waiting()));
    }
    // The first look at a venue records its offers; later looks compare with that record. If a
    // chest first shows A, B and C and B is taken, BookTaken leaves A and C, and the dialog must
    // show just those.
    auto& due = offered.try_emplace(table->venue, offers).first->second;
    if (offers != due) throw Wrong("on offer is" + Ledger::Text(offers) + "\nbut he has left" + Ledger::Text(due));
}

void CardHandler::ForgetOffers() {
    // These three must be settled by taking or leaving before the record is dropped. Offers of
    // other venues may be left over.
    for (auto venue : {Venue::Chest, Venue::Scavenger, Venue::Guests})
        if (!offered[venue].empty()) throw Wrong("he is never asked again about" + Ledger::Text(offered[venue]));
    if (!ledger.Waiting().empty()) throw Wrong("he is never asked for room for" + Ledger::Text(ledger.Waiting()));
    offered.clear();
}

// ---- Deeds

bool CardHandler::OneIn(int times) { return finger.chance.Next(times) == 0; }

void CardHandler::DoSomething() {
    // Needs a table in front, so IsAtCards must have been true just before.
    auto table = *InFront();
    auto* upgrade = table.root->GetInChildren<Anvil>() ? Finger::Find("Upgrade", table.root.Get()) : nullptr;
    // With a lit upgrade button, five steps in six go to the anvil, half of them to upgrade and
    // half to press something. The sixth falls through to the usual choices.
    if (IsLit(upgrade) && !OneIn(6)) return OneIn(2) ? Upgrade(table, *upgrade) : PressSomething(table);
    if (OneIn(table.venue == Venue::Shop ? 3 : 6)) return PressSomething(table);
    if (OneIn(10) && WayOut(table)) return Leave(table);
    auto own = table.OwnCards(), offers = table.Offers();
    // Offers are chosen if he has no reachable cards, or half the time if there are both; an empty
    // list of offers is never preferred to his own cards.
    auto& cards = own.empty() || (!offers.empty() && OneIn(2)) ? offers : own;
    if (!cards.empty()) Carry(table, *GetRandom(finger.chance, cards));
}

// By any of its cells. None: it is too dear.
std::optional<CardHandler::Held> CardHandler::PickUp(const Table& table, Item& card) {
    Held held{Card::Of(card), {}, card.Price()};
    // A card outside a grid keeps the grip at cell 0, 0.
    if (card.inventory) held.grip = GetRandom(finger.chance, card.localSlotsPositions);
    Rect bounds = card.GetObject().GetRect()->WorldBounds();
    // Aims at the middle of the gripped cell. Rows count downwards while the bounds grow upwards,
    // so y is turned over: in a card 2 wide and 3 high, cell 1, 0 gives 0.75 across and 1 - 0.17 =
    // 0.83 up.
    vec2 share = (vec2(held.grip) + 0.5f) / card.itemInfo->size;
    vec2 point = bounds.min + vec2(share.x, 1 - share.y) * bounds.Size();
    if (card.GetObject().GetInParents<HeroCards>()) {
        bool isInBackpack = card.inventory == table.own->backpackInventory;
        // Only his own cards have a home, and the rest of the code tells them from offers by that.
        // It is read before the press, while the card still lies there.
        held.home = {{isInBackpack, int(card.slotPosition.x), int(card.slotPosition.y)}, held.card};
    }
    finger.Tell("picks up " + (held.home ? held.home->Text() : "the offer " + held.card.Text()) + " in " +
                std::string(NameOf(table.venue)));
    finger.Press(point);
    if (InventoryManagement::IsCardHeld()) return held;
    // The finger is down although no card came with it, so it must be lifted before the next deed.
    finger.Release();
    return std::nullopt;
}

void CardHandler::Carry(const Table& table, Item& card) {
    auto name = Card::Of(card).Text();
    bool isTooDear = float(card.Price()) > Hero().Gold;
    auto held = PickUp(table, card);
    // Wrong in both directions: a card in hand that costs more than his gold, or an affordable one
    // that stays where it is.
    if (held.has_value() == isTooDear) throw Wrong(name + (held ? " can't be paid" : " can't be picked up"));
    if (!held) return;
    auto aim = MoveSomewhere(table, *held);
    // Kills the game with the card still in hand. Nothing has been booked, so the ledger stays as
    // it was before the pick-up.
    if (OneIn(60)) return KillGame();
    finger.Release();
    // The drop either opens a question, and then the answer decides what is booked, or has its
    // effect at once.
    if (dynamic_cast<ItemQuestionPopup*>(Finger::Dialog())) AnswerQuestion(table, *held);
    else BookDrop(table, *held, aim);
}

// Says where the card may land: a cell if the finger is over a grid, vague near an edge, and
// neither where a drop by itself must not move it into a cell.
CardHandler::Aim CardHandler::MoveSomewhere(const Table& table, const Held& held) {
    auto moveTo = [&](const Object& object, vec2 point) {
        finger.Tell("  holds it over " + NumberedPath(object));
        finger.MoveTo(point);
    };
    if (OneIn(8)) { // an edge of the screen, of a grid or of a cell
        auto cells = table.root->GetAllInChildren<InventorySlot>();
        auto* near = cells.empty() || OneIn(4) ? table.root.Get() : &GetRandom(finger.chance, cells)->GetObject();
        Rect bounds = near->GetRect()->WorldBounds();
        vec2 corner = OneIn(2) ? bounds.min - 2.f : bounds.max + 2.f;
        // Two units outside a corner or the middle of a side, but kept at least one unit inside
        // the screen. Which cell takes a card there can't be foretold, hence the vague aim.
        moveTo(*near, glm::clamp(OneIn(2) ? corner : vec2(corner.x, bounds.Center().y), vec2(1), Screen::Size() - 1.f));
        return {.isVague = true};
    }
    if (auto* tab = Finger::Find(OneIn(2) ? "ItemsTab" : "BackpackTab", table.root.Get()); tab && OneIn(8)) {
        moveTo(*tab, Finger::MiddleOf(*tab));
        return {};
    }
    // The slime's mouth, a counter, the anvil, or the frame around his own cards.
    auto places = table.root->GetAllInChildren<CardPlace>();
    // Grids are left to MoveToCell, which knows the exact cell and can book it.
    std::erase_if(places, [](auto* place) { return dynamic_cast<BackpackInventory*>(place); });
    // Offers in the arena's shop go to his grids whenever he has any there, and not to another
    // place.
    bool isForSale = table.venue == Venue::ArenaShop && !held.home;
    if (table.own && (places.empty() || isForSale || OneIn(2))) return MoveToCell(table, held);
    if (places.empty()) return {};
    auto& place = GetRandom(finger.chance, places)->GetObject();
    // For the frame around his own cards the finger goes to the backpack's tab, and to the middle
    // only if that tab isn't found.
    auto* frame = table.own && &place == &table.own->GetObject() ? Finger::Find("BackpackTab", &place) : nullptr;
    moveTo(place, Finger::MiddleOf(frame ? *frame : place));
    // Upgrade needs this later to tell which card in the ledger was improved.
    if (place.Get<Anvil>()) onAnvil = held.card;
    return {};
}

// Of either grid, over its tab if need be. He likes to change two equal cards for each other.
CardHandler::Aim CardHandler::MoveToCell(const Table& table, const Held& held) {
    Cell cell{OneIn(table.venue == Venue::ArenaShop ? 3 : 2)};
    auto sizeOf = [](bool isBackpack) {
        return ivec2(isBackpack ? PlayerState::backpackSize : PlayerState::inventorySize);
    };
    cell.x = finger.chance.Next(sizeOf(cell.isInBackpack).x);
    cell.y = finger.chance.Next(sizeOf(cell.isInBackpack).y);
    // Draws again for each card with the same id that differs otherwise, so the last one to win
    // gives the target.
    for (auto& other : ledger.Cards())
        if (held.home && other.card.id == held.card.id && other.card != held.card && OneIn(2)) cell = other.cell;
    if (auto room = ledger.RoomFor(held.card.Size()); room && !held.home && OneIn(3)) cell = *room;

    // The wanted grid may be hidden. Holding the card over its tab must open it before there is a
    // cell to aim at.
    if (!table.Grid(cell.isInBackpack)) {
        finger.MoveTo(
            Finger::MiddleOf(*Finger::Find(cell.isInBackpack ? "BackpackTab" : "ItemsTab", table.root.Get())));
        if (!finger.WaitUntil([&] { return table.Grid(cell.isInBackpack) != nullptr; }, 1))
            throw Wrong("the tab doesn't open under the card");
    }
    finger.MoveTo(MiddleOfCell(*table.Grid(cell.isInBackpack), {cell.x, cell.y}));
    ivec2 last = sizeOf(cell.isInBackpack) - held.card.Size(); // no card stands out of a grid
    // The finger holds the card by the grip, so the card's own corner lies that far up and to the
    // left. In a grid 5 wide, a card 2 wide has its last column at 3: finger at 4 with grip 0
    // becomes 3, finger at 0 with grip 1 becomes 0.
    cell.x = std::clamp(cell.x - held.grip.x, 0, last.x);
    cell.y = std::clamp(cell.y - held.grip.y, 0, last.y);
    finger.Tell("  holds it as " + Ledger::Entry{cell, held.card}.Text());
    return {cell};
}

// A card lands where it is dropped if there is room, may change places with another, and else goes home.
void CardHandler::BookDrop(const Table& table, const Held& held, const Aim& aim) {
    bool hasRoom = aim.cell && ledger.IsFree(*aim.cell, held.card.Size(), held.home);
    bool mayLand = aim.isVague || (aim.cell && held.home);
    // Without free room the live cards decide. An unchanged set means that the card went home, and
    // a changed one that it landed or swapped. An offer aimed at an occupied cell gets no such
    // choice and must change nothing.
    if (!hasRoom && (!mayLand || Ledger::Live() == ledger.Cards())) return ledger.Book({});
    ledger.Book({held.home, held.card, aim.cell, -float(held.price)});
    if (!held.home) BookTaken(table, held.card);
    else if (table.venue == Venue::Backpack) served.insert(table.venue);
    Hurry(table);
}

void CardHandler::AnswerQuestion(const Table& table, const Held& held) {
    finger.Settle();
    // While the question is open nothing may have changed yet, whatever the answer will be.
    ledger.Audit();
    auto& dialog = Finger::Dialog()->GetObject();
    auto question = dialog.name;
    // Read now, because the answer closes the dialog.
    float gold = NumberOn("Coins/Amount", dialog);
    if (OneIn(40)) return KillGame();
    bool yes = !OneIn(5) && IsLit(Finger::Find("Yes", &dialog));
    if (!finger.Tap(yes ? "Yes" : "No", &dialog)) throw Wrong(question + " can't be answered");
    // A refusal books nothing, so the next audit expects the cards and gold from before.
    if (!yes) return;

    if (question == "ConfirmDiscardPopup") ledger.Book({.gone = held.home});
    else if (question == "ConfirmSellItemPopup") {
        if (table.venue == Venue::Trunk && held.card.isStartingCard) throw Wrong("it pays for what he was given");
        ledger.Book({.gone = held.home, .gold = gold});
    } else if (question == "ConfirmPickItemPopup") ledger.Book({.come = held.card});
    else if (question == "ConfirmBuyPopup") ledger.Book({.come = held.card, .gold = -float(held.price)});
    else if (question == "ConfirmArenaUpgradePopup")
        ledger.Book({held.home, held.card.Better(), held.home->cell, gold});
    else throw Wrong("the walk doesn't know what " + question + " does");
    answered.insert(question);
    if (!held.home) BookTaken(table, held.card);
    else if (table.venue == Venue::Trunk) served.insert(table.venue);
    Hurry(table);
}

// Kept or swallowed. Of a chest only the greedy get more than one.
void CardHandler::BookTaken(const Table& table, const Card& offer) {
    served.insert(table.venue);
    if (table.venue == Venue::NoRoom) return ledger.GiveUp(offer);
    // Audit must have recorded this offer before. One entry is removed, so an equal second offer
    // stays due.
    auto& left = offered.at(table.venue);
    left.erase(std::ranges::find(left, offer));
    // The others are forfeited with the first choice, so they are no longer due.
    if (table.venue == Venue::Scavenger || (table.venue == Venue::Chest && !Hero().baseStats.HasGreedyPerk()))
        left.clear();
}

// Whenever the button is lit, the card that he has put on the anvil becomes better, wherever it lies by then.
void CardHandler::Upgrade(const Table& table, const Object& button) {
    // Read before the tap, which may change the label.
    float price = NumberOn("Price/Text", button);
    finger.Tap(button);
    auto live = Ledger::Live();
    // The ledger still has the state before the tap. Of several cards equal to the one on the
    // anvil, the improved one is the entry that the live cards lack.
    auto old = std::ranges::find_if(
        ledger.Cards(), [&](auto& entry) { return entry.card == onAnvil && !std::ranges::count(live, entry); });
    if (old == ledger.Cards().end()) throw Wrong("Upgrade is lit, and leaves the card on the anvil as it is");
    ledger.Book({.gone = *old, .come = old->card.Better(), .gold = -price});
    served.insert(table.venue);
    Hurry(table);
}

// Whatever leaves his cards alone.
void CardHandler::PressSomething(const Table& table) {
    std::vector<Object*> buttons;
    for (auto* name : {"ItemsTab", "BackpackTab", "ShopTab", "AnvilTab", "Reroll", "Buys/Offers", "Buys/Experience",
                       "Buys/Health", "Buys/Red", "Freeze"})
        if (auto* button = Finger::Find(name, table.root.Get()); IsLit(button)) buttons.push_back(button);
    // Searched on the whole screen, since this button doesn't belong to the table.
    if (auto* backpack = Finger::Find("Safe/Backpack/Button"); IsLit(backpack)) buttons.push_back(backpack);
    if (buttons.empty()) return;
    auto& button = *GetRandom(finger.chance, buttons);
    // These bring other offers, so the record is dropped and the next audit takes a new one.
    if (button.name == "Reroll" || button.name == "Offers") offered.erase(table.venue);
    // Asked before the tap, as the button may not outlast it. The price isn't worked out here, so
    // the ledger counts the gold afterwards.
    bool costsGold = button.Parent()->name == "Buys";
    finger.Tap(button);
    if (costsGold) ledger.CountGold();
}

// None where a card must be chosen.
Object* CardHandler::WayOut(const Table& table) {
    // The first name found wins. The trunk has none of these buttons to rely on, so its last
    // control serves instead.
    for (auto* name : {"Skip", "Swallow", "Done", "Close"})
        if (auto* button = Finger::Find(name, table.root.Get())) return button;
    return table.venue == Venue::Trunk ? Finger::Controls(table.root.Get()).back() : nullptr;
}

void CardHandler::Leave(const Table& table) {
    auto& button = *WayOut(table);
    // Some ways out pay gold, shown on the button; without a label it is 0. It has to be read
    // before the dialog goes.
    float gold = NumberOn("Coins/Text", button);
    if (table.venue == Venue::NoRoom) ledger.GiveUp(Card::Of(*table.Offers().at(0)));
    // What he leaves behind is no longer due, otherwise ForgetOffers would complain about it.
    offered[table.venue].clear();
    if (!finger.Tap(button)) throw Wrong(NumberedPath(button) + " is out of reach");
    if (table.venue == Venue::Trunk) BookEvent();
    else ledger.Book({.gold = gold});
    if (OneIn(2)) GrabAtOnce(table);
    // The root reads as null once the dialog is destroyed. The backpack is left out because it is
    // closed by a flag, not destroyed.
    if (table.venue != Venue::Backpack && !finger.WaitUntil([&] { return !table.root; }))
        throw Wrong("the dialog doesn't close");
}

void CardHandler::BookEvent() {
    std::optional<Card> given;
    auto* dialogs = PopupManager::Instance();
    for (auto* dialog : dialogs ? dialogs->AllActivePopups() : std::vector<BasePopUp*>()) {
        auto& shown = dialog->GetObject();
        bool waits = !shown.IsActive(); // until another result of the event has been read
        auto* card =
            shown.name == "RewardPopup" || shown.name == "NoSpacePopup" ? shown.GetInChildren<Item>(waits) : nullptr;
        // Remembers the dialog whose card was seen last, so a result that stays open isn't booked
        // a second time.
        if (card && !(std::exchange(lastGift, &shown) == &shown)) given = Card::Of(*card);
    }
    ledger.Book({.come = given});
    // The event may have changed his gold by an amount that isn't known here.
    ledger.CountGold();
}

// ---- Haste

// The arena's shop is filled anew at a start that finds a single offer, or none.
void CardHandler::KillGame() {
    // Two or more offers must come back unchanged after the restart, so their record stays. A
    // missing record counts as empty and is erased again.
    if (offered[Venue::ArenaShop].size() < 2) offered.erase(Venue::ArenaShop);
    killGame();
}

// In the moment after a card has changed hands.
void CardHandler::Hurry(const Table& table) {
    // When the last offer has gone the dialog may be about to close, so grabbing is likelier, one
    // in two instead of one in six. The backpack has no offers and would otherwise always count as
    // such a case.
    bool isLast = offered.contains(table.venue) && offered[table.venue].empty() && table.venue != Venue::Backpack;
    if (OneIn(10)) KillGame();
    else if (OneIn(isLast ? 2 : 6)) GrabAtOnce(table);
}

// He holds one of his cards while the dialog may close, then drops it where it was, or into whatever has come.
void CardHandler::GrabAtOnce(const Table& table) {
    // Nothing is booked in here, so whatever happens to the card, his cards must end up as the
    // ledger has them.
    std::vector<Item*> cards;
    // Waits briefly for a card within reach and gives up quietly if there is none.
    if (!finger.WaitUntil([&] { return !(cards = table.OwnCards()).empty(); }, 0.5f)) return;
    if (!PickUp(table, *GetRandom(finger.chance, cards))) return;
    vec2 home = Input::PointerPosition();
    // Out to the left edge at the same height, to hold the card there while the dialog has time to
    // close.
    finger.MoveTo({1, home.y});
    finger.Wait(2);
    auto next = InFront();
    // The backpack's object outlives its closing, so its flag is asked instead of the root.
    bool isGone = !table.root || (table.venue == Venue::Backpack && !MapInventory::Instance()->IsOpen);
    if (isGone && InventoryManagement::IsCardHeld()) throw Wrong("the card stays in his hand, and its grid is gone");
    // At the same table the card goes back to where it was picked up. If another table with an
    // open main grid has come, it is dropped over a cell there, and otherwise at the screen's
    // edge.
    if (next && next->root == table.root) finger.MoveTo(home);
    else if (auto* grid = next ? next->Grid(false) : nullptr) finger.MoveTo(MiddleOfCell(*grid, {2, 1}));
    finger.Release();
}
