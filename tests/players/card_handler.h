// Somebody who does with cards whatever a finger can, wherever they change hands, and writes each deed into a ledger.
#pragma once

#include <functional>
#include <map>
#include <set>

#include "engine/object.h"
#include "players/ledger.h"

class Finger;
class HeroCards;

// Where cards change hands. The smith's anvil is the free one; the scavenger chooses among what foes have dropped.
enum class Venue { Backpack, Shop, Anvil, Smith, Trunk, Chest, Victory, Scavenger, NoRoom, Guests, ArenaShop };
REFLECT_ENUM(Venue, Backpack, Shop, Anvil, Smith, Trunk, Chest, Victory, Scavenger, NoRoom, Guests, ArenaShop)

class CardHandler {
public:
    CardHandler(Finger& finger, Ledger& ledger) : finger(finger), ledger(ledger) {}

    std::function<void()> killGame; // and come back to the run
    std::set<Venue> served;         // where he has done what the place is there for
    std::set<std::string> answered; // the questions about a card that he has said yes to

    static bool IsAtCards(); // they lie in front

    void DoSomething();  // one deed there; sooner or later he leaves, except for the arena's shop
    void BookEvent();    // what its decision has brought: gold, and the card that is shown now
    void Audit();        // the ledger, and that what is on offer is what he has left there
    void ForgetOffers(); // the next ones are others. Throws where he has lost some

private:
    using Card = Ledger::Card;
    using Cell = Ledger::Cell;

    // What lies in front.
    struct Table {
        Venue venue;
        Ref<Object> root;
        Ref<HeroCards> own; // none: the hero's cards aren't seen

        std::vector<Item*> OwnCards() const; // that are in reach
        std::vector<Item*> Offers() const;
        BackpackInventory* Grid(bool backpack) const; // none while it is on the other tab
    };
    static std::optional<Table> InFront();

    // The card in his hand.
    struct Held {
        Card card;
        std::optional<Ledger::Entry> home; // none: it is on offer
        int price = 0;
        ivec2 grip{0}; // the cell of it that he holds
    };
    struct Aim {
        std::optional<Cell> cell;
        bool isVague = false; // on an edge: it may land on a cell
    };

    std::optional<Held> PickUp(const Table& table, Item& card);
    void Carry(const Table& table, Item& card);
    Aim MoveSomewhere(const Table& table, const Held& held);
    Aim MoveToCell(const Table& table, const Held& held);
    void BookDrop(const Table& table, const Held& held, const Aim& aim);
    void AnswerQuestion(const Table& table, const Held& held);
    void BookTaken(const Table& table, const Card& offer);
    void Upgrade(const Table& table, const Object& button);
    void PressSomething(const Table& table);
    void Leave(const Table& table);
    static Object* WayOut(const Table& table);

    void KillGame();
    void Hurry(const Table& table);
    void GrabAtOnce(const Table& table);
    bool OneIn(int times);

    Finger& finger;
    Ledger& ledger;
    std::map<Venue, std::vector<Card>> offered; // sorted
    std::optional<Card> onAnvil;
    Ref<Object> lastGift; // its dialog, which may stay open below others
};
