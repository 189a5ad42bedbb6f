// What one card more, one perk more or a pet is worth: by how many points it changes the share of battles won. Heroes
// whom it suits are taken out of whole runs by a careful player, and each of them fights the same foes with and without
// it, by the same seeds. The foes are made so tough that he wins every other time: who always wins has nothing to gain.
//
// ONLY="chilli bomb,splash" measures those with such a name, CLASS=BARD with heroes of one class; BATTLES=8000 is
// more exact, SEED=5000 takes other runs.
#include <cstdlib>
#include <iomanip>
#include <iostream>
#include <set>
#include <sstream>

#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/pet_scriptable.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/encounter_data.h"
#include "benchmark.h"
#include "classes/class_scriptable.h"
#include "core/asset_data_manager.h"
#include "core/game_manager.h"
#include "core/player_state.h"
#include "core/save_manager.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/battle_power_up.h"
#include "perks/powerups/perk.h"
#include "played_runs.h"
#include "support/automatic_run.h"

namespace {

// Their runs are long, bring all kinds of decks, and end by foes of all kinds.
constexpr const char* lands[]{"Patch_Hard", "Kitchen_Hard", "Loft_Hard"};

using Hero = std::shared_ptr<PlayerState>;

struct Exam {
    Hero hero;
    std::shared_ptr<EncounterData> foes;
    float toughness = 2;
    std::map<std::string, std::vector<bool>> known; // how heroes did who are compared with again and again
};

// By a quarter. More cards a turn instead would make more of all that counts hits.
Shared<Perk> HitsHarder() {
    auto curse = AssetDataManager::Instance()->AllModifiersByID().at(5012);
    return dynamic_cast<const BattleModifier&>(*curse).perksToApplyToEnemies[0];
}

std::shared_ptr<EncounterData> CopyOf(const EncounterData& encounter, float toughness) {
    auto copy = std::make_shared<EncounterData>(encounter);
    for (auto& foe : copy->EnemyBrainInstance) {
        foe = std::make_shared<EnemyAIBase>(*foe);
        auto& stats = *(foe->baseStats = std::make_shared<CharacterStats>(foe->baseStats->Clone()));
        stats.BaseMaxHp = std::nearbyint(stats.BaseMaxHp * toughness);
        stats.CurrentHP = stats.MaxHP();
        for (float harder = 1.25f; harder * harder < toughness; harder *= 1.25f) stats.AddPerk(HitsHarder());
    }
    return copy;
}

bool Wins(const Exam& exam, const Hero& hero, int seed) {
    auto foes = CopyOf(*exam.foes, exam.toughness);
    foes->Seed = seed;
    Game().saveManager->playerStateData = hero->record; // his gold counts
    bool won = AutomaticBattle::Play(foes, hero, seed, true).won;
    Game().saveManager->playerStateData = nullptr;
    return won;
}

// Until the hero wins every other battle.
void FindToughness(Exam& exam) {
    float step = 1.5f;
    for (int seed = 0; seed < 12; seed++, step = 1 + (step - 1) * 0.8f)
        exam.toughness *= Wins(exam, exam.hero, seed) ? step : 1 / step;
}

std::vector<Exam> MakeExams() {
    int seed = FromEnvironment("SEED", 1);
    auto* only = std::getenv("CLASS");
    int runs = FromEnvironment("RUNS", only ? 96 : 24); // of each class; with fewer, the choice of heroes decides
    std::vector<Exam> exams;
    for (auto& [heroClass, definition] : Game().DeravClasses()) {
        if (only ? NameOf(heroClass) != only : heroClass == PlayerClass::WARRIOR_TUTORIAL) continue;
        for (int run = 0; run < runs; run++) {
            auto* land = lands[size_t(run) % std::size(lands)];
            BuyAllBefore(land);
            auto remember = [&](const PlayerState& hero, const EncounterData& foes) {
                bool isHard = std::ranges::any_of(foes.EnemyBrainInstance,
                                                  [](auto& foe) { return foe->enemyType >= EnemyType::Elite; });
                if (!isHard) return;
                exams.push_back({PlayerState::CloneFrom(hero), CopyOf(foes, 1)});
                exams.back().hero->baseStats.CurrentHP = hero.baseStats.MaxHP();
                exams.back().hero->hasResurrected = true;
            };
            AutomaticRun::Play(land, heroClass, std::to_string(seed++), AutomaticRun::Player::Careful, remember);
        }
    }
    for (auto& exam : exams) FindToughness(exam);
    return exams;
}

// ---- Heroes with and without it

// His cards lie in the order of their worth. Who has no room packs anew, so that he misses as little as possible.
void Give(PlayerState& hero, const ItemScriptable& card) {
    if (auto place = hero.currentInventory->FirstFreePlace(card.size)) return hero.AddItem(card, *place, true);
    auto before = std::make_shared<ItemData>();
    before->OverrideState(*hero.currentInventory);
    ItemData best;
    size_t most = 0;
    for (float x = 0; x + card.size.x <= PlayerState::inventorySize.x; x++)
        for (float y = 0; y + card.size.y <= PlayerState::inventorySize.y; y++) {
            hero.currentInventory->Init(PlayerState::inventorySize, {});
            hero.AddItem(card, vec2(x, y), true);
            size_t kept = 1;
            for (size_t i = 0; i < before->itemData.size(); i++) {
                auto& each = before->itemData[i];
                auto place = hero.currentInventory->FirstFreePlace(each.itemInfo->size);
                if (!place) continue;
                kept += before->itemData.size() - i;
                hero.currentInventory->AddItem(ItemSerializableData::Create(*place, each.id),
                                               before->FindState(each.slot));
            }
            if (kept > most) best.OverrideState(*hero.currentInventory), most = kept;
        }
    hero.currentInventory->OverrideState(best);
}

void LeaveACellFree(PlayerState& hero) {
    auto& grid = *hero.currentInventory;
    while (!grid.FirstFreePlace(vec2(1))) grid.RemoveItem(vec2(grid.itemData.back().slot));
}

// Draws the colours that it asks for.
bool Suits(const ItemScriptable& card, const PlayerState& hero) {
    auto& deck = hero.baseStats.EnergyDeckStored;
    return std::ranges::all_of(*card.cost, [&](auto colour) {
        return colour == EnergyType::WhiteEnergy || std::ranges::count(deck, colour) * 4 >= long(deck.size());
    });
}

struct Candidate {
    std::string name, kind;
    float least, most;                                // that it should be worth
    std::function<bool(const PlayerState&)> suits;    // or not measured with this hero
    std::function<std::string(PlayerState&)> prepare; // both; answers by what name the one without it is known
    std::function<void(PlayerState&)> give;
};

struct Worth {
    double points = 0, noise = 0;
    int heroes = 0;
};

Worth Measure(std::vector<Exam>& exams, const Candidate& candidate) {
    std::vector<Exam*> suited;
    for (auto& exam : exams)
        if (candidate.suits(*exam.hero)) suited.push_back(&exam);
    if (suited.empty()) return {};
    int each = FromEnvironment("BATTLES", 2400) / int(suited.size()) + 1;
    double sum = 0, squares = 0;
    for (auto* exam : suited) {
        auto without = PlayerState::CloneFrom(*exam->hero);
        auto& known = exam->known[candidate.prepare(*without)];
        auto with = PlayerState::CloneFrom(*without);
        candidate.give(*with);
        with->baseStats.CurrentHP = with->baseStats.MaxHP();
        for (int seed = 0; seed < each; seed++) {
            if (int(known.size()) <= seed) known.push_back(Wins(*exam, without, 100 + seed));
            int change = Wins(*exam, with, 100 + seed) - known[size_t(seed)];
            sum += change, squares += change * change;
        }
    }
    double count = double(each) * double(suited.size()), mean = sum / count;
    return {100 * mean, 100 * std::sqrt((squares / count - mean * mean) / count), int(suited.size())};
}

bool IsAskedFor(std::string name) {
    auto* only = std::getenv("ONLY");
    if (!only) return true;
    std::istringstream names(only);
    auto lower = [](std::string& text) { std::ranges::transform(text, text.begin(), ::tolower); };
    lower(name);
    for (std::string part; std::getline(names, part, ',');)
        if (lower(part); name.find(part) != name.npos) return true;
    return false;
}

// Answers how many miss their aim by more than chance explains.
double MeasureAll(const std::function<std::vector<Candidate>()>& find) {
    RunningGame game;
    game.RunFrames(60);
    ClearTheTitleAway();
    auto candidates = find();
    auto exams = MakeExams();
    int missed = 0;
    for (auto& candidate : candidates) {
        auto worth = Measure(exams, candidate);
        bool isLow = worth.points + worth.noise < candidate.least;
        bool isHigh = worth.points - worth.noise > candidate.most;
        bool tells = worth.heroes >= 100; // fewer come out of a handful of runs
        missed += tells && (isLow || isHigh);
        auto* verdict = !tells ? ", too few to tell" : isLow ? "  too little" : isHigh ? "  too much" : "";
        std::cout << "  " << std::left << std::setw(26) << candidate.name << std::setw(12) << candidate.kind
                  << std::right << std::showpos << std::fixed << std::setprecision(1) << std::setw(7) << worth.points
                  << std::noshowpos << " +-" << std::setw(4) << worth.noise << std::setw(5) << worth.heroes << " heroes"
                  << verdict << std::endl;
    }
    return missed;
}

// ---- Cards

std::vector<Candidate> Cards() {
    constexpr float aims[][2]{{0, 6}, {2, 9}, {4, 13}, {8, 17}, {12, 20}}; // by rarity
    const std::set outsideOfBattles{281, 282}; // the guest books pay in later battles, by whom they invite
    std::vector<Candidate> cards;
    for (auto& [id, card] : ItemManager::AllItemsByID()) {
        if (outsideOfBattles.contains(id)) continue;
        if (!card->ShowsInBestiary || card->cost->empty() || !IsAskedFor(card->LocalizedName())) continue;
        auto [least, most] = aims[size_t(card->rarity)];
        auto leaveACell = [](PlayerState& hero) { // large cards cost him others
            LeaveACellFree(hero);
            return "a free cell";
        };
        cards.push_back({card->LocalizedName(), std::string(NameOf(card->rarity)), least, most,
                         [card](auto& hero) { return Suits(*card, hero); }, leaveACell,
                         [card](auto& hero) { Give(hero, *card); }});
    }
    return cards;
}

// ---- Perks

// Up to two more cards that it has to do with.
void TakeCardsFor(const Perk& perk, PlayerState& hero) {
    for (int i = 0; i < 2; i++) {
        const ItemScriptable* best = nullptr;
        float most = perk.GetDynamicSum(hero);
        for (auto& [id, card] : ItemManager::AllItemsByID()) {
            if (!card->ShowsInBestiary || card->cost->empty() || card->rarity > Rarity::RARE || card->isConsumable() ||
                card->size != vec2(1) || !Suits(*card, hero))
                continue;
            auto trying = PlayerState::CloneFrom(hero);
            Give(*trying, *card);
            if (float sum = perk.GetDynamicSum(*trying); sum > most) best = card.get(), most = sum;
        }
        if (!best) return;
        Give(hero, *best);
    }
}

std::vector<Candidate> Perks() {
    const std::set outsideOfBattles{CharacterStats::guardianAngelPerk,
                                    170070}; // a spare life, and consumables refilled
    std::vector<Candidate> perks;
    for (auto& perk : AssetDataManager::Instance()->AllPerks) {
        bool fights = std::ranges::any_of(perk->allPowerUps, [](auto& powerUp) {
            return powerUp->type() != PowerUpType::MAP && powerUp->type() != PowerUpType::INSTANT;
        });
        bool isOffered = perk->forEveryClass || !perk->classes.empty();
        if (!fights || !isOffered || outsideOfBattles.contains(perk->ID) || !IsAskedFor(perk->Title.Text())) continue;
        auto suits = [perk](auto& hero) {
            return perk->IsOfferedTo(hero.currentClassData()->Class) && !hero.baseStats.HasPerk(perk->ID);
        };
        auto prepare = [perk](PlayerState& hero) {
            TakeCardsFor(*perk, hero);
            std::string cards = "perk";
            for (auto& card : hero.currentInventory->itemData) cards += " " + std::to_string(card.id);
            return cards;
        };
        auto give = [perk](PlayerState& hero) {
            hero.baseStats.AddPerk(perk);
            hero.InitEnergyDeck();
        };
        float most = 12 + 2 * float(perk->MinimunLevel);
        perks.push_back(
            {perk->Title.Text(), "level " + std::to_string(perk->MinimunLevel), 2, most, suits, prepare, give});
    }
    return perks;
}

// ---- Pets

std::vector<Candidate> Pets() {
    std::vector<Candidate> pets;
    for (auto& pet : AssetDataManager::Instance()->AllPets) {
        if (!IsAskedFor(pet->localizedName.Text())) continue;
        auto leaveAtHome = [](PlayerState& hero) { // whoever came along
            auto cards = hero.currentInventory->itemData;
            for (auto& card : cards)
                if (AssetDataManager::Instance()->AllPetsByItemID().contains(card.id))
                    hero.currentInventory->RemoveItem(vec2(card.slot));
            LeaveACellFree(hero);
            return "a free cell, no pet";
        };
        pets.push_back({pet->localizedName.Text(), "pet", 15, 30, [](auto&) { return true; }, leaveAtHome,
                        [pet](auto& hero) { Give(hero, *pet->petItem); }});
    }
    return pets;
}

const Benchmark pets{"pets that are worth too little or too much", "", AtMost(0), [] { return MeasureAll(Pets); }};
const Benchmark cards{"cards that are worth too little or too much", "", AtMost(10), [] { return MeasureAll(Cards); }};
const Benchmark perks{"perks that are worth too little or too much", "", AtMost(5), [] { return MeasureAll(Perks); }};

} // namespace
