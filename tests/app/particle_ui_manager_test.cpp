// Coins that fly from a dialog to their counter.
#include "app/particle_ui_manager.h"

#include "engine/draw/particle_system.h"
#include "engine/scenes.h"
#include "support/player.h"

namespace {

class ParticleUIManagerTest : public PlayerTest {
protected:
    void SetUp() override {
        Start("Ui/PopupCanvas");
        Run(0.1f);
        // Both ends hang below the first rectangle found in the scene, so they are placed in the
        // same tree.
        auto* canvas = Scenes::FindFirst<RectTransform>();
        start = Object::CreateRect("Start", &canvas->GetObject())->GetRect();
        target = Object::CreateRect("Target", &canvas->GetObject())->GetRect();
        start->SetPosition({200, 300, 0});
        target->SetPosition({800, 1500, 0});
        flights = Scenes::FindFirst<ParticleUIManager>();
        flights->ParticleReached.Add(flights.Get(), [this](RectTransform*) { arrived++; });
        flights->ParticlesFinished.Add(flights.Get(), [this] { finished++; });
    }
    void Play(int count, ParticleUICancellationToken* token = nullptr) {
        // This callback belongs to the single flight, while the two listeners in SetUp hear all
        // flights.
        flights->PlayParticle({"Particles/Coins"}, *start, *target, Ease::Linear, 200, count, token,
                              [this] { reached++; });
    }

    Ref<ParticleUIManager> flights;
    RectTransform *start = nullptr, *target = nullptr;
    // Three different counts: arrived goes up with each coin, finished once per flight, and
    // reached once per flight when a first coin gets there.
    int arrived = 0, finished = 0, reached = 0;
};

TEST_F(ParticleUIManagerTest, EachCoinArrivesAndTheFirstOneTells) {
    Play(10);
    Run(0.2f);
    EXPECT_EQ(arrived, 0);
    Run(3);
    EXPECT_EQ(arrived, 10);
    EXPECT_EQ(reached, 1);
    EXPECT_EQ(finished, 1);

    Play(3);
    Run(3);
    EXPECT_EQ(arrived, 13);
    // The flight of 3 took over the system left by the flight of 10, so there is still only one.
    EXPECT_EQ(Scenes::FindAll<ParticleSystem>().size(), 1u) << "a finished one is used again";
}

TEST_F(ParticleUIManagerTest, AFlightEndsEarlyWithItsTokenOrItsTarget) {
    ParticleUICancellationToken token;
    token.CancelParticle(); // of no flight: nothing
    Play(10, &token);
    Run(0.2f);
    token.CancelParticle();
    Run(0.1f);
    EXPECT_EQ(finished, 1);

    Play(10);
    Run(0.2f);
    // Losing the target ends the flight like a cancelled token: it counts as finished, but no coin
    // arrives and the callback stays silent.
    target->GetObject().Destroy();
    Run(3);
    EXPECT_EQ(finished, 2);
    EXPECT_EQ(arrived, 0);
    EXPECT_EQ(reached, 0);
}

TEST_F(ParticleUIManagerTest, NoWayIsTooShort) {
    // A way of length 0 leaves nothing to divide by, and still both coins have to arrive.
    target->SetPosition(start->Position());
    Play(2);
    Run(1);
    EXPECT_EQ(arrived, 2);
}

TEST_F(ParticleUIManagerTest, ParticlesBulgeBesideTheStraightWay) {
    start->SetPosition({0, 0, 0});
    target->SetPosition({100, 0, 0});
    ParticleUISystem flight;
    flight.targetPos = target;
    flight.travelDist = 100;
    flight.speed = 500;
    flight.arc = AnimationCurve({{0, 1, 0, 0}});
    flight.maxArcHeight = 100;
    // One step is 500 * 0.02 = 10, so x goes from 40 to 50. The bulge is arc 1 times height 100
    // times 0.5, which is 50; the old y of 30 plays no part. A first value of -1 turns the bulge
    // to the other side.
    EXPECT_EQ(flight.Steer({40, 30, 0}, 0.02f, {1, 0.5f}), vec3(50, 50, 0));
    EXPECT_EQ(flight.Steer({40, 30, 0}, 0.02f, {-1, 0.5f}), vec3(50, -50, 0));
    // A step of 10 from 95 would pass the target at 100, so the particle lands exactly on it,
    // without a bulge.
    EXPECT_EQ(flight.Steer({95, 30, 0}, 0.02f, {1, 0.5f}), vec3(100, 0, 0));
    flight.speed = 0; // without one they are there at once
    EXPECT_EQ(flight.Steer({40, 30, 0}, 0.02f, {1, 0.5f}), vec3(100, 0, 0));
}

} // namespace
