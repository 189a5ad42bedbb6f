// What authors write has to fit together as a game. tools/check runs these after the Content tests.
#include "app/audio_master.h"
#include "battle/combatants/ally_scriptable.h"
#include "battle/combatants/enemy_ai_base.h"
#include "battle/combatants/pet_scriptable.h"
#include "city/armory_item_scriptable.h"
#include "city/town_hall_upgrade_scriptable.h"
#include "classes/class_scriptable.h"
#include "core/content_fixture.h"
#include "cosmetics/portrait.h"
#include "cosmetics/skin_item.h"
#include "engine/json.h"
#include "engine/templates.h"
#include "engine/text/letter_case.h"
#include "events/map_event_asset.h"
#include "items/item_data.h"
#include "items/item_manager.h"
#include "items/item_scriptable.h"
#include "modes/daily_challenge_data.h"
#include "perks/modifiers/modifier.h"
#include "perks/powerups/perk.h"
#include "perks/statuses/status_effect.h"
#include "quests/quest_manager.h"
#include "tutorials/tutorial_data.h"
#include "zones/zone_manager.h"

namespace {

// Adds the check for card grids that enemies and starting heroes share.
class WrittenGame : public ContentTest {
protected:
    // Walks through every cell that each card covers on a grid 3 wide and 2 high, and remembers
    // the cells taken so far. A card of size 2 by 2 in slot (1, 0) ends with cell 3 at (2, 1),
    // which still fits; in slot (2, 0) it would reach x = 3 and be reported.
    static void ExpectSoundGrid(const std::string& owner, const std::vector<ItemSerializableData>& cards) {
        std::vector<ivec2> taken;
        for (auto& card : cards) {
            auto where = owner + ": card " + std::to_string(card.id);
            auto item = ItemManager::GetClone(card.id);
            if (!item) ADD_FAILURE() << where << " doesn't exist";
            // A card that doesn't exist has been reported above; testing item here skips its cells
            // and lets the remaining cards be checked.
            for (int cell = 0; item && cell < int(item->size.x * item->size.y); cell++) {
                ivec2 place = ivec2(card.slot) + ivec2(cell % int(item->size.x), cell / int(item->size.x));
                if (place.x < 0 || place.y < 0 || place.x > 2 || place.y > 1)
                    ADD_FAILURE() << where << " lies outside the grid";
                // The cells of one card all differ, so a place found here was taken by an earlier
                // card.
                if (std::count(taken.begin(), taken.end(), place)) ADD_FAILURE() << where << " lies on another one";
                taken.push_back(place);
            }
        }
    }
};

// Gathers the names of sounds from a tree, each with the file it was first met in: emplace keeps
// the earlier entry, so a failure names one file and not all of them. Lists are walked like
// objects, with their indices as keys.
void CollectSounds(const Json& tree, const std::string& file, std::map<std::string, std::string>& names) {
    for (auto& [key, value] : tree.items()) {
        bool isSound = key == "audioEvent" || key == "eventSound" || key == "AudioEventName" || key == "sound";
        if (isSound && value.is_string()) names.emplace(value.get<std::string>(), file);
        // Here the name lies one level deeper. A trigger without one gives an empty name, which
        // the test skips.
        if (key == "AudioEventTrigger") names.emplace(value.value("eventName", ""), file);
        if (value.is_structured()) CollectSounds(value, file, names);
    }
}

// Those who can be met at any time: not in the story of a hero who has joined by now.
void CollectFoes(const Json& tree, std::set<std::string>& paths) {
    // Leaves out the whole branch below an object with conditions, not just the object itself.
    if (tree.is_object() && tree.contains("conditions")) return;
    for (auto& [key, value] : tree.items()) {
        // Being listed or captured under these keys doesn't count as a meeting, so nothing below
        // them is gathered.
        if (key == "ExtraEnemiesForBestiary" || key == "enemyToCapture") continue;
        if (key.starts_with("Enemies/")) paths.insert(key);
        // Takes any text at all, not just paths of enemies. That does no harm, as the set is only
        // asked whether it contains an enemy's path.
        if (value.is_string()) paths.insert(value.get<std::string>());
        if (value.is_structured()) CollectFoes(value, paths);
    }
}

// The definitions of a folder that anybody names, but for those who are only written like another one.
void CollectNamed(const Json& tree, const std::string& folder, std::set<std::string>& paths) {
    for (auto& [key, value] : tree.items()) {
        // A text under "like" says what a definition is modelled on and gives it to nobody, so it
        // doesn't count as naming it.
        if (key != "like" && value.is_string() && value.get<std::string>().starts_with(folder))
            paths.insert(value.get<std::string>());
        if (value.is_structured()) CollectNamed(value, folder, paths);
    }
}

// Goes through a folder and reports each definition whose id is unset or already taken.
// std::invoke lets idOf be a pointer to a member or a function, and writing the id as text lets
// numbers and names share one map.
template <class T, class IdOf> void ExpectOwnIds(const char* folder, const char* field, IdOf idOf) {
    std::map<std::string, std::string> owners;
    for (auto& each : Definitions::Folder<T>(folder)) {
        auto id = WriteValue(std::invoke(idOf, *each), JsonForm::Data);
        // 0, -1 and the empty text count as unset. They are reported as such and never entered, so
        // two definitions without an id aren't called duplicates of each other.
        if (id == "0" || id == "-1" || id == "\"\"") {
            ADD_FAILURE() << each->path << ": no " << field;
            continue;
        }
        // emplace doesn't overwrite: if the id is taken, it returns the entry that is there, and
        // the message can name both the newcomer and the first owner.
        auto [first, isFree] = owners.emplace(id, each->path);
        if (!isFree) ADD_FAILURE() << each->path << ": " << field << " " << id << " belongs to " << first->second;
    }
}

} // namespace

// Before all else: of two with one id one is left out of the game, or both count as bought.
TEST(Numbers, AreGivenOnce) {
    // This test runs without the fixture, so it has to point the definitions at the data folder
    // itself.
    Definitions::SetRoot(AssetFolder() / "data");
    ExpectOwnIds<ItemScriptable>("Items", "ItemID", &ItemScriptable::ItemID);
    ExpectOwnIds<Perk>("Perks", "ID", &Perk::ID);
    ExpectOwnIds<Modifier>("Modifiers", "ID", &Modifier::ID);
    ExpectOwnIds<EnemyAIBase>("Enemies", "enemyID", &EnemyAIBase::enemyID);
    ExpectOwnIds<AllyScriptable>("Allies", "id", &AllyScriptable::id);
    ExpectOwnIds<PetScriptable>("Pets", "id", &PetScriptable::id);
    ExpectOwnIds<TownHallUpgradeScriptable>("TownHallUpgrades", "upgradeID", &TownHallUpgradeScriptable::upgradeID);
    ExpectOwnIds<ArmoryItemScriptable>("ArmoryUpgrades", "upgradeID", &ArmoryItemScriptable::upgradeID);
    // The id lies inside eventData, out of reach of a plain pointer to a member, hence the
    // function. Events must differ in their number and, checked next, in their name as well.
    ExpectOwnIds<MapEventAsset>("MapEvents", "eventID", [](auto& event) { return event.eventData.eventID; });
    ExpectOwnIds<MapEventAsset>("MapEvents", "eventName", [](auto& event) { return event.eventData.eventName; });
    ExpectOwnIds<DailyChallengeData>("DailyChallenges", "challengeID", &DailyChallengeData::challengeID);
    ExpectOwnIds<TutorialData>("TutorialData", "tutorialID", &TutorialData::tutorialID);
}

// An enemy needs a name and a description among the texts, a picture, and at least one level with
// life and a grid of cards that fits. The path leads each message, so an author can tell which
// file to mend.
TEST_F(WrittenGame, EnemiesAreWhole) {
    for (auto& enemy : Definitions::Folder<EnemyAIBase>("Enemies")) {
        for (auto& text : {enemy->localizedEnemyName, enemy->localizedEnemyDescription})
            EXPECT_TRUE(Texts::Has(text.table, text.key))
                << enemy->path << ": there is no text " << text.table << "/" << text.key;
        // This one enemy is excused from having a picture of its own.
        bool looksLikeTheHero = enemy->name == "doppelganger_derav";
        EXPECT_TRUE(looksLikeTheHero || PortraitOf(enemy->enemyName))
            << enemy->path << ": no picture enemy-" << enemy->enemyName << ".svg";
        // Without this check an enemy with no levels would pass, because the loop below would have
        // nothing to look at.
        EXPECT_FALSE(enemy->baseStatsPerLevel.empty()) << enemy->path << ": no baseStatsPerLevel";
        for (auto& level : enemy->baseStatsPerLevel) {
            EXPECT_GT(level.stats.BaseMaxHp, 0) << enemy->path << ": no BaseMaxHp";
            ExpectSoundGrid(enemy->path, level.currentInventory);
        }
    }
}

// Those of the story are drawn by chance. Without a guard for its door, or with a resource of no kind, none is made.
TEST_F(WrittenGame, EveryMapCanBeFilled) {
    auto expectSomebody = [](const Definition& place, const char* field, const auto& foes) {
        // all_of is true for an empty list, so HasElements has to be asked as well. A single entry
        // without an enemy is enough to fail, since chance may draw that very one.
        bool isSomebody = std::ranges::all_of(foes.list, [](auto& entry) { return entry && entry->enemy; });
        EXPECT_TRUE(foes.HasElements() && isSomebody) << place.path << ": nobody in " << field;
    };
    for (auto& group : ZoneManager::Instance()->allZones)
        for (auto& zone : group->zones)
            for (auto& level : zone->mapDefinitions) {
                // A level with useThisMap set needs no encounterTiles. Its resourceTiles are
                // checked all the same; that list may be empty, but no entry may lack its
                // resourceDefinition.
                if (!level->useThisMap) expectSomebody(*level, "encounterTiles", level->encounterTiles);
                for (auto& tile : level->resourceTiles.list)
                    EXPECT_TRUE(tile && tile->customPopup.resourceDefinition)
                        << level->path << ": no resourceDefinition in resourceTiles";
            }
    for (auto& tower : Definitions::Folder<TowerZoneDefinition>("Zones")) {
        expectSomebody(*tower, "allPossibleEnemies", tower->allPossibleEnemies);
        expectSomebody(*tower, "allPossibleEliteEnemies", tower->allPossibleEliteEnemies);
        // A tower with a finalBoss needs no list of bosses to draw from.
        if (!tower->finalBoss) expectSomebody(*tower, "allPossibleBosses", tower->allPossibleBosses);
    }
}

TEST_F(WrittenGame, HeroesStartWithSoundGrids) {
    // Each inventory is checked by itself with an empty grid, so two of them may use the same
    // places.
    for (auto& starts : Definitions::Folder<StartingInventories>("StartingInventory"))
        for (auto& inventory : starts->inventories) ExpectSoundGrid(starts->path, inventory->itemData);
}

// A colour needs no pattern, and one skin each stands for a bare head and a bare face.
TEST_F(WrittenGame, SkinsHaveTheirPicturesAndNames) {
    const std::set<std::string> bare{"warrior_no_helmet_01", "face_accesory_none"};
    // Kept across all sets, so a skin may not stand in two of them either.
    std::set<std::string> known;
    for (auto& set : Definitions::Folder<ClassSkinsVariation>("Skins"))
        for (auto& skin : set->skins) {
            auto where = set->path + ": " + skin.itemID;
            if (!known.insert(skin.itemID).second) ADD_FAILURE() << where << " stands there twice";
            if (skin.category != SkinItemCategory::Body_Color && !bare.contains(skin.itemID) && !skin.sprite)
                ADD_FAILURE() << where << " has no sprite";
            if (!Texts::Has("SkinItems", skin.itemID)) ADD_FAILURE() << where << " has no name in texts/SkinItems.json";
        }
}

TEST_F(WrittenGame, HasAllThatTheBookShows) {
    // Expects two texts for each name, written in lower case: a foe called Aphid needs lore_aphid
    // and lore_aphid_2.
    auto expectStories = [](const std::string& path, const std::string& name) {
        auto owner = LowerCase(name);
        for (auto* end : {"", "_2"})
            EXPECT_TRUE(Texts::Has("Bestiary", "lore_" + owner + end))
                << path << ": no text Bestiary/lore_" << owner << end;
    };
    for (auto& enemy : Definitions::Folder<EnemyAIBase>("Enemies"))
        if (enemy->showInBestiary) expectStories(enemy->path, enemy->enemyName);
    for (auto& hero : Definitions::Folder<ClassScriptable>("ClassData")) {
        // A class that the book doesn't show is excused from everything below, its decks and
        // inventories included.
        if (!hero->ShowsInBestiary) continue;
        std::string name(NameOf(hero->Class));
        expectStories(hero->path, name);
        EXPECT_FALSE(hero->allPosibleStartingDecks.empty()) << hero->path << ": no allPosibleStartingDecks";
        // The starting inventories are looked up by the name of the class with _0 or _1 behind it,
        // so renaming a class means renaming those too.
        for (auto* tier : {"_0", "_1"})
            EXPECT_FALSE(Game().GetInventories(name + tier).empty())
                << hero->path << ": no StartingInventory " << name << tier;
    }
    for (auto& pet : Registry().AllPets)
        EXPECT_FALSE(pet->allyLevelDefinitions.empty()) << pet->path << ": no allyLevelDefinitions";
    for (auto& quest : Definitions::Folder<QuestDefinition>(QuestManager::FOLDER)) {
        EXPECT_GT(quest->targetProgress, 0) << quest->path << ": no targetProgress";
        EXPECT_TRUE(quest->questTracker && quest->questReward) << quest->path << ": no questTracker or questReward";
        // The tracker is written out as text, where a reference that was left open appears as
        // null. A quest with no tracker at all has failed on the line above and isn't reported a
        // second time.
        bool waitsForNothing = quest->questTracker && WriteValue(quest->questTracker).find("null") != std::string::npos;
        EXPECT_FALSE(waitsForNothing) << quest->path << ": questTracker doesn't say which one counts";
    }
}

// Titles, descriptions and hints are only asked whether they are set.
TEST_F(WrittenGame, QuestsAndRiddlesHaveTheirWords) {
    for (auto& quest : Definitions::Folder<QuestDefinition>(QuestManager::FOLDER))
        EXPECT_TRUE(quest->Title() && quest->Description()) << quest->path << ": no title or description";
    for (auto& riddle : Definitions::Folder<DailyChallengeData>("DailyChallenges"))
        EXPECT_TRUE(riddle->title && riddle->hint) << riddle->path << ": no title or hint";
}

// Stories want each of them beaten fifty times.
TEST_F(WrittenGame, LetsEveryFoeBeMetAgain) {
    // Collects whatever is named in the map templates and in four places of the data, then looks
    // up each enemy of the book in it. A new place where foes can be met has to be added to the
    // list below, or those found only there would be reported.
    std::set<std::string> met;
    for (auto& path : Templates::All())
        if (path.starts_with("Maps/")) CollectFoes(*Templates::Find(path), met);
    for (auto* part : {"Enemies.json", "ZoneLevels.json", "Zones", "MapEvents"}) {
        auto place = AssetFolder() / "data" / part;
        // A part may be a single file or a folder. Folders are read one level deep.
        if (is_regular_file(place)) CollectFoes(ReadJsonFile(place), met);
        else
            for (auto& file : std::filesystem::directory_iterator(place)) CollectFoes(ReadJsonFile(file.path()), met);
    }
    // Enemies that the book doesn't show may be met just once.
    for (auto& enemy : Definitions::Folder<EnemyAIBase>("Enemies"))
        EXPECT_TRUE(!enemy->showInBestiary || met.contains(enemy->path)) << enemy->path << " is met only once";
}

// Looks for the path of each status in all templates and all JSON files of the data, then asks for
// each kind whether at least one of its statuses was named.
TEST_F(WrittenGame, GivesEveryKindOfStatusToSomebody) {
    std::set<std::string> named;
    for (auto& path : Templates::All()) CollectNamed(*Templates::Find(path), "Statuses/", named);
    for (auto& file : std::filesystem::recursive_directory_iterator(AssetFolder() / "data"))
        if (file.path().extension() == ".json") CollectNamed(ReadJsonFile(file.path()), "Statuses/", named);
    std::map<StatusType, bool> given;
    // Several statuses can share a kind. The entry starts as false and |= keeps it true once one
    // of them is named; a kind of which none is named still gets its entry and is reported below.
    for (auto& status : Definitions::Folder<StatusEffect>("Statuses"))
        given[status->StatusType()] |= named.contains(status->path);
    for (auto& [kind, isGiven] : given) EXPECT_TRUE(isGiven) << "nobody ever gets " << NameOf(kind);
}

// Compares the sounds named in templates and data with the events that AudioMaster knows. The file
// kept beside each name is there only for the message.
TEST_F(WrittenGame, KnowsEverySoundThatIsNamed) {
    std::map<std::string, std::string> named;
    for (auto& path : Templates::All()) CollectSounds(*Templates::Find(path), "templates/" + path, named);
    for (auto& file : std::filesystem::recursive_directory_iterator(AssetFolder() / "data"))
        if (file.path().extension() == ".json")
            CollectSounds(ReadJsonFile(file.path()), "data/" + file.path().stem().string(), named);
    auto known = Definitions::Find<AudioMaster>("AudioMaster")->AudioEventNames();
    for (auto& [name, file] : named)
        if (!name.empty() && !known.contains(name)) ADD_FAILURE() << file << ": there is no sound " << name;
    // Guards the search itself: if it stopped finding names, say because a key was renamed, the
    // loop above would have nothing to complain about and the test would pass.
    EXPECT_TRUE(named.contains("MusicStairs") && named.contains("StatusBuff"));
}
