/*
 * Supplies the cases for two popup validators in one static object, whose function provides a fake
 * tracker and binds a fake run before the validators are asked. Each case names a validator and
 * the facts it depends on.
 */
#include "Game/RainbowRun/FakeRunTracker.h"
#include "Game/ValidatorCases.h"

#include "Game/RainbowRun/IRainbowRunManager.h"

namespace Tarrowby {
namespace {

struct FakeRun : IRainbowRunManager {
    void CheckForEndState() override {}
    FACT(bool, IsActive)
    FACT(bool, TransitionToDefault)
    FACT(bool, UnlockedNewIsland)
    FACT(bool, TransitionToRainbowRun)
};

const ValidatorCases cases(
    [] {
        ProvideAchievement<FakeRunTracker>();
        Norvex::Services::Container().BindInstance<IRainbowRunManager>(std::make_shared<FakeRun>());
    },
    {{"RainbowRunOutroSequencedPopupValidator", "TransitionToDefault ConfigIsActive", "CurrentScore"},
     {"RainbowRunTrackerSequencedPopupValidator", "TransitionToDefault ConfigIsActive CurrentScore",
      "CurrentHighScore"}});

}
}
