#pragma once

#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"

#include "Engine/State/UntypedDictionaryHelper.h"

namespace Tarrowby {

// The base of quests that play a list of tasks one at a time, as a task sequencer among their components leads them.
// The quest remembers which task it is at. To the standardized screens it has nothing to say.
class BaseSequencedEventSTaskQuestModel : public BaseStandardizedQuestModel {
public:
    // Kept within the list.
    int32_t TaskIndex() const { return GetStateData<int32_t>("taskIndex", 0); }
    void SetTaskIndex(int32_t value);
    // 0 without a list, and -1 for an empty one.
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
    // As the sequencer told it last.
    EventTaskState currentModelTaskState = EventTaskState::Invalid;

private:
    // Or none.
    Dictionary TaskAt(int32_t taskIndex) const;
};

}
