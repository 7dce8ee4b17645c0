/*
 * Runs the timer of one kind of hint and passes the level's events on to the virtual methods that
 * derived modules override. HintController calls the public methods; StartHintTimer then starts
 * HintTimer, which waits and calls DoHint for as long as the controller allows hints.
 */
#include "Game/Levels/Help/AbstractHintModule.h"

#include "Game/Levels/Help/HintController.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/IBoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/AsyncService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

AbstractHintModule::AbstractHintModule(const Settings &settings, HintController &hintController,
                                       MatchGame::ILevelManager &levelManager)
    : levelManager(levelManager), timing(settings), hintController(hintController) {}

MatchGame::BoardController *AbstractHintModule::Board() const {
    MatchGame::IBoardController *level = levelManager.GetBoardController();
    return level ? level->CurrentBoard() : nullptr;
}

void AbstractHintModule::OnLevelLoadComplete() {
    Reset();
    DoLevelLoadComplete();
}

void AbstractHintModule::OnLevelStart() {
    if (Enabled)
        StartHintTimer();
}

void AbstractHintModule::OnResolveStart() {
    if (Enabled)
        DoResolveStart();
}

void AbstractHintModule::OnInputChange(const MatchGame::InputStateChangeEvent &event) {
    if (!Enabled)
        return;
    // A change between two active states leaves the timer alone, so the wait isn't restarted. With
    // active states 1 and 2, going from 1 to 2 does nothing, and going from 2 to 3 stops the
    // timer.
    const bool wasActive = std::ranges::count(timing.activeInputs, event.InputStateFrom) > 0;
    const bool isActive = std::ranges::count(timing.activeInputs, event.InputStateTo) > 0;
    if (timerRoutine && wasActive && !isActive)
        StopHintTimer();
    else if (!timerRoutine && isActive && hintController.CanTriggerHint())
        StartHintTimer();
}

void AbstractHintModule::StopHint() {
    if (Enabled)
        DoStopHint();
}

void AbstractHintModule::OnLevelEnd() {
    if (!Enabled)
        return;
    StopHintTimer();
    Reset();
}

void AbstractHintModule::OnLevelUnloadComplete() {
    std::exchange(timerRoutine, nullptr).Stop();
    Reset();
}

void AbstractHintModule::StartHintTimer() {
    // A timer that is already running keeps its progress, but DoStartHint is called either way.
    if (!timerRoutine)
        timerRoutine = Norvex::Services::Async()->StartRoutine(HintTimer());
    DoStartHint();
}

void AbstractHintModule::StopHintTimer() {
    std::exchange(timerRoutine, nullptr).Stop();
    DoStopHint();
}

Routine AbstractHintModule::HintTimer() {
    co_await WaitForSeconds(randomizer.CreateFloat() * RANDOM_TIME_OFFSET);
    // With an interval of 5 seconds, the first hint comes after 5 to 7 seconds. If hints are
    // disabled when the wait ends, that turn is skipped and another full interval begins.
    while (hintController.CanTriggerHint()) {
        co_await WaitForSeconds(timing.interval);
        if (!hintController.TriggerHintsDisabled())
            co_await DoHint();
    }
}

void AbstractHintModule::Settings::Describe(TypeDescription<Settings> type) {
    type.Fields<&Settings::interval, &Settings::activeInputs>();
}
void AbstractHintModuleDefinition::Describe(TypeDescription<AbstractHintModuleDefinition> type) {
    type.Base<DataAsset>();
}

}
