#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shows on a badge how many rounds of a game show the player has earned and put off. Hidden if there are none, and for
// other events.
class WaitingRounds final : public Norvex::BindableModelComponent<IBaseQuestModel *> {
public:
    void Setup(IBaseQuestModel *const &model) override { task = dynamic_cast<RecurringTaskBonusQuestModel *>(model); }
    void Bind() override {
        Norvex::SecondTicker::Follow({this, &WaitingRounds::Refresh});
        Refresh();
    }
    void Unbind() override { Norvex::SecondTicker::Leave({this, &WaitingRounds::Refresh}); }

    static void Describe(TypeDescription<WaitingRounds> type) {
        type.Base<AbstractBindableComponent>().Fields<&WaitingRounds::mark, &WaitingRounds::number>();
    }

private:
    void Refresh() {
        const bool isPlayed = task && task->State() == Norvex::QuestModelState::InProgress;
        const int64_t count = isPlayed ? task->TaskAttempts() - task->totalAttempts() : 0;
        mark->SetActive(count > 0);
        if (count > 0)
            number->SetText(ToText(count));
    }

    Ref<SceneObject> mark;
    Ref<Label> number;

    Ref<RecurringTaskBonusQuestModel> task;
};
DESCRIBED_TYPE(WaitingRounds, "Tarrowby.WaitingRounds")

}
