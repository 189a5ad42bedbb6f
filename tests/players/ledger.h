// The cards that a hero must have, by a player's own account of what he has done with them.
//
//     ledger.Book({.gone = sold, .gold = 12});
//     ledger.Audit(); // the screen, the live hero and the saved one
//
// Where the game says otherwise, Wrong is thrown.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/math.h"

class BackpackInventory;
class Item;
class PlayerStateData;

class Ledger {
public:
    struct Wrong : std::runtime_error {
        using runtime_error::runtime_error;
    };

    // With all that it remembers.
    struct Card {
        int id = 0;
        int uses = 0; // spent
        std::string metadata;
        bool isStartingCard = false; // nobody buys it

        static Card Of(const Item& shown);
        ivec2 Size() const;
        Card Better() const; // as new, for the same guest
        std::string Text() const;
        auto operator<=>(const Card&) const = default;
    };
    struct Cell {
        bool isInBackpack = false;
        int x = 0, y = 0;
        auto operator<=>(const Cell&) const = default;
    };
    struct Entry {
        Cell cell; // the upper left one
        Card card;

        std::string Text() const;
        auto operator<=>(const Entry&) const = default;
    };
    using Entries = std::vector<Entry>; // sorted

    // A card that is moved both goes and comes; only then another one may make way for it.
    struct Deed {
        std::optional<Entry> gone;
        std::optional<Card> come;
        std::optional<Cell> to; // none: wherever there is room, and without room it waits
        float gold = 0;
    };

    static Entries Live();
    static Entries Shown(const BackpackInventory& grid, bool isBackpack);

    void Open(const PlayerStateData& hero);                        // with what his record holds
    void Book(const Deed& deed);                                   // that was done a moment ago
    void BookBattle(const Entries& left, std::optional<Card> won); // what is left of the cards that fought
    void CountGold();                                              // after whatever earns or costs gold without a card
    void GiveUp(const Card& waitingCard);

    void Audit() const;
    void AuditSaved() const;
    void AuditBattle(const Entries& fighting) const; // before the hero's first move

    const Entries& Cards() const { return cards; }
    const std::vector<Card>& Waiting() const { return waiting; } // his own, but without room so far
    bool IsFree(Cell cell, ivec2 size, const std::optional<Entry>& lifted = {}) const;
    std::optional<Cell> RoomFor(ivec2 size) const;

    static std::string Text(const std::vector<Card>& some);

private:
    void AuditScreen() const;
    void Compare(const std::string& where, const Entries& found) const;

    std::string heroId;
    Entries cards;
    std::vector<Card> waiting;
    float gold = 0;
};
