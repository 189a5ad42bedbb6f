// Helpers for MapEventActions: the tile of the event, and changing the hero's health and gold there.
#pragma once

#include "app/popup_manager.h"
#include "core/asset_data_manager.h"
#include "core/current_run.h"
#include "map/map_tile.h"

class ItemScriptable;
class Perk;

namespace EventRun {

MapTile& Tile();
void Save();

float TowerSurcharge(float gold); // each time that the tower was climbed again it has become dearer
float GreedyExtra(float gold);    // what a greedy hero gets on top of an event's gold

// A part of the hero's life, whole. None of these save.
float LifeShare(float share);
void Heal(float amount, bool tellsAll = false); // quests hear of what was restored, or of all of it
void Hurt(float damage, const std::string& eventName);
void ShowLostLife(float amount);
// Shown as a reward, or hidden from lists of perks. Saves.
void AddPerk(const Shared<Perk>& perk, bool isReward, std::string_view source);

void OpenEvent(const MapEventAsset& next); // on the same tile

// Items that a chest or an event may give: all of one rarity, drawn by the chances of the map's level. Rarities of
// which there is only one item don't count while there are others.
std::vector<Shared<ItemScriptable>> DrawRarity(RewardListType type, SeededRandom& random);
void Acknowledge(const ItemScriptable& item, bool withFamily); // for the bestiary

// None where there are no dialogs.
template <class T> T* OpenDialog(std::string_view name) {
    auto* popups = PopupManager::Instance();
    return popups ? popups->OpenPopup<T>(name) : nullptr;
}

} // namespace EventRun
