/*
 * Registers the resource types for reflection and keeps amounts of them in lists keyed by
 * definition name. A definition asks the current run or the account for its amount; ResourcesData
 * answers through Entry, which makes a missing entry at zero, so even a query can lengthen the
 * list. ResourcesManager loads the definitions and hands them out by that same name.
 */
#include "core/account.h"
#include "core/game_manager.h"
#include "core/quest_events.h"
#include "core/resources_manager.h"

REFLECTION_TYPE(ResourceDefinition, Definition, resourceType, image, imageTint, resourceName, mapTileParticle,
                showInTally, showInTown, sellValue)
REFLECTION_TYPE(RefinedResourceDefinition, ResourceDefinition)
REFLECTION(ResourceRequirement, void, resourceDefinition, quantity)

float ResourceDefinition::PlayerStateAmount() const {
    auto& hero = Game().CurrentPlayerState();
    return hero ? hero->resources.GetAmount(*this) : 0;
}
float ResourceDefinition::GameStateAmount() const { return Account().resources.GetAmount(*this); }
bool RefinedResourceDefinition::Unlocked() const { return TownHall().isRefineryUnlocked(); }

ResourceAmountData& ResourcesData::Entry(const std::string& name) {
    for (auto& entry : resourcesMap)
        if (entry.resourceType == name) return entry;
    // Appending can move the whole vector, so a reference from here holds only until the next call
    // that adds a name.
    return resourcesMap.emplace_back(ResourceAmountData{name, 0});
}

float ResourcesData::GetAmount(const ResourceDefinition& resource) {
    auto& amount = Entry(resource.name).amount;
    // A negative stored amount is corrected in the entry itself, not just in the answer.
    amount = std::max(0.f, amount);
    return amount;
}

void ResourcesData::Add(const ResourceDefinition& resource, float amount) {
    auto& stored = Entry(resource.name).amount;
    stored = std::max(0.f, amount + stored);
    QuestEvents::Instance()->OnResourcesAdded.Raise(resource, amount);
}

void ResourcesData::Remove(const ResourceDefinition& resource, float amount) {
    auto& stored = Entry(resource.name).amount;
    // Taking 8 from 5 leaves 0 and reports nothing; whether the full price is there has to be
    // asked with CanAfford beforehand.
    stored = std::max(0.f, stored - amount);
}

bool ResourcesData::CanAfford(const ResourceDefinition& resource, float amount) {
    return amount <= Entry(resource.name).amount;
}

void ResourcesData::Transfer(ResourcesData& resourcesData) {
    for (auto& other : resourcesData.resourcesMap) {
        auto& stored = Entry(other.resourceType).amount;
        // With 3 here and 4 there, this side ends at 7 and the other keeps its entry at 0.
        stored = std::max(0.f, stored + other.amount);
        other.amount = 0;
    }
}

void ResourcesData::Reset() {
    for (auto& entry : resourcesMap) entry.amount = 0;
}

ResourcesManager::ResourcesManager() : coinSprite("coin") {
    for (auto& definition : Definitions::Folder<ResourceDefinition>("ResourcesTypes"))
        ResourcesMap[definition->name] = definition;
    woodDefinition = GetResources("Wood");
    stoneDefinition = GetResources("Stone");
    stoneBricksDefinition = GetResources("Stone Bricks");
    woodenPlanksDefinition = GetResources("Wooden Planks");
    gachaCoinDefinition = GetResources("GachaCoin");
    // Set last, so that a failed lookup above leaves the former instance in place.
    instance = this;
}

const Shared<ResourceDefinition>& ResourcesManager::GetResources(const std::string& resourceName) const {
    auto found = ResourcesMap.find(resourceName);
    if (found == ResourcesMap.end()) throw std::out_of_range("there is no resource \"" + resourceName + "\"");
    return found->second;
}
