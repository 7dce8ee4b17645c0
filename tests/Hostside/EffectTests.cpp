#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/StageFixture.h"

namespace {

class EffectTest : public StageTest {
protected:
    ParticleSystem *AddSystem(Transform *parent = nullptr) {
        auto *system = SceneObject::New("System", parent)->AddComponent<ParticleSystem>();
        system->Stop();
        system->OnStopped.Add([this] { ++stops; });
        system->Main().lifetime = 0.5f;
        return system;
    }
    int stops = 0;
};

TEST_F(EffectTest, ParticlesComeAtTheirRateAndInBursts) {
    ParticleSystem *system = AddSystem();
    system->Main().rate = 10;
    system->Main().lifetime = 100;
    system->Main().duration = 2;
    system->Main().startDelay = 1;
    system->Main().bursts = {{.time = 0.5f, .count = 7, .cycles = 3, .interval = 0.25f}};
    system->Play();
    const auto countAfter = [&](double seconds) {
        StepSeconds(seconds);
        return system->ParticleCount();
    };
    EXPECT_EQ(countAfter(1), 0);
    EXPECT_EQ(countAfter(0.45), 4);
    EXPECT_EQ(countAfter(0.1), 5 + 7);
    EXPECT_EQ(countAfter(5), 20 + 21);
    EXPECT_FALSE(system->IsEmitting());

    system->Main().maxParticles = 45;
    system->Main().loops = true;
    system->Play();
    EXPECT_EQ(countAfter(20), 45);
}

TEST_F(EffectTest, ParticleSystemsTellWhenTheLastOneHasGone) {
    ParticleSystem *system = AddSystem();
    ParticleSystem *child = AddSystem(system->GetTransform());
    system->Main().loops = child->Main().loops = true;
    system->Main().rate = child->Main().rate = 100;
    EXPECT_TRUE(system->IsStopped());
    system->Play();
    Step(60);
    EXPECT_TRUE(child->IsPlaying());

    system->Stop();
    Step(15);
    EXPECT_FALSE(system->IsStopped());
    EXPECT_EQ(stops, 0);
    Step(30);
    EXPECT_TRUE(system->IsStopped() && child->IsStopped());
    EXPECT_EQ(stops, 2);

    // Clearing the particles ends a system at once. One that doesn't loop ends by itself.
    system->Play(false);
    Step(2);
    system->Stop(false, ParticleSystem::StopMode::StopEmittingAndClear);
    Step();
    EXPECT_EQ(stops, 3);
    child->Main().loops = false;
    child->Play();
    Step(120);
    EXPECT_EQ(stops, 4);
}

TEST_F(EffectTest, ParticlesFlyAndFall) {
    ParticleSystem *system = AddSystem();
    system->Main().speed = 2;
    system->Main().angle = 0;
    system->Main().radius = 0;
    system->Main().size = 0;
    system->Main().lifetime = 10;
    system->GetTransform()->SetPosition({5, 0, 0});
    system->Emit(1);
    system->Simulate(1);
    EXPECT_NEAR(system->Bounds().center.y, 2, 0.01f);
    system->GetTransform()->SetPosition({0, 0, 0});
    EXPECT_NEAR(system->Bounds().center.x, 0, 0.01f);

    system->Clear();
    system->Main().usesWorldSpace = true;
    system->Main().gravity = 1;
    system->Emit(1);
    system->GetTransform()->SetPosition({5, 0, 0});
    system->Simulate(1);
    EXPECT_NEAR(system->Bounds().center.x, 0, 0.01f);
    EXPECT_NEAR(system->Bounds().center.y, 2 - 9.81f / 2, 0.2f);
}

TEST_F(EffectTest, TrailsForgetTheOldWay) {
    auto *trail = SceneObject::New("Trail")->AddComponent<TrailRenderer>();
    trail->SetTime(0.5f);
    const auto move = [&](int steps) {
        for (int i = 0; i < steps; ++i) {
            trail->GetTransform()->Translate({1, 0, 0});
            StepSeconds(0.1);
        }
    };
    move(20);
    EXPECT_NEAR(trail->Bounds().Size().x, 5, 1.01f);
    trail->SetEmitting(false);
    StepSeconds(0.3);
    EXPECT_GT(trail->PositionCount(), 0);
    StepSeconds(0.3);
    EXPECT_EQ(trail->PositionCount(), 0);
}

}
