// Everything that authors write, read as the game reads it. tools/check runs these alone.
#include <fstream>
#include <set>
#include <sstream>

#include "battle/combatants/enemy_ai_base.h"
#include "engine/assets.h"
#include "engine/definition.h"
#include "engine/frame.h"
#include "engine/json.h"
#include "engine/object_reader.h"
#include "engine/scenes.h"
#include "engine/templates.h"
#include "engine/text/texts.h"
#include "support/inspector.h"
#include "tutorials/tutorial_data.h"
#include "tutorials/tutorial_steps.h"
#include "zones/weighted_tiles.h"

namespace {

// Splits each text into its lines and reports every line as a failure of its own, so that one run
// shows them all. The prefixes are cut off in this order: a line that begins with the asset folder
// and then "Survivors/" loses both.
void ExpectNone(const std::vector<std::string>& problems) {
    auto here = AssetFolder().string() + "/";
    for (auto& problem : problems) {
        std::istringstream lines(problem);
        for (std::string line; std::getline(lines, line);) {
            for (auto& prefix : {here, std::string("Survivors/")})
                if (line.starts_with(prefix)) line.erase(0, prefix.size());
            ADD_FAILURE() << line;
        }
    }
}

// A fixture whose tests fail by what is left in problems at the end. The constructor lets
// templates write into that list and hooks in Inspect; the destructor takes both back and hands
// the list to ExpectNone. So a test that only builds things needs no expectation, and one that
// provokes problems has to clear the list.
class Content : public testing::Test {
protected:
    Content() {
        Scenes::SetAssets(AssetFolder());
        Definitions::SetRoot(AssetFolder() / "data");
        Definitions::AllIn(""); // so that everything is there that an inspection may ask for
        Templates::problems = &problems;
        reflection::inspect = Inspect;
    }
    ~Content() override {
        Frame::End(); // a battle that was only built is no one's
        // Both hooks are global and the second points into this fixture, so neither may outlive
        // it.
        reflection::inspect = nullptr;
        Templates::problems = nullptr;
        ExpectNone(problems);
    }

    // Builds the objects of a scene, but never wakes them.
    void Build(const std::string& file, const Json& scene) {
        auto* asleep = Object::Create(file);
        // Has to come before AddChildren: what is read below a sleeping parent stays asleep, too.
        asleep->SetActive(false);
        ObjectReader reader;
        reader.AddChildren(*asleep, scene);
        while (reader.ReadNext()) {}
        // Only after the last object is read, because a reference may name one that comes later.
        reader.Bind();
        asleep->Destroy();
    }

    std::vector<std::string> problems;
};

} // namespace

// First of all: what stands in a broken file is missing everywhere else.
TEST(Files, CanBeRead) {
    // Done without the Content fixture, whose constructor loads all definitions and would meet a
    // broken file before this test could name it.
    for (auto& file : std::filesystem::recursive_directory_iterator(AssetFolder())) {
        if (file.path().extension() != ".json" || file.path().string().find("/sound/") != std::string::npos) continue;
        auto name = file.path().lexically_relative(AssetFolder()).string();
        // One set of keys for each object that is open, the innermost last. In {"a": {"b": 1},
        // "b": 2} the inner "b" leaves with its set at object_end, so the outer one counts as new.
        // The parser alone would take a repeated key without an error.
        std::vector<std::set<std::string>> open;
        auto expectNewKey = [&](int, Json::parse_event_t event, Json& json) {
            if (event == Json::parse_event_t::object_start) open.emplace_back();
            if (event == Json::parse_event_t::object_end) open.pop_back();
            if (event == Json::parse_event_t::key && !open.back().insert(json.get<std::string>()).second)
                ADD_FAILURE() << name << ": " << json << " stands there twice";
            return true;
        };
        try {
            std::ifstream in(file.path());
            // The two flags let a syntax error throw and allow comments in the files. The catch
            // keeps the error to its file, so that those after it are read as well.
            std::ignore = Json::parse(in, expectNewKey, true, true);
        } catch (const std::exception& error) {
            ADD_FAILURE() << name << ": " << error.what();
        }
    }
}

TEST_F(Content, WhatLeadsNowhereIsFound) {
    struct Case {
        const char *written, *told;
    };
    // Each row is read as a Definition whose "type" picks the real class, and the error has to
    // contain the second text. It is sought as a part, because one object may have several faults:
    // the second row lacks a title as the first does, yet stands here for its unequal lists. What
    // counts as a share depends on the field: 10 is refused for damagePercent, 0.5 for
    // lifeStealDamagePercent.
    for (auto& [written, told] : std::vector<Case>{
             {R"({"type": "MapEventAsset"})", "MapEventAsset.Title: there is no text Events/_title"},
             {R"({"type": "MapEventAsset", "ActionList": [[]]})", "DesicionID: 0 decisions have 1 actions"},
             {R"({"type": "MapEventAsset", "DesicionID": []})", "DesicionID: without a decision nobody gets out of it"},
             {R"({"type": "QuestDefinition", "questTracker": {
                 "type": "QuestKillMonsterTracker", "monstersToKill": ["Enemies/MossSnail"]}})",
              "monstersToKill: there is no foe \"Enemies/MossSnail\""},
             {R"({"type": "MapEventAsset", "eventData": {"eventsRequirements": [{"eventName": "HungryTro"}]}})",
              "eventsRequirements: there is no event \"HungryTro\""},
             {R"({"type": "MapEventAsset", "DesicionID": ["leave"], "ActionList": [[
                 {"type": "MapEventActionTakePercentDamage", "damagePercent": 10}]]})",
              "MapEventActionTakePercentDamage.damagePercent: 10 is no share"},
             {R"({"type": "MapEventAsset", "DesicionID": ["take"], "ActionList": [[
                 {"type": "MapEventActionGiveCoinReward", "goldReward": [6, 3]}]]})",
              "goldReward: ends before it starts"},
             {R"({"type": "ItemActionLifeStealEffect", "lifeStealDamagePercent": 0.5})", "0.5 is no share"},
             {R"({"type": "ZoneLevelDefinition", "eventFolders": ["MapEvents/Pach"]})",
              "eventFolders: there is no folder with events \"MapEvents/Pach\""},
             {R"({"type": "ZoneLevelDefinition", "customTiles": {"ShpPopup": 1}})",
              "customPopup: there is no dialog \"ShpPopup\""},
             {R"({"type": "DogArmoryItemScriptable", "armoryUpgradeType": "PET"})", "pet: it is for none"},
             {R"({"type": "ArenaTierInfoAsset", "skinsIdsToUnlock": ["hat"]})", "there is no skin \"hat\""}}) {
        std::shared_ptr<const Definition> made;
        std::string found;
        try {
            reflection::Resolve(Json::parse(written), Definition::Type(), made);
        } catch (const std::exception& error) {
            found = error.what();
        }
        // If nothing was thrown, found is empty and this fails, too.
        EXPECT_NE(found.find(told), found.npos) << written << "\n" << found;
    }
    // This fault is not thrown: Build returns, and the message stands in problems.
    Build("scenes/Test.json", Json::parse(R"({"children": [
        {"name": "Question", "LocalizedTexts": {"texts": {"Titel": "Popups/ok"}}}]})"));
    ASSERT_EQ(problems.size(), 1u);
    EXPECT_NE(problems[0].find("LocalizedTexts.texts: nothing here shows a text for \"Titel\""), std::string::npos);
    // Otherwise the destructor would report the problem that was wanted here.
    problems.clear();
}

TEST_F(Content, AMisspeltFoeCostsAMapNoOther) {
    WeightedList<WeightedEncounterTile> foes;
    auto written = Json::parse(R"({"Enemies/Snal": 9, "Enemies/Aphid": 1, "Enemies/Ant": 2})");
    // The read throws, but keeps what it could read: whoever catches the error still has Aphid,
    // with its own weight 1 and not the 9 or 2 of the entries beside it.
    EXPECT_THROW(ReadValue(written, foes), std::runtime_error);
    ASSERT_EQ(foes.list.size(), 1u);
    EXPECT_EQ(foes.list[0]->enemy, Definitions::Find<EnemyAIBase>("Enemies/Aphid"));
    EXPECT_EQ(foes.list[0]->weight, 1);
}

// The same Check as in AssetsTest, but with Inspect hooked in by the fixture.
TEST_F(Content, DefinitionsAreSound) { ExpectNone(Definitions::Check()); }

TEST_F(Content, ReadingItAgainChangesNothing) {
    // Every definition as text, by its path. Reload fills the objects that are already there, so a
    // field that is not reset or a list that grows shows up as a difference between the two texts.
    std::map<std::string, std::string> before;
    for (auto& definition : Definitions::AllIn("")) {
        auto& text = before[definition->path];
        WriteFields(definition->GetType(), definition.get(), text, JsonForm::Data);
    }
    Definitions::Reload();
    // Compared before the loop, since before[...] adds an entry for a path it does not know. The
    // loop sees only what is there now; a definition that got lost shows up only in this count.
    EXPECT_EQ(Definitions::AllIn("").size(), before.size());
    for (auto& definition : Definitions::AllIn("")) {
        std::string text;
        WriteFields(definition->GetType(), definition.get(), text, JsonForm::Data);
        EXPECT_EQ(text, before[definition->path]) << definition->path;
    }
}

TEST_F(Content, TextsAreSound) { ExpectNone(Texts::Check()); }

TEST_F(Content, TemplatesAreSound) {
    for (auto& path : Templates::All())
        if (auto* tree = Templates::Find(path)) Build("templates/" + path + ".json", {{"children", {*tree}}});
}

// Except where something is owed to the player, the way back was cut off, or no answer can be undone: there he has to
// decide, and the key does nothing.
TEST_F(Content, ThePhonesBackKeyLeavesEveryDialog) {
    // Names as they stand below templates/Popups/. A new dialog that has to be answered must be
    // entered here, unless isEvent knows it by its ending.
    const std::set<std::string> decisions{
        "ConfirmLeaveGamePopup",  "LevelUpPopup",        "PickItemPopup",   "PickModifierPopup",
        "PickPerkPopup",          "PickRewardPopup",     "NoSpacePopup",    "RemoveModifierPopup",
        "RestCursedPopup",        "StateSelectionPopup", "TowerMapPopup",   "DailyChallengeTallyPopup",
        "UpgradePopup No Ignore", "ResurrectPopup",      "EndlessRunPopup", "NecronomiconCapturedSoulsPopup"};
    auto isEvent = [](const std::string& name) {
        return name.ends_with("EventPopup") || name.ends_with("EventDeravPopup");
    };
    // Looks through the whole tree, the object itself first. A lambda cannot call itself by name,
    // so it is handed in as self. A BackKey that is null counts as none.
    auto hasBackKey = [](auto& self, const Json& object) -> bool {
        if (object.contains("BackKey") && !object["BackKey"].is_null()) return true;
        if (!object.contains("children")) return false;
        return std::ranges::any_of(object["children"], [&](auto& child) { return self(self, child); });
    };
    for (auto& path : Templates::All()) {
        if (!path.starts_with("Popups/")) continue;
        auto* dialog = Templates::Find(path);
        if (!dialog) continue; // the other tests say why
        // Cuts off "Popups/", which is seven characters long: "Popups/PickPerkPopup" becomes
        // "PickPerkPopup".
        auto name = path.substr(7);
        bool isDecision = isEvent(name) || decisions.contains(name);
        // Equal means wrong either way: a decision that has a BackKey, or another dialog that has
        // none.
        if (isDecision == hasBackKey(hasBackKey, *dialog))
            problems.push_back(
                "templates/" + path +
                (isDecision ? ".json: a BackKey decides for the player" : ".json: no button has a BackKey"));
    }
}

TEST_F(Content, ScenesAreSound) {
    for (auto& file : std::filesystem::directory_iterator(AssetFolder() / "scenes")) {
        auto name = "scenes/" + file.path().filename().string();
        // Marks where the problems of this scene begin, so that the loop below leaves those of
        // earlier scenes alone. It puts the file's name only before texts that start with "object
        // ", which do not tell where the object is.
        size_t before = problems.size();
        try {
            Build(name, Templates::Expand(ReadJsonFile(file)));
        } catch (const std::exception& error) {
            problems.push_back(name + ": " + error.what());
        }
        for (auto& problem : std::span(problems).subspan(before))
            if (problem.starts_with("object ")) problem = name + ": " + problem;
    }
}

// By their names; whether they are there at that moment, the first run shows.
TEST_F(Content, LessonsPointAtThingsThatExist) {
    std::set<std::string> names;
    for (auto* folder : {"templates", "scenes"})
        for (auto& file : std::filesystem::recursive_directory_iterator(AssetFolder() / folder)) {
            if (!file.is_regular_file()) continue;
            names.insert(file.path().stem().string());
            auto note = [&](int, Json::parse_event_t event, Json& json) {
                // At object_end the object is complete, with all its fields. The parser comes by
                // at every depth, so no recursion is needed to gather the names of nested objects.
                if (event == Json::parse_event_t::object_end && json.contains("name") && json["name"].is_string())
                    names.insert(json["name"]);
                return true;
            };
            std::ifstream in(file.path());
            std::ignore = Json::parse(in, note, true, true);
        }
    for (auto& step : Definitions::Folder<TutorialAction>("TutorialActions"))
        for (auto& path : {step->point, step->goal, step->frame}) {
            if (TutorialSteps::IsRole(path)) continue;
            std::istringstream parts(path);
            // Every part of the path is looked up alone, without what follows a '#':
            // "Shop/Button#2" asks for "Shop" and for "Button", but not whether one lies in the
            // other. An empty path has no parts and passes.
            for (std::string part; std::getline(parts, part, '/');)
                EXPECT_TRUE(names.count(part.substr(0, part.find('#'))))
                    << step->path << " points at " << path << ": there is no " << part;
        }
}
