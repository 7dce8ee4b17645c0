#pragma once

#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Tasks/EventTaskSequencerValidators.h"

#include "Foundation/Signal.h"

#include <map>

namespace Tarrowby {

// Tells a state machine that runs in circles: too many steps within one frame.
class EventTaskSequencerComponentMonitor {
public:
    static constexpr int32_t MaxCallsPerFrame = 50;

    // Counts this step, too.
    bool ShouldAbort();

private:
    int32_t lastFrameChecked = -1;
    int32_t callCountThisFrame = 0;
};

// Where a task may go from one of its states: to that of the first group whose validators pass.
class EventTaskSequencerState {
public:
    enum class MultiValidatorOperationMode : int32_t { AND, OR };

    struct ValidatorsForStateData {
        std::vector<Ref<EventTaskSequencerValidator>> validators;
        MultiValidatorOperationMode multiValidatorOperationMode = MultiValidatorOperationMode::AND;
        EventTaskState taskStateToSwitchTo = EventTaskState::Invalid;

        // Validators for other data are passed over.
        bool Passes(const IEventTaskSequencerData *data) const;
        static void Describe(TypeDescription<ValidatorsForStateData> type);
    };

    EventTaskState TaskState() const { return taskState; }
    // Its own, if nothing passes.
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
    // The first callback hears of the present state at once, and then of each change.
    virtual void InitializeSequencer(const TData *data, ChangedStateCallback changedStateCallback,
                                     Action abortCallback) = 0;
    // Goes on by one state at most.
    virtual void UpdateSequencer(const TData *data) = 0;
    virtual void CleanupSequencer() = 0;
    // For the log.
    virtual std::string StringifySequencerData(const TData *data) const = 0;
};

// The machine itself, whatever its data is.
class EventTaskStateMachine : public DataAsset {
public:
    static void Describe(TypeDescription<EventTaskStateMachine> type);

protected:
    using ChangedStateCallback = Delegate<void(EventTaskState)>;

    void Begin(const IEventTaskSequencerData *data, ChangedStateCallback changedState, Action abort);
    void CalculateState(const IEventTaskSequencerData *data, bool forceCallback);
    void Clean();
    virtual std::string TextOf(const IEventTaskSequencerData *data) const = 0;
    // Of its data, for the log.
    virtual const Type &DataType() const = 0;
    EventTaskState CachedCurrentTaskState() const { return cachedCurrentTaskState; }

private:
    const EventTaskSequencerState *Transition(EventTaskState state);

    // One for each state, also for "Invalid", in which it begins. The last one counts.
    std::vector<EventTaskSequencerState> eventTaskSequencerStates;

    std::map<EventTaskState, const EventTaskSequencerState *> transitions;
    ChangedStateCallback cachedChangedStateCallback;
    Action cachedAbortCallback;
    EventTaskState cachedCurrentTaskState = EventTaskState::Invalid;
    bool aborted = false;
    EventTaskSequencerComponentMonitor eventTaskSequencerComponentMonitor;
};

// A component that leads an event's tasks from state to state, as designers have drawn it. The event gives it its data
// and asks it to go on. One that runs in circles is stopped for good.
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

// The named values as JSON.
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
