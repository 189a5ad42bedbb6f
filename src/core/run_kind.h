// The kinds of run, and what sets them apart. A hero's record says by its marks which one it is on:
//
//     if (Hero().Rules().mayRise) ...
//
// A new kind is a row in run_kind.cpp.
#pragma once

#include <memory>
#include <string>

class PlayerStateData;
using HeroRecord = std::shared_ptr<PlayerStateData>;

enum class RunKind { Story, Tutorial, Tower, Daily, Custom, Arena, Challenge };

// The mode that the player comes back from: the city opens its panel or its dialog again.
enum class GameModeFrom { Arena, DailyRun, ClassChallenge, Tower, Story };

// What keeps a battle from going on for ever.
enum class LongBattle { GoesOn, EverybodyTires, EnemiesGrow };

struct RunRules {
    RunKind kind;
    const char* eventName; // for those who count runs
    GameModeFrom cameFrom; // where the city leads back to
    bool hasMap;           // it goes from tile to tile; else it is one battle, or one after the other
    bool mayRise;          // who falls is asked once whether to get up again
    bool countsForStory;   // lands that are won, champions, quests about them
    bool sameForEverybody; // nothing that an account has or lacks decides what is met
    bool isSaved;          // a riddle leaves no trace: whatever is saved meanwhile is the run before it
    bool fightsFresh;      // a battle leaves no marks: no wounds, no charge of the skill, no guests won or lost
    bool hasEnergyBonus;   // the energies in the deck strengthen the cards of the hero's side
    LongBattle longBattle;

    void (*keep)(const HeroRecord& hero);   // where the account finds the run again
    void (*forget)(const HeroRecord& hero); // it has ended, or was given up
};
