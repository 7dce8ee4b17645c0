#pragma once

#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Tasks/EventTaskSequencerValidators.h"

#include "Foundation/Signal.h"

#include <map>

namespace Tarrowby {

// Detects a state machine that runs in circles, by too many steps within one frame.
class EventTaskSequencerComponentMonitor {
public:
    static constexpr int32_t MaxCallsPerFrame = 50;

    // Counts a step, and returns whether there were too many in this frame.
    bool ShouldAbort();

private:
    int32_t lastFrameChecked = -1;
    int32_t callCountThisFrame = 0;
};

// A state of a task, and the states that can follow, each with its validators. The task changes to the first of them
// whose validators pass.
class EventTaskSequencerState {
public:
    enum class MultiValidatorOperationMode : int32_t { AND, OR };

    struct ValidatorsForStateData {
        std::vector<Ref<EventTaskSequencerValidator>> validators;
        MultiValidatorOperationMode multiValidatorOperationMode = MultiValidatorOperationMode::AND;
        EventTaskState taskStateToSwitchTo = EventTaskState::Invalid;

        // Ignores validators that are for another class of data.
        bool Passes(const IEventTaskSequencerData *data) const;
        static void Describe(TypeDescription<ValidatorsForStateData> type);
    };

    EventTaskState TaskState() const { return taskState; }
    // Returns the first state that can follow and whose validators pass, or else the current state.
    EventTaskState CalculateNewState(const IEventTaskSequencerData *data) const;

    static void Describe(TypeDescription<EventTaskSequencerState> type);

private:
    EventTaskState taskState = EventTaskState::Invalid;
    std::vector<ValidatorsForStateData> validatorsForStateDatas;
};

template <typename TData>
class IEventTaskSequencerComponent {
public:
    using ChangedStateCallback = Delegate<void(EventTaskState)>;

    virtual ~IEventTaskSequencerComponent() = default;
    // Calls changedStateCallback at once with the current state, and then at each change.
    virtual void InitializeSequencer(const TData *data, ChangedStateCallback changedStateCallback,
                                     Action abortCallback) = 0;
    // Changes the task's state if the data calls for it: by one step at most, even if another could follow at once.
    virtual void UpdateSequencer(const TData *data) = 0;
    virtual void CleanupSequencer() = 0;
    // Returns the data as a text for the log.
    virtual std::string StringifySequencerData(const TData *data) const = 0;
};

// The part of the state machine that doesn't depend on the class of its data.
class EventTaskStateMachine : public DataAsset {
public:
    static void Describe(TypeDescription<EventTaskStateMachine> type);

protected:
    using ChangedStateCallback = Delegate<void(EventTaskState)>;

    void Begin(const IEventTaskSequencerData *data, ChangedStateCallback changedState, Action abort);
    void CalculateState(const IEventTaskSequencerData *data, bool forceCallback);
    void Clean();
    virtual std::string TextOf(const IEventTaskSequencerData *data) const = 0;
    // The type of the state machine's data, for the log.
    virtual const Type &DataType() const = 0;
    EventTaskState CachedCurrentTaskState() const { return cachedCurrentTaskState; }

private:
    const EventTaskSequencerState *Transition(EventTaskState state);

    // One entry for each state, also for "Invalid", in which the machine begins. If a state has several entries, the
    // last one counts.
    std::vector<EventTaskSequencerState> eventTaskSequencerStates;

    std::map<EventTaskState, const EventTaskSequencerState *> transitions;
    ChangedStateCallback cachedChangedStateCallback;
    Action cachedAbortCallback;
    EventTaskState cachedCurrentTaskState = EventTaskState::Invalid;
    bool aborted = false;
    EventTaskSequencerComponentMonitor eventTaskSequencerComponentMonitor;
};

// Changes the state of an event's tasks by rules that designers set. The event calls UpdateSequencer with its data when
// a change may be due. A machine that runs in circles is stopped for good.
template <typename TData>
class BaseEventTaskSequencerComponent : public EventTaskStateMachine, public IEventTaskSequencerComponent<TData> {
public:
    using ChangedStateCallback = Delegate<void(EventTaskState)>;

    void InitializeSequencer(const TData *data, ChangedStateCallback changedStateCallback,
                             Action abortCallback) override {
        Begin(data, std::move(changedStateCallback), std::move(abortCallback));
    }
    void UpdateSequencer(const TData *data) override { CalculateState(data, false); }
    void CleanupSequencer() override { Clean(); }
    std::string StringifySequencerData(const TData *data) const override;

protected:
    std::string TextOf(const IEventTaskSequencerData *data) const override {
        return this->StringifySequencerData(dynamic_cast<const TData *>(data));
    }
    const Type &DataType() const override { return Type::Of<TData>(); }
};

// Returns data->SequencerData() as JSON. `data` may be null.
std::string StringifyEventTaskData(const IEventTaskSequencerData *data);

template <typename TData>
std::string BaseEventTaskSequencerComponent<TData>::StringifySequencerData(const TData *data) const {
    return StringifyEventTaskData(data);
}

class BiscaneClimbEventTaskSequencerComponent final
    : public BaseEventTaskSequencerComponent<IBiscaneClimbEventTaskSequencerData> {
public:
    std::string StringifySequencerData(const IBiscaneClimbEventTaskSequencerData *data) const override;
    static void Describe(TypeDescription<BiscaneClimbEventTaskSequencerComponent> type);
};

}
