#pragma once

#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"

#include "Engine/State/UntypedDictionaryHelper.h"

namespace Tarrowby {

// The base class of quests whose tasks are played one at a time, led by a task sequencer among their components. The
// quest stores the index of the current task. Its CurrentState() is always END.
class BaseSequencedEventSTaskQuestModel : public BaseStandardizedQuestModel {
public:
    // SetTaskIndex limits the index to the list of tasks.
    int32_t TaskIndex() const { return GetStateData<int32_t>("taskIndex", 0); }
    void SetTaskIndex(int32_t value);
    // The highest index of a task: 0 without a list, -1 for an empty one.
    int32_t MaxTaskIndex() const;
    List Tasks() const { return ConfigData<List>("tasks", nullptr); }
    template <typename T>
    T TaskData(int32_t taskIndex, std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return Norvex::UntypedDictionaryHelper::Get<T>(TaskAt(taskIndex), key, defaultValue);
    }

    void Activate() override;
    bool EventComplete() const override { return IsTerminated(); }
    void StartEvent() override {}
    void TerminateEvent() override;
    Norvex::PlayerFacingStates CurrentState() const override { return Norvex::PlayerFacingStates::END; }
    bool MustPopOnActivate() const override { return false; }
    bool MustPopOnDeactivate() const override { return false; }
    bool HasTerminationBlockers() const override { return false; }

    static void Describe(TypeDescription<BaseSequencedEventSTaskQuestModel> type);

protected:
    // The last state that the sequencer has reported.
    EventTaskState currentModelTaskState = EventTaskState::Invalid;

private:
    // Null if there is no such task.
    Dictionary TaskAt(int32_t taskIndex) const;
};

}
