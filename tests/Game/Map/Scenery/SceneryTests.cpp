/*
 * Checks the small behaviours that bring the map's scenery to life: particles with shadows,
 * delayed clips, marquee lights, travellers, drifting clouds and ambient sound. The effect tests
 * describe an object in JSON, instantiate it and compare it after a counted number of frames, 60
 * to the second. The ambience tests use the cloud scenery of the real game, because its sounds
 * depend on the settings and on whether a level is being played.
 */
#include "Engine/Sound/SoundService.h"
#include "Game/GameFixture.h"
#include "Game/Map/Scenery/AmbientSounds.h"
#include "Game/Map/Scenery/AnimationTriggers.h"
#include "Game/Map/Scenery/LoopingTweenManager.h"
#include "Game/Map/Scenery/MarqueeLights.h"
#include "Game/Map/Scenery/ParticleEffects.h"
#include "Hostside/ContentFixture.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

namespace Tarrowby {
namespace {

class SceneEffectTest : public ContentTest {
protected:
    SceneObject &Make(const std::string &object) {
        return *Instantiate(Load<Template>("Effect", R"({"type": "Template", "object": )" + object + "}")->Root());
    }
};

TEST_F(SceneEffectTest, ParticlesGetOneShadowAndEndWithTheirDuration) {
    // A Ref is kept because the effect destroys itself during the test, and the last lines ask
    // whether it is still there.
    const Ref<SceneObject> effect = &Make(R"({"components": {"ParticleSystem": {"sortingOrder": 5, "settings":
        {"duration": 2, "rate": 40}}, "ParticleSelfDestruct": {}, "ParticleShadowSpawner": {"offsetPosition": [0, 0, 0]}}})");
    // The shadow is asked for twice, yet the copy made below holds two systems: the effect and a
    // single shadow, sorted one below it.
    for (int i = 0; i < 2; ++i) {
        Instance::Of(*effect->GetComponent<ParticleShadowSpawner>()).Set("spawnShadow", true);
        Step();
    }
    const auto systems = Instantiate(effect)->GetComponentsInChildren<ParticleSystem>();
    ASSERT_EQ(systems.size(), 2u);
    EXPECT_EQ(systems[1]->SortingOrder(), 4);
    // The duration of 2 seconds is 120 frames. After 2 + 110 the effect still lives, after ten
    // more it is gone.
    Step(110);
    EXPECT_EQ(systems[0]->LocalBounds().Size(), systems[1]->LocalBounds().Size());
    EXPECT_TRUE(effect);
    Step(10);
    EXPECT_FALSE(effect);
}

TEST_F(SceneEffectTest, AGroupOfClipsPlaysOneAfterTheOther) {
    // Nine seconds are long enough for the first clip to be still playing when the second is
    // checked.
    Write("Wave", R"({"type": "AnimationClip", "length": 9})");
    Write("Letter", R"({"type": "Template", "object": {"components": {"ClipPlayer": {"clips": ["Wave"]}}}})");
    SceneObject &word = Make(R"({"children": [{"name": "A", "template": "Letter"}, {"name": "B", "template": "Letter"}],
        "components": {"PlayAnimWithDelay": {"animGroups":
            [{"anims": ["A", "B"], "animName": "Wave", "startDelay": 1, "offsetDelay": 0.5}]}}})");
    // There is one group, so -1 and 1 are out of range and must start nothing.
    for (const int32_t index : {-1, 0, 1})
        Instance::Of(*word.GetComponent<PlayAnimWithDelay>()).Call("playAnimsCO", std::array{Value(index)});
    // The checks fall on frames 55, 85 and 95. A starts after 1 second, at frame 60, and B half a
    // second later, at frame 90.
    for (const auto &[frames, playing] : {std::pair{55, 0}, {30, 1}, {10, 2}}) {
        Step(frames);
        const auto isPlaying = [](const ClipPlayer *letter) { return letter->IsPlaying(); };
        EXPECT_EQ(std::ranges::count_if(word.GetComponentsInChildren<ClipPlayer>(), isPlaying), playing);
    }
}

TEST_F(SceneEffectTest, OnlyTheArmLightsAMarqueeLight) {
    SceneObject &ring = Make(R"({"components": {"Image": {"color": "#FFFFFF00"}, "CircleCollider2D": {},
        "MarqueeLightRotatingCollider": {"fadeTime": 0.5, "rotatingCollider": "Arm"},
        "MarqueeLightCollision": {"rotatingColliderControl": ".", "marqueeLight": "."}},
        "children": [{"name": "Arm", "children": [{"name": "Tip", "components": {"CircleCollider2D": {}}}]}]})");
    MarqueeLightCollision &light = *ring.GetComponent<MarqueeLightCollision>();
    // The ring's own collider comes first, the one at the tip of the arm second. Just the latter
    // may switch the light on.
    const std::vector<Collider2D *> colliders = ring.GetComponentsInChildren<Collider2D>();
    const auto alphaAfter = [&](int frames) { return Step(frames), ring.GetComponent<Graphic>()->Color().a; };
    light.OnTriggerEnter(*colliders[0]);
    EXPECT_EQ(alphaAfter(15), 0);
    light.OnTriggerEnter(*colliders[1]);
    // 15 frames are half of the fade time, so the alpha must be on its way, neither 0 nor full.
    EXPECT_THAT(alphaAfter(15), testing::AllOf(testing::Gt(0.2f), testing::Lt(0.6f)));
    light.OnTriggerExit(*colliders[1]);
    EXPECT_EQ(alphaAfter(70), 0);
}

TEST_F(SceneEffectTest, ATravellerGoesRoundWithoutAJumpAndFacesItsWay) {
    const Transform &bird =
        *Make(R"({"scale": [0.1, 0.1, 1], "children": [{"components": {"RouteTraveller": {"speed": 2}}}],
        "components": {"EasySplinePath2D": {"spacing": 0.7, "path": {"closed": true,
            "points": [[0, 0], [1, 1], [3, 1], [4, 0], [3, -1], [1, -1]]}}}})")
             .GetTransform()
             ->Child(0);
    Step(60);
    // At 2 units a second a frame covers 0.033, just under the limit of 0.035. The loop runs past
    // the point where the ring closes, so a jump there would be caught. At frame 200 the bird is
    // on its way back and mirrored.
    for (int frame = 61; frame < 330; ++frame) {
        const Vector3 before = bird.LocalPosition();
        Step();
        ASSERT_LT(Math::Distance(before, bird.LocalPosition()), 0.035f) << frame;
        ASSERT_TRUE(frame != 200 || bird.LocalScale().x == -1);
    }
    EXPECT_EQ(bird.LocalScale().x, 1);
}

TEST_F(SceneEffectTest, ACloudCrossesItsWayAgainAndAgainUntilItIsDisabled) {
    SceneObject &sky =
        Make(R"({"components": {"LoopingTweenManager": {"startPoint": "From", "endPoint": "To", "axis": "Y",
        "targetTrans": [{"target": "Cloud", "baseSpeed": 0.1}]}}, "children": [{"name": "From"},
        {"name": "To", "position": [7, 10, 0]}, {"name": "Cloud", "position": [3, 0, 0], "components": {"SpriteRenderer": {}}}]})");
    LoopingTweenManager &drift = *sky.GetComponent<LoopingTweenManager>();
    // This has to stay a reference to the transform's position. A copy wouldn't change, and the
    // loop below would run to its cap of 200.
    const Vector3 &cloud = sky.GetTransform()->Find("Cloud")->LocalPosition();
    const auto framesToRestart = [&] {
        int frames = 0;
        // Counts steps of a tenth of a second until y falls, which is the jump back to the start.
        // Starting from -1 lets the first pass through.
        for (float before = -1; cloud.y >= before && frames < 200; ++frames)
            before = cloud.y, StepSeconds(0.1);
        return frames;
    };
    drift.Init();
    // The first count is dropped; it serves to bring the cloud to a fresh start, so that the next
    // one measures a whole crossing. The cloud moves along Y alone and keeps its x of 3.
    framesToRestart();
    EXPECT_THAT(framesToRestart(), testing::AllOf(testing::Ge(76), testing::Le(144)));
    EXPECT_EQ(cloud, Vector3(3, 0));

    drift.SetEnabled(false);
    // Enabling doesn't start the drift again: the cloud stays where it was.
    drift.SetEnabled(true);
    Step(5);
    EXPECT_EQ(cloud, Vector3(3, 0));
}

class AmbienceTest : public GameTest {
protected:
    // The members below are initialised before this body runs, so the 200 frames pass with the
    // scenery in place and the wind can reach its full volume.
    AmbienceTest() { Step(200); }

    SceneObject &air = *Instantiate(ContentLoader::Current().Load<Template>("map/scenery/Clouds")->Root());
    FadeSound &fade = *air.GetComponentInChildren<FadeSound>(true);
    AudioSource &wind = *fade.GetComponent<AudioSource>();
    PlayRandomSound &birds = *air.GetComponentInChildren<PlayRandomSound>(true);
};

TEST_F(AmbienceTest, TheWindFadesOutUnlessItIsFadedInAgain) {
    const float full = wind.Volume();
    fade.FadeOutAudio();
    // Half the volume is gone after 30 frames, so a whole fade takes about 60.
    Step(30);
    EXPECT_NEAR(wind.Volume(), full / 2, full / 20);
    // Fading in halfway must cancel the fade out; otherwise the wind would stop within the next 60
    // frames.
    fade.FadeInAudio();
    Step(60);
    EXPECT_TRUE(wind.IsPlaying());
    // The later check on unloaded audio data means something only for a recorded clip.
    ASSERT_TRUE(wind.Clip()->Recorded());
    fade.FadeOutAudio();
    Step(65);
    EXPECT_FALSE(wind.IsPlaying());
    EXPECT_FALSE(wind.Clip()->IsAudioDataLoaded());
}

TEST_F(AmbienceTest, BirdsComeAfterADelayUntilTheyAreStopped) {
    AudioSource &source = *birds.GetComponent<AudioSource>();
    EXPECT_FALSE(source.Clip());
    birds.StartRandomSounds();
    Step(11, TimeSpan::FromSeconds(1));
    EXPECT_TRUE(source.Clip());
    birds.StopRandomSounds();
    // The clip is cleared by hand, so that any further bird would show by setting a new one.
    source.SetClip(nullptr);
    Step(11, TimeSpan::FromSeconds(1));
    EXPECT_FALSE(source.Clip());
}

TEST_F(AmbienceTest, ItIsSilentWithoutSoundsAndBehindALevel) {
    // The sound is on in the last round, so the wind is playing when the level starts and its
    // silence there is due to the level.
    for (const bool isOn : {false, true}) {
        Norvex::Services::Sound()->Settings().SetSfxOn(isOn);
        Step(2);
        EXPECT_EQ(wind.IsPlaying(), isOn);
    }
    Play();
    Step();
    EXPECT_FALSE(wind.IsPlaying());
}

}
}
