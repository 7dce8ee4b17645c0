/*
 * Drives the map badge of the quiz, reading the model through the IVudaveroTaskQuestModel
 * interface and casting for it again on each call instead of storing it.
 */
#include "Game/LiveEvents/TeaTimeQuiz/IVudaveroTaskQuestModel.h"
#include "Game/Map/Badges/ModelBadges.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// The badge of the quiz. An exclamation mark reminds the player of a guide that he has put off.
class VudaveroQuestBadge final : public BaseEventBadge {
public:
    static void Describe(TypeDescription<VudaveroQuestBadge> type) {
        type.Base<BaseEventBadge>().Fields<&VudaveroQuestBadge::exclamation>();
    }

protected:
    void UpdateQuestBadgeTimer() override {
        const IVudaveroTaskQuestModel *task = Task();
        // With a model of another type, the timer and the exclamation mark stay as they are.
        if (!task)
            return;
        BaseEventBadge::UpdateQuestBadgeTimer();
        // Finishing the guide removes the mark even if the snooze is still set.
        if (exclamation)
            exclamation->SetActive(task->IsMainFTUESnoozed() && !task->IsMainFTUEComplete());
    }
    std::string GetTimerText() const override { return Task()->EventTimeLeftText(); }

private:
    const IVudaveroTaskQuestModel *Task() const { return dynamic_cast<const IVudaveroTaskQuestModel *>(EventModel()); }

    Ref<SceneObject> exclamation;
};
DESCRIBED_TYPE(VudaveroQuestBadge, "Tarrowby.VudaveroQuestBadge")

}
