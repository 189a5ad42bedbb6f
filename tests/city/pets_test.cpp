/*
 * Checks who may come along as a pet, where locked pets are found, and what the armory does for
 * them. The tests write straight into the account and then ask PetsManager or the pet definitions,
 * without a city on screen. Most of them build the pet house first, since no pet counts as
 * unlocked without it.
 */
#include "battle/combatants/pet_scriptable.h"
#include "city/pets_manager.h"
#include "core/content_fixture.h"
#include "events/map_event_asset.h"
#include "items/item_data.h"
#include "zones/zone_definition.h"

class PetsTest : public ContentTest {
protected:
    static const PetScriptable& Pet(const char* id) { return *Registry().AllPetsByID().at(id); }
    static PetsManager& Pets() { return *PetsManager::Instance(); }
    static void BuildPetHouse() { Account().TownHallUpgrades.PurchasedUpgrades.push_back(32964); }
};

TEST_F(PetsTest, NobodyComesAlongWithoutThePetHouse) {
    Account().PetsState.AllUnlockedPetsIDs = {"dog"};
    // The dog is already listed as unlocked and still stays away until the house stands. The bat
    // needs no entry in the list, while the cat stays locked even then.
    EXPECT_FALSE(Pets().IsPetUnlocked(Pet("bat")) || Pets().IsPetUnlocked(Pet("dog")));
    BuildPetHouse();
    EXPECT_TRUE(Pets().IsPetUnlocked(Pet("bat")) && Pets().IsPetUnlocked(Pet("dog")));
    EXPECT_FALSE(Pets().IsPetUnlocked(Pet("cat")));
}

TEST_F(PetsTest, TheRoadOffersNoPetThatIsOwned) {
    auto isOnTheRoad = [](const char* id) {
        // A cast to a reference throws if the event is of another type, so a wrong asset fails the
        // test instead of being skipped.
        auto& event = dynamic_cast<const MapEventAsset&>(*Pet(id).unlockPetEvent);
        return event.eventData.metaEventRequirements.front()->IsMet();
    };
    BuildPetHouse(); // the bat comes with it
    Account().PetsState.AllUnlockedPetsIDs = {"dog"};
    EXPECT_FALSE(isOnTheRoad("bat"));
    EXPECT_FALSE(isOnTheRoad("dog"));
    EXPECT_TRUE(isOnTheRoad("cat"));
}

TEST_F(PetsTest, TheGuideNamesEveryLandThatAPetLivesIn) {
    BuildPetHouse();
    // "The Broken Wall · Morning" counts as named if the guide has exactly that, or "The Broken
    // Wall" with no hour behind it. If the land appears with some hour, the hour has to match too.
    auto names = [](const std::string& guide, const std::string& zone) {
        auto land = zone.substr(0, zone.find(" · ")); // by itself it stands for all its hours
        bool isByItself = guide.find(land) != guide.npos && guide.find(land + " · ") == guide.npos;
        return isByItself || guide.find(zone) != guide.npos;
    };
    for (auto& pet : Registry().AllPets) {
        if (pet->isUnlockedByDefault) continue;
        auto guide = Pets().WhyLocked(*pet).Text();
        for (auto& zone : Definitions::Folder<ZoneDefinition>("Zones")) {
            bool livesHere = std::ranges::any_of(zone->mapDefinitions, [&](auto& level) {
                return std::ranges::any_of(level->eventFolders, [&](auto& folder) {
                    // The slash keeps a folder "A/Dog" from claiming what lies in "A/Dogs".
                    return pet->unlockPetEvent->path.starts_with(folder + "/");
                });
            });
            // Compared both ways: a land that the guide leaves out fails as much as one that it
            // names wrongly.
            EXPECT_EQ(livesHere, names(guide, zone->zoneTitle.Text())) << pet->id << ": " << guide;
        }
    }
}

TEST_F(PetsTest, ForgetsPetsThatDontExistAnyMore) {
    BuildPetHouse();
    auto& state = Account().PetsState;
    state.AllUnlockedPetsIDs = {"dog", "dodo", "dog"};
    // Owned, existing but not owned, unknown, and nothing chosen: the choice survives in the first
    // case alone. The unknown pet leaves the list in the first round, while the doubled dog is
    // kept twice.
    for (auto [chosen, kept] : {std::pair{"dog", "dog"}, {"cat", ""}, {"dodo", ""}, {"", ""}}) {
        state.SelectedPetID = chosen;
        Pets().SanitizePetsState();
        EXPECT_EQ(kept, state.SelectedPetID);
    }
    EXPECT_EQ((std::vector<std::string>{"dog", "dog"}), state.AllUnlockedPetsIDs);
}

TEST_F(PetsTest, TheArmoryStrengthensOnlyWhomItWasPaidFor) {
    Account().ArmoryUpgrades.PetsArmoryUpgrades.DogArmoryUpgrades.ExtraHP = 3;
    auto stats = Pet("dog").LevelDefinition(0).Stats();
    // With ten points lost, the last check shows that the upgrade adds its 3 to the current life
    // as well and doesn't heal the pet to its maximum.
    stats.CurrentHP -= 10;
    auto before = stats;
    Pet("bat").ApplyUpgrades(stats);
    Pet("pig").ApplyUpgrades(stats);
    EXPECT_EQ(before.BaseMaxHp, stats.BaseMaxHp);
    Pet("dog").ApplyUpgrades(stats);
    EXPECT_EQ(before.BaseMaxHp + 3, stats.BaseMaxHp);
    EXPECT_EQ(before.CurrentHP + 3, stats.CurrentHP);
}

TEST_F(PetsTest, GrowStrongerAndCarrySomething) {
    for (auto& pet : Registry().AllPets) {
        SCOPED_TRACE(pet->id);
        EXPECT_LT(pet->LevelDefinition(0).Stats().BaseMaxHp, pet->LevelDefinition(99).Stats().BaseMaxHp);
        EXPECT_FALSE(pet->LevelDefinition(0).Inventory()->itemData.empty());
    }
}
