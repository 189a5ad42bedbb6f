/*
 * Checks how the name of a path point is read as instructions and in which order a path visits its
 * points. The first test parses plain names; the second builds a small path of three points from
 * JSON and walks it.
 */
#include "city/town_path.h"

#include "engine/json.h"
#include "support/player.h"

class TownPathTest : public PlayerTest {};

TEST_F(TownPathTest, NamesOfPointsSayWhatHappensThere) {
    struct {
        const char* name;
        float speed, wait;
        bool looks;
        const char* anim;
    } cases[] = {
        {"Well", 1, 0, false, ""},
        {"Well wait 2.5 look anim jump speed 0.5", 0.5f, 2.5f, true, "jump"},
        {"Well look wait", 1, 0, true, ""}, // its number is missing
        {"Well wait long look", 1, 0, false, ""},
    };
    for (auto& [name, speed, wait, looks, anim] : cases) {
        // Words may come in any order, and what is left out keeps its default: speed 1, no wait,
        // no look. A number that can't be read ends the reading, so in "Well wait long look" the
        // look is lost too.
        auto data = TownNodePathData::Read(name);
        EXPECT_EQ(data.speedMult, speed) << name;
        EXPECT_EQ(data.waitTime, wait) << name;
        EXPECT_EQ(data.isLooking, looks) << name;
        EXPECT_EQ(data.anim, anim) << name;
    }
}

TEST_F(TownPathTest, AStrollGoesToAndFroOrRound) {
    Start([] { return std::string(); });
    // To and fro, the points at both ends are visited twice in a row: 0 1 2, 2 1 0, 0 1. Round,
    // the path jumps from 2 to 0.
    for (auto& [mode, places] : std::map<std::string, std::string>{{"PingPong", "01221001"}, {"Loop", "01201201"}}) {
        auto& path = *Object::Build(Json::parse(R"({"name": "Path", "Transform": {}, "TownPath": {"mode": ")" + mode +
                                                R"("}, "children": [{"name": "0", "Transform": {}},
                                                {"name": "1", "Transform": {}}, {"name": "2", "Transform": {}}]})"),
                                    nullptr)
                          ->Get<TownPath>();
        std::string visited;
        // The name is taken before ReachedNode moves on, so the first point is part of the string.
        for (int i = 0; i < 8; i++, path.ReachedNode()) visited += path.CurrentNode().GetObject().name;
        EXPECT_EQ(visited, places);
    }
}
