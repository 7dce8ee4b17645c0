/*
 * Runs two kinds of flight frame by frame: a booster that flies to a board cell, and a reward that
 * flies to a counter on the screen. Both take their timing or curve from fields set here with
 * SetField, so the numbers expected don't depend on the loaded assets. The callbacks set local
 * flags, which tell how far a flight has come.
 */
#include "Game/Boosters/BoardBoosterTweener.h"
#include "Game/Boosters/GameMoveTweener.h"

#include "Game/GameFixture.h"

#include "Engine/UI/Motion/MotionController.h"
#include "Engine/UI/Screens/TransformService.h"
#include "Foundation/Json.h"
#include "Foundation/SetField.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

namespace {

using FlightTest = GameTest;

TEST_F(FlightTest, ABoosterLandsThenBurstsThenIsGone) {
    auto &tweener = *Instantiate(ContentLoader::Current().Load<SceneObject>("boosters/BoardBoosterTweener"))
                         ->GetComponent<BoardBoosterTweener>();
    SetField(&tweener, "spawnDelay", 0.3f);
    SetField(&tweener, "endEffectsDelay", 0.5f);
    const Ref<Sprite> picture = ContentLoader::Current().Load<Sprite>("pictures/pieces/rainbow");
    // An id that isn't known must fly and end just like the others.
    for (const char *effectId : {"ads", "multiUse", "unknown"}) {
        bool hasLanded = false;
        tweener.Play({}, {2, 1, 0}, picture.Get(), [&] { hasLanded = true; }, effectId);
        // Stops shortly before the callback, which comes 18 frames after the flight of 33 frames.
        Step(33 + 15);
        // Takes the first effect on the stage, which is the new one only because each round ends
        // with the old one gone.
        const Ref<BoardBoosterEffect> effect = Stage::Current().FindComponents<BoardBoosterEffect>().at(0);
        const SceneObject &burst = *effect->GetTransform()->Find("Burst")->Host();
        EXPECT_FLOAT_EQ(effect->GetTransform()->Position().x, 2);
        EXPECT_FALSE(hasLanded);
        // Counted from the start, the checks come at frames 48, 78, 168 and 183: still waiting,
        // landed without a burst, bursting, gone.
        Step(30);
        EXPECT_TRUE(hasLanded && !burst.IsActiveSelf());
        Step(90);
        // The effect is tested first because burst belongs to it and can't be read once it is
        // destroyed.
        EXPECT_TRUE(effect && burst.IsActiveSelf());
        Step(15);
        EXPECT_FALSE(effect);
    }
}

TEST_F(FlightTest, AMotionFliesToTheCounterWhichThenSwellsForASecond) {
    Transform &counter = *SceneObject::New("Counter")->GetTransform();
    counter.SetPosition({3, 4, 0});
    Norvex::ServiceRef<Norvex::TransformService>()->Register(0, counter);
    const Ref<SceneObject> token =
        Instantiate(ContentLoader::Current().Load<SceneObject>("ui/kit/rewards/FlyOut#Flyer"));
    auto &tweener = *token->AddComponent<MotionControllerGameMoveTweener>();
    // Replaces whatever calls the asset had wired to the end of its motion, so that the end
    // reaches this tweener.
    token->GetComponent<Norvex::MotionController>()->motionGroups[0].tweenEvents.tweenEndEvent.assign(
        {WiredCall(&tweener, "OnComplete")});
    // Rises to 2 halfway and falls back to 0. The counter peaks at 1.8 and ends at 1, so the curve
    // isn't used as the scale itself.
    SetField(&tweener, "scaleAnimationCurve", Json::Parse("[[0, 0], [0.5, 2], [1, 0]]"));

    bool isOver = false;
    // The swelling is started only from the callback of the flight, so isOver covers both parts in
    // turn.
    tweener.Play({}, [&] { tweener.ExtraAnimation([&] { isOver = true; }); });
    float largest = 0;
    for (int frame = 0; frame < 300 && !isOver; ++frame, Step())
        largest = std::max(largest, counter.LocalScale().x);
    EXPECT_TRUE(isOver);
    EXPECT_FLOAT_EQ(token->GetTransform()->Position().y, 4);
    EXPECT_FLOAT_EQ(largest, 1.8f);
    EXPECT_FLOAT_EQ(counter.LocalScale().x, 1);
}

}

}
