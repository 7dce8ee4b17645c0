/*
 * Plays canvas effects in a started level and checks which events they send, and in which order
 * with their end callback. Handlers for three kinds of event and the callback all write to one
 * list, heard, so its order shows whether something came before or after the end. Rest runs the
 * frames until the effect has gone, then hands the list over and empties it, so each check sees
 * only what was heard since the last one.
 */
#include "Game/Boosters/BoosterPlacingEffects.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/GameFixture.h"
#include "Game/Hud/WinCelebrationEffects.h"
#include "Game/LiveEvents/WinStreak/IWinStreakManager.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Format.h"

namespace Tarrowby {
namespace {

class CanvasEffectsTest : public GameTest {
protected:
    using Effect = WendalCanvasEffectType;

    CanvasEffectsTest() {
        Play();
        // The handlers are added after Play, so nothing sent while the level starts gets into the
        // list.
        const auto events = Norvex::Services::Event();
        events->AddEventHandler<AddMoves>(
            [this](AddMoves &event) { heard.push_back(Format("{0} moves", event.Value)); });
        events->AddEventHandler<AddBoosterToBoard>(
            [this](AddBoosterToBoard &event) { heard.push_back(event.BoosterName); });
        events->AddEventHandler<DesperateBuyPurchaseFlowCompleteEvent>([this] { heard.push_back("bought"); });
    }
    // Returns all that is heard until the effect has gone.
    std::vector<std::string> Show(int32_t effect, int32_t loopTimes = 1) {
        Norvex::ServiceRef<Norvex::IUserInterfaceService>()->PlayCanvasEffect(effect, End(), loopTimes);
        return Rest();
    }
    Action End() {
        return [this] { heard.push_back("end"); };
    }
    std::vector<std::string> Rest() {
        // The loop below stops as soon as it finds no effect, so one that takes some frames to
        // appear needs this head start.
        Step(10);
        // An effect that never goes away fails the check below after 600 more frames instead of
        // hanging the test.
        for (int frame = 0; frame < 600 && !Stage::Current().FindComponents<Norvex::CanvasEffect>().empty(); ++frame)
            Step();
        EXPECT_THAT(Stage::Current().FindComponents<Norvex::CanvasEffect>(), testing::IsEmpty());
        return std::exchange(heard, {});
    }

    std::vector<std::string> heard;
};

TEST_F(CanvasEffectsTest, MovesAreAddedOnceAndOnlyAPurchaseIsAnnounced) {
    using testing::ElementsAre;
    // Two loops of five moves are told as one event of 10, not as two of 5.
    EXPECT_THAT(Show(Effect::PLUS_FIVE_MOVES_BOOSTER, 2), ElementsAre("10 moves", "end"));
    EXPECT_THAT(Show(Effect::DB_PLUS_X_MOVES_BOOSTER), ElementsAre("end", "bought"));

    // Both lists add up to 7, as 5 + 2 and 3 + 2 + 1 + 1, and either way a single event of 7 moves
    // is expected.
    for (const std::vector<int32_t> &counts : {std::vector{5, 2}, {3, 2, 1, 1}}) {
        Norvex::ServiceRef<IDesperateBuyManager>()->SetLastRewardsGranted({{}, counts, 7, 7});
        EXPECT_THAT(Show(Effect::DB_PLUS_X_MOVES_BOOSTER), ElementsAre("7 moves", "end", "bought"));
    }
}

TEST_F(CanvasEffectsTest, EffectsEndWhenTheirBoostersHaveLanded) {
    using testing::ElementsAre;
    EXPECT_THAT(Show(Effect::SUPER_RAINBOW_CAKE_DROP), ElementsAre("SuperRainbowCakeBooster", "end"));

    // Both are running, but only the bomb is put on the board; the moves must not be announced as
    // a board booster.
    for (const char *timebox : {"UnlimitedBomb", "UnlimitedPlus5Moves"})
        Norvex::ServiceRef<Norvex::ITimeboxService>()->AddEvent({timebox, 600});
    EXPECT_THAT(Show(Effect::TIMED_BOOSTERS_PREGAME), ElementsAre("BombBreakerBooster", "end"));

    struct Streak : IWinStreakManager {
        bool CanApplyOnLevel() const override { return true; }
        int32_t GetCurrentTier() const override { return 2; }
        // There is no picture to wait for, and the effect has to end all the same.
        std::shared_ptr<Norvex::Future<Ref<Sprite>>> GetCurrentTierSprite() override { return nullptr; }
        std::vector<std::string> GetCurrentTierBoosters() const override {
            return {"PlusTwoMovesBooster", "BombBreakerBooster", "PlusFiveMovesBooster"};
        }
    };
    Norvex::Services::Container().BindInstance<IWinStreakManager>(std::make_shared<Streak>());
    auto &surf = *SceneObject::New("Surf")->AddComponent<SurfStreakPreGameEffect>();
    surf.AddBoardBoosters();
    surf.StartRoutine(surf.Play(End(), 0));
    EXPECT_THAT(Rest(), ElementsAre("BombBreakerBooster", "end"));
}

TEST_F(CanvasEffectsTest, TheCelebrationsOfEventsEndWithoutTheirModelsAndWaitOnlyInTheSecondFlow) {
    using testing::ElementsAre;
    auto &baking = *SceneObject::New("Baking")->AddComponent<BakingChallengeWinCelebrationEffect>();
    baking.StartRoutine(baking.Play(End(), 0));
    EXPECT_THAT(Rest(), ElementsAre("end"));

    for (const bool waits : {false, true}) {
        Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()->postFlowV2 = waits;
        // A Ref turns false once its component is destroyed, so it can still be tested after the
        // effect has gone.
        const Ref<RainbowRunWinCelebrationEffect> run =
            SceneObject::New("Run")->AddComponent<RainbowRunWinCelebrationEffect>();
        run->StartRoutine(run->Play(End(), 0));
        Step(30);
        // Without the wait the effect is gone within 30 frames; with it, it stays until the tap.
        // This is an ASSERT because the tap below goes through run.
        ASSERT_EQ(bool(run), waits);
        if (waits)
            run->OnTapToContinue();
        EXPECT_THAT(Rest(), ElementsAre("end"));
    }
}

}
}
