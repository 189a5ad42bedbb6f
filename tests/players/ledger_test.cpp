// A walk with a ledger: in every kind of run, by touch, through every place where a card changes hands. After each
// step the cards and what each remembers are the same on the screen, in the live hero and in the saved one, and have
// changed only as the deed says.
//
// WALKS=50 in the environment walks by so many seeds, SEED=7 names the first one.
#include <cstdlib>

#include "app/base_pop_up.h"
#include "arena/arena_manager.h"
#include "arena/arena_shop_main_ui.h"
#include "battle/combatants/enemy.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/enemy_battle_manager.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/random_extensions.h"
#include "engine/storage/preferences.h"
#include "events/event_popup.h"
#include "events/map_event_asset.h"
#include "items/inventory.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "perks/powerups/perk.h"
#include "players/card_handler.h"
#include "players/journey.h"

namespace {

class LedgerWalk : public JourneyTest {
protected:
    using Wrong = Ledger::Wrong;
    using Card = Ledger::Card;

    LedgerWalk() {
        handler.killGame = [this] { KillAndComeBack(); };
        finger.avoids = [](const Object& button) {
            auto dialog = Finger::DialogName();
            return dialog == "EncounterPopup" ? button.name != "Fight"
                                              : dialog == "ChestPopup" && button.name != "Open";
        };
    }

    // ---- The walks

    // He follows the road, and between its tiles he seeks out every place.
    void WalkOverTheMap() {
        SetOut();
        bool toTheBrim = OneIn(3);
        Pack(toTheBrim, OneIn(2));
        SeekOutEveryVenue();
        KillAndComeBack();
        PlayUntilAtRest();
    }

    void SeekOutEveryVenue() {
        using enum Venue;
        std::vector venues{Backpack, Shop, Anvil, Smith, Trunk, Chest, Victory, Scavenger, NoRoom};
        if (IsHost()) venues.push_back(Guests);
        for (int visits = 0; !venues.empty(); visits++) {
            if (visits == 200) throw Wrong("no card ever changes hands in " + std::string(NameOf(venues[0])));
            if (OneIn(2)) Visit(Backpack); // where what he has done elsewhere must be seen
            if (OneIn(3) && HasRoadAhead()) FollowTheRoad();
            Visit(GetRandom(finger.chance, venues));
            std::erase_if(venues, [&](Venue venue) { return handler.served.contains(venue); });
        }
    }

    // Nothing is given to him here: he shops and fights until he has bought, sold and upgraded, and the run has ended.
    void WalkThroughTheArena() {
        auto hasDoneAll = [&] {
            return handler.served.contains(Venue::ArenaShop) && handler.answered.contains("ConfirmSellItemPopup") &&
                   handler.answered.contains("ConfirmArenaUpgradePopup");
        };
        for (int runs = 0; !hasDoneAll(); runs++) {
            if (runs == 5) throw Wrong("he never comes to buy, sell and upgrade");
            SetOut();
            while (ArenaManager::HasStateData()) {
                for (int deeds = 4 + finger.chance.Next(10); deeds > 0 || Finger::Dialog(); deeds--) Step();
                FightInTheArena();
            }
            Touch("ArenaEndPopup/Panel/Bottom/Continue");
        }
    }

    // No card changes hands in a riddle: each try begins with the same ones, and the story's hero keeps his.
    void WalkThroughTheDojo() {
        SetOut();
        Pack(OneIn(2), false);
        auto heroClass = "ChallengeClassItem#" + std::to_string(1 + finger.chance.Next(8));
        std::optional<Ledger::Entries> dealt;
        for (int tries = 0; tries < 3; tries++) {
            Visit(Venue::Backpack);
            KillGame();
            for (auto* name : {"Modes/Dojo", heroClass.c_str(), "ChallengeItem#1/Open/Play"})
                if (!TryToTouch(name)) Touch("ChallengeItem#1/Open/Again");
            if (dealt.value_or(Fighting()) != Fighting()) throw Wrong("the riddle begins with other cards");
            dealt = Fighting();
            while (finger.PlayEnergy() && finger.WaitUntil(Finger::IsAwaited) && IsFighting()) ledger.AuditSaved();
            if (IsFighting() && tries > 0) tries == 1 ? finger.FellHero() : finger.FellFoes();
            finger.Settle();
            ledger.AuditSaved();
            KillAndComeBack();
            PlayUntilAtRest();
        }
    }

    void SetOut() {
        JourneyTest::SetOut();
        ledger.Open(Record());
        if (kind == RunKind::Arena) handler.Audit();
        else PlayUntilAtRest();
    }
    static bool IsHost() { return Record().Class == "NECROMANCER"; }

    // What a long run would have left him is written into his save: gold, much life, perks that change what he is
    // offered, and equal cards in different states.
    void Pack(bool toTheBrim, bool asScavenger) {
        auto& hero = Record();
        hero.Gold = 2000;
        hero.currentStats.CurrentHP = hero.currentStats.BaseMaxHp = 500;
        for (auto [name, isWanted] : {std::pair{"Perks/Scavenger", asScavenger}, {"Perks/Greedy", OneIn(2)}}) {
            int perk = Definitions::Find<Perk>(name)->ID;
            std::erase(hero.CurrentPerks, perk);
            if (isWanted) hero.CurrentPerks.push_back(perk);
        }
        auto idOf = [](const char* name) { return Definitions::Find<ItemScriptable>(name)->ItemID; };
        int cube = idOf("Items/Household/sugar_cube");
        const Card spares[]{{cube, 1},
                            Invitation("MossSnail"),
                            {cube, 0},
                            Invitation("PantryAnt"),
                            {idOf("Items/Household/roller_skate")},
                            {idOf("Items/Warrior/butter_knife")}};
        ledger.Open(hero);
        for (size_t i = 0; toTheBrim ? ledger.RoomFor({1, 1}).has_value() : i < std::size(spares); i++) {
            auto& card = spares[i % std::size(spares)];
            auto cell = ledger.RoomFor(card.Size());
            if (!cell) continue;
            vec2 slot(cell->x, cell->y);
            auto& states = hero.itemPersistantData;
            states.insert(cell->isInBackpack ? states.end() : states.begin() + std::ssize(hero.Inventory),
                          {slot, 0, card.uses, card.metadata});
            (cell->isInBackpack ? hero.backPack : hero.Inventory).push_back({.slot = slot, .id = card.id});
            ledger.Open(hero);
        }
        Preferences::SetText(SaveManager::CHARACTER_SAVE_PATH, ToSaveText(hero));
        Preferences::SetText(SaveManager::GAME_SAVE_PATH, ToSaveText(Account()));
        KillAndComeBack();
        PlayUntilAtRest();
    }
    static Shared<EnemyAIBase> Foe(const std::string& name) {
        return Definitions::Find<EnemyAIBase>("Enemies/" + name);
    }
    static Card Invitation(const std::string& name) {
        int id = AssetDataManager::Instance()->GetNecronomiconItemByEnemy(*Foe(name))->ItemID;
        return {id, 0, ToSaveText(NecronomiconCapturedSoulData{id, 0, Foe(name)->enemyID, "Ruins_Easy", 0})};
    }

    // ---- On the map

    bool HasRoadAhead() {
        auto* next = finger.NextTile();
        return next && !(Map::Instance()->currentMap->BossMap && dynamic_cast<DoorMapTile*>(next));
    }
    void FollowTheRoad() {
        finger.WalkOn();
        PlayUntilAtRest();
    }

    // No road has all places, so the one that he looks for turns up on the tile where he stands.
    void Visit(Venue venue) {
        using enum Venue;
        if (venue == Backpack) {
            Touch("Safe/Backpack/Button");
            return PlayUntilAtRest();
        }
        bool isScavenger = Hero().baseStats.HasScavengerPerk();
        if (venue == NoRoom && ledger.RoomFor({1, 1})) Pack(true, isScavenger);
        if (venue == (isScavenger ? Victory : Scavenger)) Pack(false, !isScavenger);
        auto hasUpgrade = [](auto& entry) { return bool(ItemManager::GetClone(entry.card.id)->Upgrade); };
        if ((venue == Anvil || venue == Smith) && std::ranges::none_of(ledger.Cards(), hasUpgrade))
            Pack(false, isScavenger);
        auto hasPrice = [](auto& entry) { return !entry.card.isStartingCard; };
        if (venue == Trunk && std::ranges::none_of(ledger.Cards(), hasPrice)) Pack(false, isScavenger);
        while (Map::Instance()->currentPlayerTile->isOcupated) FollowTheRoad();

        Ref<MapTile> tile = Map::Instance()->currentPlayerTile;
        tile->SetSeed(finger.chance.Next());
        auto lay = [&](MapTileType type, const std::string& dialog) {
            if (tile) tile->type = type, tile->popupName = dialog;
        };
        if (venue == Shop || venue == Anvil) {
            Hero().ShopData.reset(); // with new goods
            Hero().FilledShops = {};
            lay(MapTileType::CUSTOM, "ShopPopup");
        } else if (venue == Chest || (venue == NoRoom && OneIn(2))) lay(MapTileType::CUSTOM, "ChestPopup");
        else if (venue == Trunk || venue == Smith) {
            auto* name = venue == Trunk ? "MapEvents/Story/HungryTrunk" : "MapEvents/Story/HingeSmith";
            tile->currentEvent = Copy(*Definitions::Find<MapEventAsset>(name));
            lay(MapTileType::EVENT, tile->currentEvent->EventPopupTemplate);
        } else {
            tile->currentEnemy = {Foe("MossSnail"), Foe("PantryAnt"), Foe("Earwig")};
            lay(MapTileType::ENCOUNTER, "EncounterPopup");
        }
        finger.WalkTo(*tile);
        finger.Settle();
        if (venue == Anvil) Touch("AnvilTab");
        if (venue == Smith) finger.Tap(*Finger::Controls(&Finger::Dialog()->GetObject()).at(0)); // pays him
        ledger.CountGold();
        PlayUntilAtRest();
        lay(MapTileType::NONE, "");
    }

    void PlayUntilAtRest() {
        finger.Settle();
        handler.Audit();
        for (int steps = 0; !Map::Instance() || Finger::Dialog() || CardHandler::IsAtCards(); steps++) {
            if (steps == 1000) throw Wrong("he never gets back to the map");
            Step();
        }
        handler.ForgetOffers();
        finger.HealHero();
    }

    void Step() {
        if (CardHandler::IsAtCards()) handler.DoSomething();
        else if (Finger::Dialog()) Answer();
        else Fight();
        finger.Settle();
        handler.Audit();
    }

    // An event may give him a card, and shows it then. No other dialog touches his cards.
    void Answer() {
        bool isEvent = dynamic_cast<EventPopup*>(Finger::Dialog());
        finger.Answer();
        finger.Settle();
        if (isEvent) handler.BookEvent();
        if (kind == RunKind::Tutorial && IsFighting() && !HasWeapon()) { // the pupil is given one for his battle
            Game().SavePlayerState();
            finger.Wait(0.1f);
            ledger.Open(Record());
        }
        ledger.CountGold();
    }
    bool HasWeapon() const {
        auto hits = [](const ItemAction& action) { return action.Damage() != 0; };
        return std::ranges::any_of(ledger.Cards(), [&](auto& entry) {
            auto item = ItemManager::GetClone(entry.card.id);
            return !entry.cell.isInBackpack && std::ranges::any_of(item->baseStats.actions, hits);
        });
    }

    // ---- In battle

    static bool IsFighting() {
        auto* battle = BattleManager::Instance();
        return battle && battle->GetOutcome() == BattleManager::Outcome::None;
    }
    static Ledger::Entries Fighting() { return Ledger::Shown(*BattleManager::Instance()->Player->inventory, false); }

    // A battle that is left counts for nothing; one that is won, with what it has used up and what it brings.
    void Fight() {
        ledger.AuditBattle(Fighting());
        if (OneIn(2)) finger.PlayTurn();
        finger.Settle();
        if (IsFighting() && OneIn(10)) return KillAndComeBack();
        while (IsFighting()) {
            if (Finger::Dialog()) finger.Answer();
            else {
                if (IsHost()) InviteFoes();
                finger.FellFoes();
            }
            finger.Settle();
        }
        auto& won = BattleManager::Instance()->rewards.rewardItem;
        ledger.BookBattle(Fighting(), won ? std::optional(Card{won->ItemID}) : std::nullopt);
        if (won) handler.served.insert(Venue::Victory);
        if (OneIn(8)) KillAndComeBack();
    }

    // As if they fell to the Guest Book. Mostly one is left out, who brings a card.
    void InviteFoes() {
        auto guestBook = Definitions::Find<ItemScriptable>("Items/Necromancer/guest_book")->Clone();
        auto* book = Item::Make(*guestBook, nullptr, false);
        book->SetupItem(guestBook, nullptr, nullptr, nullptr, {}, false);
        auto foes = BattleManager::Instance()->enemyBattleManager->EnemiesAlive();
        for (size_t i = OneIn(3) ? 0 : 1; i < foes.size(); i++) foes[i]->OnKilledByItem.Raise(foes[i], book);
        book->GetObject().Destroy();
    }

    // It is watched for a while, then decided by chance.
    void FightInTheArena() {
        handler.ForgetOffers();
        int round = ArenaManager::ArenaState().arenaLevel;
        finger.Tap("Ways/Fight");
        finger.WaitUntil([&] { return IsFighting() || (Finger::Dialog() && finger.Tap("Yes")); });
        if (!finger.WaitUntil(IsFighting)) throw Wrong("the fight doesn't begin");
        ledger.AuditBattle(Fighting());
        finger.WaitUntil([] { return !IsFighting(); }, float(2 + finger.chance.Next(8)));
        Ledger::Entries left;
        auto isBooked = [&] {
            left = Fighting();
            return ArenaManager::ArenaState().arenaLevel > round;
        };
        while (!finger.WaitUntil(isBooked, 2))
            if (IsFighting()) OneIn(3) ? finger.FellHero() : finger.FellFoes();
        if (ArenaManager::ArenaState().hasCheated) throw Wrong("he is called a cheat");
        ledger.BookBattle(left, std::nullopt);
        finger.Wait(0.02f); // a frame is written when it ends
        if (OneIn(6)) KillAndComeBack();
        finger.Settle();
        if (ArenaManager::HasStateData()) handler.Audit();
    }

    Ledger ledger;
    CardHandler handler{finger, ledger};
};

TEST_P(LedgerWalk, LosesAndDoublesNothing) {
    try {
        if (kind == RunKind::Arena) WalkThroughTheArena();
        else if (kind == RunKind::Challenge) WalkThroughTheDojo();
        else WalkOverTheMap();
    } catch (const std::exception& wrong) {
        if (std::getenv("SHOT")) Shot(std::getenv("SHOT"));
        FAIL() << wrong.what() << "\nafter\n" << finger.Story();
    }
}

INSTANTIATE_TEST_SUITE_P(Players, LedgerWalk, testing::ValuesIn(Journey::All("WALKS")),
                         [](auto& walk) { return walk.param.name + std::to_string(walk.param.seed); });

} // namespace
