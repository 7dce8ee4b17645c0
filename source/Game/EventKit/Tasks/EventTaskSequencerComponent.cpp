/*
 * Runs a state machine whose states and transitions are data. Begin stores the owner's callbacks
 * and calculates the first state, and later calls of CalculateState pass the event's data to the
 * validators of the current state and report a change to the owner. Each call moves by one
 * transition at most. As the owner may calculate again from within its callback, a monitor counts
 * the calls in a frame and aborts the machine when there are too many.
 */
#include "Game/EventKit/Tasks/EventTaskSequencerComponent.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Hostside/Frames/FrameTime.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::Services;

// Counts the calls within one frame and starts again at 0 when the frame number differs from that
// of the previous call. The first MaxCallsPerFrame calls pass, and the next one in the same frame
// returns true.
bool EventTaskSequencerComponentMonitor::ShouldAbort() {
    if (std::exchange(lastFrameChecked, FrameTime::FrameCount()) != FrameTime::FrameCount())
        callCountThisFrame = 0;
    return ++callCountThisFrame > MaxCallsPerFrame;
}

// --- A single state ---

bool EventTaskSequencerState::ValidatorsForStateData::Passes(const IEventTaskSequencerData *data) const {
    // Builds a test for validators that give a certain answer. An unset validator matches neither
    // answer, so it can't block an AND group or satisfy an OR group.
    const auto judges = [data](bool answer) {
        return [data, answer](const Ref<EventTaskSequencerValidator> &validator) {
            return validator && validator->Judge(data) == answer;
        };
    };
    switch (multiValidatorOperationMode) {
    case MultiValidatorOperationMode::AND:
        // Passes if no validator says no, so a group without validators passes too.
        return std::ranges::none_of(validators, judges(false));
    case MultiValidatorOperationMode::OR:
        // Needs at least one yes, so a group without validators fails.
        return std::ranges::any_of(validators, judges(true));
    }
    return false;
}

EventTaskState EventTaskSequencerState::CalculateNewState(const IEventTaskSequencerData *data) const {
    // The first group that passes wins, so the order of the groups is their priority. If none
    // passes, the state stays as it is.
    const auto passing = std::ranges::find_if(
        validatorsForStateDatas, [data](const ValidatorsForStateData &group) { return group.Passes(data); });
    return passing == validatorsForStateDatas.end() ? taskState : passing->taskStateToSwitchTo;
}

// --- The state machine ---

void EventTaskStateMachine::Begin(const IEventTaskSequencerData *data, ChangedStateCallback changedState,
                                  Action abort) {
    cachedChangedStateCallback = std::move(changedState);
    cachedAbortCallback = std::move(abort);
    // Forced, so that the owner is told the first state even if it equals the cached one. After
    // Clean the machine starts from Invalid, so the data needs an entry for that state; without
    // one, an error is logged and the owner isn't called.
    CalculateState(data, true);
}

void EventTaskStateMachine::Clean() {
    transitions.clear();
    cachedChangedStateCallback = nullptr;
    cachedCurrentTaskState = EventTaskState::Invalid;
}

const EventTaskSequencerState *EventTaskStateMachine::Transition(EventTaskState state) {
    // Built on first use after construction or Clean. The map points into the list of states, so
    // that list mustn't change while the map is filled. If a state is listed twice, the later
    // entry counts.
    if (transitions.empty())
        for (const EventTaskSequencerState &each : eventTaskSequencerStates)
            transitions[each.TaskState()] = &each;
    const auto found = transitions.find(state);
    return found == transitions.end() ? nullptr : found->second;
}

void EventTaskStateMachine::CalculateState(const IEventTaskSequencerData *data, bool forceCallback) {
    if (aborted)
        return;
    // Comes before the lookup, so that calls which change nothing are counted as well.
    if (eventTaskSequencerComponentMonitor.ShouldAbort()) {
        Services::GetLogger(Type::OfObject(*this))
            .Error("High frequency of CalculateState calls detected, potential recursive loop with data: {0}",
                   TextOf(data));
        // Set before the callback, in which the owner may call this function again.
        aborted = true;
        return cachedAbortCallback();
    }
    const EventTaskSequencerState *transition = Transition(cachedCurrentTaskState);
    if (!transition) {
        Services::GetLogger(Type::OfObject(*this))
            .Error("{0} could not handle cachedCurrentTaskState {1}", DataType().Name(),
                   NameOf(cachedCurrentTaskState));
        return;
    }
    const EventTaskState newState = transition->CalculateNewState(data);
    if (newState == cachedCurrentTaskState && !forceCallback)
        return;
    // Stored before the callback, so that a nested CalculateState goes on from the new state
    // instead of reporting this one again.
    cachedCurrentTaskState = newState;
    // A copy, since the owner may clean up within the call.
    const ChangedStateCallback changedState = cachedChangedStateCallback;
    changedState(newState);
}

// --- Texts for the log ---

std::string StringifyEventTaskData(const IEventTaskSequencerData *data) {
    // Missing data, or data without values, is written as an empty Value, so the log call works in
    // both cases.
    const Dictionary values = data ? data->SequencerData() : nullptr;
    return Json::Stringify(values ? Value(values) : Value());
}

std::string
BiscaneClimbEventTaskSequencerComponent::StringifySequencerData(const IBiscaneClimbEventTaskSequencerData *data) const {
    // The fields below are read directly from the data, so null has to be answered first.
    if (!data)
        return "null";
    return "BiscaneClimbEventTaskSeuqencerComponent stringified data: TaskState: " + NameOf(CachedCurrentTaskState()) +
           " " +
           Format("CurrentOptInStartedVal: {0} CurrentTaskStartedVal: {1} CurrentLockedStartedVal: {2} "
                  "OptInEndWonVal: {3} ",
                  data->CurrentOptInStartedVal(), data->CurrentTaskStartedVal(), data->CurrentLockedStartedVal(),
                  data->OptInEndWonVal()) +
           Format("CurrentWinStreakCount: {0} WinStreakGoal: {1} ", data->CurrentWinStreakCount(),
                  data->WinStreakGoal()) +
           "General data: " + StringifyEventTaskData(data);
}

void EventTaskSequencerState::ValidatorsForStateData::Describe(TypeDescription<ValidatorsForStateData> type) {
    type.Fields<&ValidatorsForStateData::validators>()
        .Field<&ValidatorsForStateData::multiValidatorOperationMode>("MultiValidatorOperationMode")
        .Field<&ValidatorsForStateData::taskStateToSwitchTo>("TaskStateToSwitchTo");
}
DESCRIBED_ENUM(EventTaskSequencerState::MultiValidatorOperationMode,
               "Tarrowby.EventTaskSequencerState.MultiValidatorOperationMode",
               {"AND", EventTaskSequencerState::MultiValidatorOperationMode::AND},
               {"OR", EventTaskSequencerState::MultiValidatorOperationMode::OR})
void EventTaskSequencerState::Describe(TypeDescription<EventTaskSequencerState> type) {
    type.Fields<&EventTaskSequencerState::taskState, &EventTaskSequencerState::validatorsForStateDatas>();
}

void EventTaskStateMachine::Describe(TypeDescription<EventTaskStateMachine> type) {
    type.Base<DataAsset>().Fields<&EventTaskStateMachine::eventTaskSequencerStates>();
}

void BiscaneClimbEventTaskSequencerComponent::Describe(TypeDescription<BiscaneClimbEventTaskSequencerComponent> type) {
    type.Base<EventTaskStateMachine>();
}
DESCRIBED_TYPE(BiscaneClimbEventTaskSequencerComponent, "Tarrowby.BiscaneClimbEventTaskSequencerComponent")

}
