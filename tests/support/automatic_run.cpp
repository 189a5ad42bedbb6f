/*
 * Plays whole runs without anybody at the screen and reports how far they came, what was fought
 * and what the hero fell to. Play sets up a new hero in a zone, Climb sends the latest tower
 * champion up; both then hand over to a RunPlayer. Its loop answers the popup that is open or, if
 * there is none, walks to the next goal. All decisions read the game's global state through Hero()
 * and Record(), so the run has to be set up first. A careful player goes by worth, the other
 * mostly by seeded chance.
 */
#include "support/automatic_run.h"

#include "app/popup_manager.h"
#include "app/scene_transition_manager.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/pet_scriptable.h"
#include "battle/combatants/turn_brains.h"
#include "battle/energy/energy_scriptable.h"
#include "battle/flow/automatic_battle.h"
#include "battle/flow/encounter_data.h"
#include "city/pets_manager.h"
#include "city/shrine.h"
#include "core/account.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "core/game_events.h"
#include "core/purse.h"
#include "core/random_extensions.h"
#include "core/save_manager.h"
#include "core/seed_manager.h"
#include "engine/frame.h"
#include "engine/random.h"
#include "engine/ui/button.h"
#include "engine/ui/toggle.h"
#include "events/map_event_button.h"
#include "events/shop_popup.h"
#include "items/backpack_inventory.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_passive.h"
#include "items/item_scriptable.h"
#include "map/map.h"
#include "modes/tower_map_popup.h"
#include "modes/tower_map_views.h"
#include "perks/dialogs/level_up_energy.h"
#include "perks/powerups/perk.h"
#include "perks/powerups/perk_view.h"
#include "run/owed_choices.h"
#include "run/run.h"
#include "zones/tower_manager.h"
#include "zones/zone_manager.h"

namespace {

// Keeps a run that gets nowhere from going on for ever. One that reaches it is reported as not
// ended.
constexpr int mostSteps = 3000;

// Good for one run: the result adds up over the battles and is never reset.
class RunPlayer : public Referable {
public:
    RunPlayer(AutomaticRun::Player player, int seed, AutomaticRun::Witness beforeBattle = {})
        : careful(player == AutomaticRun::Player::Careful), chance(seed), beforeBattle(std::move(beforeBattle)) {}

    AutomaticRun Play() {
        // Scenes don't change here: whoever plays lays the next map on the table.
        auto transitions = std::exchange(Game().sceneTrantitionManager, nullptr);
        // Has to listen before the first step, since the event is what tells whether the run was
        // won.
        Game().persistentEventSystem.AddEventListener(this, &RunPlayer::OnRunCompleted);
        // Starting from -1 makes the first round lay a map even at level 0.
        for (int level = -1, steps = 0; !IsOver() && steps < mostSteps; steps++) {
            if (level != Record().mapLevel) {
                level = result.mapLevel = Record().mapLevel;
                LayMap();
            }
            Step();
        }
        // Noted before FinishRun, which ends the run in any case and would hide that the steps ran
        // out.
        result.ended = IsOver();
        if (!result.ended) Game().FinishRun(false);
        ClearTable();
        Game().sceneTrantitionManager = transitions;
        return result;
    }

private:
    // Asked within a step too, because an answer or a battle can end the run, and the hero is gone
    // then.
    static bool IsOver() { return !Game().CurrentPlayerState() || !Game().playerState; }
    // The share of life left, which the choices below are measured by: 18 of 30 gives 0.6.
    static float Life() { return Hero().baseStats.CurrentHP / Hero().baseStats.MaxHP(); }
    static void Frames(int count) {
        // A whole second passes with each frame, so animations end after a few. The usual step
        // comes back right after, so that nothing outside these frames runs at this pace.
        auto usual = std::exchange(Clock::fixedStep, 1.f); // nobody watches what moves in small steps
        while (count-- > 0) Frame::Step(1);
        Clock::fixedStep = usual;
    }

    void OnRunCompleted(const ::OnRunCompleted& event) {
        result.won = event.won;
        // Fight names the enemies before it finishes the run, and that name stays. The hero's own
        // reason fills in for a fall outside battle.
        if (!event.won && result.fellTo.empty()) result.fellTo = Hero().DefeatedReason;
    }

    void LayMap() {
        ClearTable();
        // The marks are addresses of the old map's tiles. A tile of the new map could get the same
        // address and would then pass for visited.
        visited.clear();
        table = Object::Instantiate("Run/Table");
        Frames(1);
    }
    void ClearTable() {
        // There is no table yet when the first map is laid.
        if (table) table->Destroy();
        Frames(1);
    }

    void Step() {
        auto& popups = *PopupManager::Instance();
        // One answer a step, so that whatever it brings up is looked at afresh in the next one.
        if (auto* popup = popups.CurrentActivePopup()) Answer(*popup);
        else if (!popups.IsAnyPopupBeingClosed()) WalkOn(); // after one that closes, the next choice may be due
        if (!IsOver()) Frames(1);
    }

    // ---- on the map

    static bool HasElite(const MapTile& tile) {
        return std::ranges::any_of(tile.currentEnemy, [](auto& foe) { return foe->enemyType == EnemyType::Elite; });
    }

    int Worth(const MapTile& tile) const {
        auto& map = *::Map::Instance()->currentMap;
        // Zero means that a tile is no goal. The key stands above the door, and the door at 2
        // comes after nearly everything else, so a careful hero gathers first. It still beats a
        // fight he is too weak for: at 0.5 life a common foe is worth 1, and he leaves.
        if (&tile == map.keyMapTile) return Hero().hasKey ? 0 : 4;
        if (&tile == map.doorMapTiles[0]) return Hero().hasKey ? 2 : 0;
        switch (tile.type) {
        case MapTileType::NONE: return 0;
        case MapTileType::RESOURCE: return 9;
        case MapTileType::EVENT: return Life() > 0.5f ? 7 : 4;
        case MapTileType::ENCOUNTER: return Life() > (HasElite(tile) ? 0.75f : 0.55f) ? 5 : 1; // or walks around it
        case MapTileType::CUSTOM: break;
        }
        // Without the mark such a tile would keep its 8 after the visit and draw the hero back
        // again and again.
        if (visited.contains(&tile)) return 0; // a shop stays
        // Below 0.55 life nothing beats a rest. Otherwise its 3 keeps it for later, yet before the
        // door.
        if (tile.popupName == "RestPopup") return Life() < 0.55f ? 10 : 3;
        return 8;
    }

    void WalkOn() {
        auto* map = ::Map::Instance();
        std::vector<std::pair<int, MapTile*>> goals;
        for (auto* tile : map->currentMap->AllMapTiles()) {
            int worth = Worth(*tile);
            // The tile underfoot counts as reachable without asking for a way. For the others an
            // empty way means that they are cut off.
            if (worth == 0 || (tile != map->currentPlayerTile.Get() &&
                               map->currentMap->FindWay(*map->currentPlayerTile, *tile).empty()))
                continue;
            // For the careless player worth only sorts out what is no goal; the number drawn
            // decides among the rest.
            goals.emplace_back(careful ? worth : chance.Next(100), tile);
        }
        if (goals.empty()) throw std::runtime_error("there is no way on over " + Record().currentMapData);
        // Of equals the first in the map's order wins, so a careful run doesn't depend on chance
        // here.
        auto* goal =
            std::max_element(goals.begin(), goals.end(), [](auto& a, auto& b) { return a.first < b.first; })->second;
        // Marked on setting out, not on arrival.
        if (goal->type == MapTileType::CUSTOM) visited.insert(goal);
        // There is no step to take to the tile he stands on, so its event is started directly.
        if (map->currentPlayerTile == goal) map->CheckEventOnCurrentNode(*goal);
        else map->MoveTo(*goal);
    }

    // ---- up the clock

    static int Worth(const TowerMapNode& node) {
        using enum TowerNodeType;
        // A campfire leads below 0.65 life and falls to 2 above it. An elite gets its 6 only from
        // a nearly unhurt hero who has a modifier; otherwise it comes last with 1, behind even a
        // common fight.
        switch (node.NodeType) {
        case Campfire: return Life() < 0.65f ? 10 : 2;
        case Chest: return 9;
        case Shop: return Hero().Gold > 30 ? 8 : 3;
        case Event: return 7;
        case EncounterElite: return Life() > 0.9f && !Hero().AllModifiers.empty() ? 6 : 1;
        default: return Life() > 0.5f ? 5 : 4;
        }
    }

    void ClimbOn(const TowerMapPopup& popup) {
        result.mapLevel = TowerManager::Height();
        // There must be at least one way, as the best or a random one is taken without a check.
        auto ways = popup.Choices();
        auto* way = careful ? *std::ranges::max_element(ways, {}, [](auto* node) { return Worth(*node); })
                            : GetRandom(chance, ways);
        way->OnTappedHandler();
        Frames(2);
        // Laid here without waiting for the map level to change, which is what Play goes by. The
        // tap may also have ended the run, and then there is nothing to lay.
        if (!IsOver()) LayMap();
    }

    // ---- dialogs

    void Answer(BasePopUp& popup) {
        // The order matters: popups known by their type or name come first, and PressOn gets what
        // is left. An OptionPopup means a battle only if it carries an encounter; without one it
        // goes on down the list. The careless player has no rule for resting or events and ends up
        // at PressOn.
        auto& name = popup.GetObject().name;
        if (auto* tower = dynamic_cast<TowerMapPopup*>(&popup)) return ClimbOn(*tower);
        if (name == "EndlessRunPopup") return Press(popup, "Yes");
        auto* option = dynamic_cast<OptionPopup*>(&popup);
        if (option && option->data) return Fight(*option);
        if (name == "PickRewardPopup") return TakeCard(popup, Hero().PendingPickItemRewardOptions);
        if (name == "PickItemPopup") return TakeCard(popup, Hero().PendingBattleRewardsPickItemOptions);
        if (name == "NoSpacePopup") {
            // Gives up the card that waits first. If there are more, each needs an answer of its
            // own.
            Record().StopWaitingForRoom(Record().CardsWithoutRoom().at(0));
            return popup.CloseInstant();
        }
        if (name == "NecronomiconCapturedSoulsPopup") return TakeAlong(popup);
        if (name.starts_with("UpgradePopup")) return careful ? Upgrade(popup) : Press(popup, "Skip");
        if (auto* shop = dynamic_cast<ShopPopup*>(&popup)) return Buy(*shop);
        if (name == "RestPopup" && careful) return Press(popup, Life() < 0.8f ? "Rest" : "Eat");
        if (name == "TallyScreenPopup") return popup.CloseInstant();
        auto decisions = popup.GetObject().GetAllInChildren<MapEventButton>();
        if (!decisions.empty() && careful) return Decide(decisions);
        PressOn(popup);
    }

    static void Press(BasePopUp& popup, std::string_view button) {
        auto* object = popup.GetObject().FindBelow(button);
        auto* found = object ? object->Get<Button>() : nullptr;
        // A button that is missing or can't be used closes the popup, as the loop would otherwise
        // meet the same popup at every step.
        if (!found || !found->IsUsable()) return popup.CloseInstant();
        found->Click();
    }

    // Something of what is to be chosen first, then whatever leads on.
    void PressOn(BasePopUp& popup) {
        auto& object = popup.GetObject();
        std::vector<Toggle*> choices;
        bool chosen = false;
        for (auto* toggle : object.GetAllInChildren<Toggle>()) {
            // Only toggles that belong to a group are a choice between things.
            if (!toggle->IsUsable() || !toggle->Group()) continue;
            choices.push_back(toggle);
            chosen |= toggle->IsOn();
        }
        // Ends the step here: the button that confirms may become usable only after the choice,
        // and is looked for in the next step.
        if (!choices.empty() && !chosen) return Choose(choices)->SetOn(true);
        std::vector<Button*> buttons;
        for (auto* button : object.GetAllInChildren<Button>()) {
            auto& name = button->GetObject().name;
            // Both would lead away from a decision instead of through it.
            if (button->IsUsable() && name != "Back" && name != "Reroll") buttons.push_back(button);
        }
        if (buttons.empty()) {
            // Buttons may still be on their way, so it waits. The 21st time without one since the
            // last press closes the popup.
            if (++stuck > 20) popup.CloseInstant(); // nothing came of waiting
            return;
        }
        stuck = 0;
        (careful ? buttons[0] : GetRandom(chance, buttons))->Click();
    }

    Toggle* Choose(const std::vector<Toggle*>& choices) {
        if (!careful) return GetRandom(chance, choices);
        // If all are worth the same, as with choices of an unknown kind, the first is taken.
        return *std::max_element(choices.begin(), choices.end(),
                                 [](auto* a, auto* b) { return Worth(a->GetObject()) < Worth(b->GetObject()); });
    }
    // Perks that go with the cards, and energies that the cards ask for.
    static float Worth(const Object& choice) {
        // The toggle itself says nothing of its worth; the view it sits in knows the perk or the
        // energy.
        if (auto* view = choice.GetInParents<PerkView>()) return Worth(*view->Perk);
        if (auto* view = choice.GetInParents<LevelUpEnergy>()) return Need(view->EnergyScriptable->EnergyType);
        return 0;
    }
    // By what each has brought those whom it suits, as ./bench perks tells.
    static float Worth(const Perk& perk) {
        static const std::set<std::string_view> best{
            "AegisBloom",    "Armored",       "Breeze",    "BusyShell",  "DeepRoots",   "ExtraCup",
            "GuardianAngel", "InnerGlow",     "Juggler",   "LastDrop",   "LastSqueeze", "LidToss",
            "MopUp",         "Padded",        "PocketPin", "SharpEdge",  "SlowSimmer",  "SoupBones",
            "Stampede",      "StickyFingers", "Thirsty",   "WakeUpCall", "WarmingUp"},
            least{"BadBreath", "BottomlessJar", "Coupon",      "Encore",     "FlashPoint",
                  "Glazed",    "Greedy",        "GreenDye",    "HotHurry",   "Pickpocket",
                  "RedDye",    "Scavenger",     "SmithFavour", "SnackBreak", "WhiteWash"};
        // The cap keeps one perk that suits very well from outweighing everything. A sum of 3
        // counts as 2, which makes 4 for one of the best, 2 for an ordinary one and 1 for one of
        // the least. What doesn't suit at all stays at 0 on either list.
        float suits = std::min(perk.GetDynamicSum(Hero()), 2.f);
        return suits * (best.contains(perk.name) ? 2.f : least.contains(perk.name) ? 0.5f : 1.f);
    }
    static float Need(EnergyType colour) {
        // No colour can get above 1, so nothing beats white.
        if (colour == EnergyType::WhiteEnergy) return 1;
        auto& deck = Hero().baseStats.EnergyDeckStored;
        float asked = 0, slots = 0;
        for (auto& card : Hero().currentInventory->itemData)
            for (auto slot : *card.itemInfo->cost) slots++, asked += slot == colour;
        // The share of cost slots that ask for the colour, less its share of the deck. With 4 of
        // 10 slots and 1 of 5 energies that is 0.4 - 0.2 = 0.2; below zero the deck has more of it
        // than the cards ask for. Slots for other colours and white count in the total.
        return asked / std::max(slots, 1.f) - float(std::count(deck.begin(), deck.end(), colour)) / float(deck.size());
    }

    // The more a decision gives, and the less it hurts a hero who has little left.
    void Decide(const std::vector<MapEventButton*>& decisions) {
        std::vector<std::pair<float, Button*>> known;
        for (auto* decision : decisions) {
            auto* button = decision->GetObject().GetInChildren<Button>();
            if (!button || !button->IsUsable()) continue;
            float worth = 0;
            // A decision is worth the sum of its actions, so a gain can make up for a loss.
            for (auto& action : decision->Actions()) worth += action ? WorthOf(action->GetType().name) : 0;
            known.emplace_back(worth, button);
        }
        // Nothing is pressed as long as no decision can be; the next step asks again.
        if (known.empty()) return;
        std::max_element(known.begin(), known.end(), [](auto& a, auto& b) {
            return a.first < b.first;
        })->second->Click();
    }
    static float WorthOf(std::string_view action) {
        // The first part found in the name counts, so harm and costs stand before gains: a name
        // with both "Reduce" and "MaxHP" gives -3, not 3. Some weights move with life: damage
        // costs 2 at full life and 4 at half, while healing brings 0 and 2.5.
        struct {
            const char* part;
            float worth;
        } const table[]{{"Damage", -4 * (1.5f - Life())},
                        {"Reduce", -3},
                        {"Enemy", Life() > 0.7f ? 0.5f : -4.f},
                        {"Fight", Life() > 0.8f ? 0.5f : -5.f},
                        {"Modifier", -2},
                        {"Price", -0.5f},
                        {"Heal", 5 * (1 - Life())},
                        {"Upgrade", 4},
                        {"Perk", 4},
                        {"MaxHP", 3},
                        {"Item", 3},
                        {"Give", 2},
                        {"Reward", 2}};
        for (auto& [part, worth] : table)
            if (action.find(part) != action.npos) return worth;
        return 0;
    }

    // ---- cards

    void TakeCard(BasePopUp& popup, std::vector<int>& options) {
        // The cards are fetched before the options are cleared, because the list is the hero's own
        // and not a copy. Both kinds of player take the best card here.
        std::vector<std::shared_ptr<ItemScriptable>> cards;
        for (int id : options)
            if (auto card = ItemManager::GetClone(id)) cards.push_back(card);
        // The choice is settled before the popup closes, so that it is no longer pending when the
        // game next looks for one.
        options.clear();
        Hero().PendingPickItemReward = false;
        popup.CloseInstant();
        if (cards.empty()) return;
        Keep(**std::max_element(cards.begin(), cards.end(), [](auto& a, auto& b) { return Worth(*a) < Worth(*b); }));
    }

    // All who were trapped, as long as there is room for them.
    static void TakeAlong(BasePopUp& popup) {
        // The list is emptied before the cards are handed out, so no soul can be taken twice. Each
        // card carries its soul along as metadata.
        for (auto& soul : std::exchange(Hero().PendingNecronomiconTrappedSouls, {}))
            if (auto card = ItemManager::GetClone(soul.ItemID)) Hero().AddItem(*card, false, false, ToSaveText(soul));
        Game().SavePlayerState();
        popup.CloseInstant();
    }

    // By rarity and size, and how often the hero draws its colours. What asks for none works by itself.
    static float Worth(const ItemScriptable& card) {
        constexpr float byRarity[]{4, 4.8f, 5.7f, 6.8f, 8};
        // The last entry also serves for any rarity beyond the table.
        if (card.cost->empty()) return byRarity[std::min(size_t(card.rarity), std::size(byRarity) - 1)];
        auto& deck = Hero().baseStats.EnergyDeckStored;
        float fitting = 0, slots = float(std::max<size_t>(card.cost->size(), 1));
        // Each slot adds how well it can be filled, and the average scales the rarity. A card at
        // 4.8 that asks for red and white, with half the deck red, gets (0.5 + 0.2 + 0.8) / 2 =
        // 0.75 of it, so 3.6.
        for (auto colour : *card.cost)
            fitting += colour == EnergyType::WhiteEnergy
                           ? 0.8f
                           : float(std::count(deck.begin(), deck.end(), colour)) / float(deck.size()) + 0.2f;
        return byRarity[std::min(size_t(card.rarity), std::size(byRarity) - 1)] * fitting / slots;
    }

    void Keep(const ItemScriptable& card) {
        Hero().AddItem(card, false, false);
        Game().SavePlayerState();
    }

    // The better cards fight: first one that hits and one that guards, then the best of all, though each further shield
    // counts less. The others wait in the backpack.
    static void Rearrange() {
        // Holds copies, since the grids the cards come from are overwritten at the end.
        struct Owned {
            ItemSerializableData card;
            std::shared_ptr<PersistantItemData> state;
            float worth, damage = 0, shield = 0;
        };
        auto& hero = Hero();
        std::vector<Owned> left;
        for (auto* grid : {hero.currentInventory.get(), hero.currentBackpack.get()})
            for (auto& card : grid->itemData) {
                // The state is found by the card's old slot, so it has to be fetched before
                // anything moves.
                auto& owned = left.emplace_back(card, grid->FindState(card.slot), Worth(*card.itemInfo));
                for (auto& action : card.itemInfo->baseStats.actions)
                    owned.damage += action.DamageStat.Value(), owned.shield += action.ShieldStat.Value();
            }
        // Both grids are filled on the side and put in place together once every card has been
        // dealt with.
        auto fights = ItemData::CreateInstance(PlayerState::inventorySize, {});
        auto waits = ItemData::CreateInstance(PlayerState::backpackSize, {});
        bool hits = false;
        int guards = 0;
        while (!left.empty()) {
            // Ranked anew for each card, since every one placed can change what is still lacking.
            auto best = std::ranges::max_element(left, {}, [&](const Owned& each) -> float {
                auto& info = *each.card.itemInfo;
                bool lasts = !info.isConsumable(); // a long fight outlasts the others
                // The 1000 and 500 lift the first hitter and then the first guard above all plain
                // worths.
                if (!hits && lasts && each.damage > 0) return 1000 + each.worth * each.damage;
                if (guards == 0 && lasts && each.shield > 0) return 500 + each.worth * each.shield;
                // With two guards placed, a card that shields more than it hits counts 0.7 * 0.7 =
                // 0.49.
                float further = each.shield > each.damage ? std::pow(0.7f, float(guards)) : 1;
                // Large cards have to earn their room: at 2 by 2 a worth of 6 is divided by about
                // 1.52 and comes to some 3.96.
                return each.worth * further / std::pow(info.size.x * info.size.y, 0.3f);
            });
            for (auto* grid : {fights.get(), waits.get()})
                if (auto place = grid->FirstFreePlace(best->card.itemInfo->size)) {
                    grid->AddItem(ItemSerializableData::Create(*place, best->card.id), best->state);
                    // Only what fights counts. If the first hitter ends up in the backpack, the
                    // search for one goes on.
                    if (grid == fights.get()) hits |= best->damage > 0, guards += best->shield > 0;
                    break;
                }
            left.erase(best);
        }
        hero.currentInventory->OverrideState(*fights);
        hero.currentBackpack->OverrideState(*waits);
        Game().SavePlayerState();
    }

    // The hammer falls on the best card that can become a better one.
    void Upgrade(BasePopUp& popup) {
        auto& hero = Hero();
        // Points into the inventory, so it must not be used once the upgrade has changed that.
        const ItemSerializableData* best = nullptr;
        for (auto& card : hero.currentInventory->itemData)
            if (card.itemInfo->Upgrade && (!best || Worth(*card.itemInfo) > Worth(*best->itemInfo))) best = &card;
        if (!best) return Press(popup, "Skip");
        // The hero is upgraded directly and the popup then skipped, which saves finding the card
        // in its view.
        hero.UpgradeItem(*hero.currentInventory, best->slot, PlayerState::UpgradeGoes::ToFirstFreePlace);
        float gold = hero.Gold;
        Press(popup, "Skip");
        // Skipping adds gold, which would come on top of the upgrade. If nothing could be
        // upgraded, the gold stays.
        hero.Gold = gold; // who skips is paid
        Game().SavePlayerState();
    }

    // At most one card a visit, the best of those he can afford.
    void Buy(ShopPopup& shop) {
        const ItemScriptable* best = nullptr;
        for (auto* card : shop.Inventory->Items())
            if (float(card->itemInfo->goldCost()) <= Hero().Gold && (!best || Worth(*card->itemInfo) > Worth(*best)))
                best = card->itemInfo.get();
        // Paid first, and kept only if the payment went through. The shop closes last, as best
        // still points into its stock.
        if (best && Purse::OfRun().Pay({.gold = float(best->goldCost())})) Keep(*ItemManager::GetClone(best->ItemID));
        shop.CloseInstant();
    }

    // ---- battles

    void Fight(OptionPopup& popup) {
        // Held here because the popup it comes from is about to be closed.
        auto encounter = popup.data;
        Record().lastPopupOpened.reset();
        PopupManager::Instance()->CloseAllPopups(true); // as the change to the battle's scene does
        std::string enemies;
        auto strongest = EnemyType::Common;
        for (auto& enemy : encounter->EnemyBrainInstance) {
            // Two enemies read as "A+B", which also becomes the name of what the hero fell to.
            enemies += (enemies.empty() ? "" : "+") + enemy->enemyID;
            strongest = std::max(strongest, enemy->enemyType);
        }
        if (careful) Rearrange();
        Game().EncounterData = encounter;
        // Called after the cards are arranged, so the witness sees the hero as he goes into
        // battle. Life is measured only afterwards, so whatever the witness changes isn't counted
        // as lost in the fight.
        if (beforeBattle) beforeBattle(Hero(), *encounter);
        float before = Life();
        auto battle = AutomaticBattle::PlayNext(careful);
        result.battles++;
        result.turns += battle.rounds;
        // A win from 0.8 to 0.5 life costs 0.3; a defeat costs all of the 0.8.
        result.fights.push_back({enemies, strongest, battle.rounds, before - (battle.won ? Life() : 0), !battle.won});
        // A battle that finds no end is a defeat too, marked in the name. The name must be set
        // before FinishRun, or the listener would put the hero's own reason there.
        if (!battle.ended || !battle.won) {
            result.fellTo = enemies + (battle.ended ? "" : " (for ever)");
            return Game().FinishRun(false);
        }
        auto* map = ::Map::Instance();
        // The beaten enemies leave the tile, so it isn't chosen again. Then the choices that the
        // battle has earned come up as popups for the next steps.
        map->ClearCurrentTile();
        map->StartTask(OwedChoices::Ask(OwedChoices::When::OnMap));
    }

    const bool careful;
    SeededRandom chance; // of its own: the run's stay as they are
    // May be empty, as it is for a climb.
    const AutomaticRun::Witness beforeBattle;
    Ref<Object> table;
    std::set<const MapTile*> visited;
    int stuck = 0;
    AutomaticRun result;
};

// For skills that take energies: when the sorcerer lets go, and what the bard sings. In the long fights of the clock
// the sorcerer's ice before his other elements pays, and the bard's Serenade.
std::string HowToUseTheSkill(const PlayerStateData& hero, bool onTheClock) {
    // Goes into the hero's conditionJson as text. Classes without such a choice get an empty one.
    if (hero.Class == NameOf(PlayerClass::SORCERER)) {
        // Raising the others to 7 while blue stays at 5 lets blue go off first.
        int others = onTheClock ? 7 : 5;
        return ToSaveText(AutoBattleSorcererCondition{{
            {EnergyType::GreenEnergy, others},
            {EnergyType::BlueEnergy, 5},
            {EnergyType::RedEnergy, others},
            {EnergyType::WhiteEnergy, others},
        }});
    }
    if (hero.Class == NameOf(PlayerClass::BARD)) {
        constexpr int serenade = 3, lastThree = 4;
        bool isBeginner = hero.currentStats.SkillLevel <= 0; // who knows three songs
        AutoBattleBardCondition songs;
        // Fifty songs in advance: a beginner goes round 0, 1, 2, others sing 4, 5, 6 in turn, or
        // only 3 on the clock.
        for (int i = 0; i < 50; i++)
            songs.songsIndex.push_back(isBeginner ? i % 3 : onTheClock ? serenade : lastThree + i % 3);
        return ToSaveText(songs);
    }
    return "";
}

void TakePetAlong(PlayerStateData& hero) {
    std::vector<Shared<PetScriptable>> tamed;
    for (auto& pet : AssetDataManager::Instance()->AllPets)
        if (PetsManager::Instance()->IsPetUnlocked(*pet)) tamed.push_back(pet);
    if (tamed.empty()) return;
    // Drawn from the Chance that Play has just seeded, so the same seed and the same tamed pets
    // give the same companion.
    auto& pet = tamed[size_t(Chance::Range(0, int(tamed.size())))];
    hero.AddItem(*pet->petItem, {.metadata = ToSaveText(PetItemData())});
}

} // namespace

AutomaticRun AutomaticRun::Play(const std::string& zone, PlayerClass heroClass, const std::string& seed, Player player,
                                Witness beforeBattle) {
    auto definition = ZoneManager::Instance()->GetZoneByName(zone);
    if (!definition) throw std::runtime_error("there is no zone " + zone);
    // Comes before the hero is made and the pet drawn, so that both already follow the seed.
    Chance::Seed(SeedManager::ConvertSeedToEightDigitInt(seed));
    auto record = Shrine::CreateNewDeravData(*Game().GetDeravClass(heroClass));
    if (player == Player::Careful) {
        TakePetAlong(*record);
        record->AutoClassSkillData.conditionJson = HowToUseTheSkill(*record, false);
    }
    record->zoneLevel = zone;
    record->GameSeed = seed;
    record->playerTileIndex = -1;
    record->hasResurrected = true; // nobody is there to say that a fallen hero shall get up
    // The run's seeds are set before the first map is asked for.
    SeedManager::Instance()->StartNewRun(seed);
    record->currentMapData = Map::GetMapDefinition(*definition, 0, {});
    // The record is complete by now; from here on the game works with it.
    Game().saveManager->InitBaseState(record);
    Game().SetupState(record);
    // The player's own chance starts from the same seed, so his random choices can be repeated as
    // well.
    return RunPlayer(player, SeedManager::ConvertSeedToEightDigitInt(seed), std::move(beforeBattle)).Play();
}

AutomaticRun AutomaticRun::Climb(const std::string& zone, Player player) {
    // There must be a tower state already; the last one is climbed.
    auto champion = Account().AllTowerStates.back().Champion;
    if (player == Player::Careful) champion->AutoClassSkillData.conditionJson = HowToUseTheSkill(*champion, true);
    // Starting a run would change the scene. The manager is put back at once, as RunPlayer sets it
    // aside again by itself.
    auto transitions = std::exchange(Game().sceneTrantitionManager, nullptr);
    Run::Start(champion, ZoneManager::Instance()->GetZoneByName(zone));
    Game().sceneTrantitionManager = transitions;
    return RunPlayer(player, SeedManager::ConvertSeedToEightDigitInt(champion->GameSeed)).Play();
}
