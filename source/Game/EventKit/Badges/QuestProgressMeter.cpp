#include "Game/EventKit/Quests/IBaseQuestModel.h"
#include "Game/Rewards/RewardHolderView.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/LiveEvents/Quests/AbstractQuestModel.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

// Shows the progress of a quest, or of one of its subquests, as a bar and a count of steps. The quest comes from the
// component driver above this object, such as the quest's badge.
class QuestProgressMeter final : public BindableModelComponent<IBaseQuestModel *> {
public:
    void Setup(IBaseQuestModel *const &model) override {
        quest = dynamic_cast<IQuestModel *>(model);
        if (subquest < 0 || !quest)
            return;
        const std::vector<std::string> ids = quest->SubQuestIds();
        const ServiceRef<IQuestModelManager> quests;
        quest = size_t(subquest) < ids.size() ? quests->GetById<IQuestModel>(ids[size_t(subquest)]) : nullptr;
    }
    void Bind() override {
        SecondTicker::Follow({this, &QuestProgressMeter::Refresh});
        shownProgress = -1;
        Refresh();
        if (const auto paying = dynamic_cast<const AbstractQuestModel *>(quest.Get()); paying && reward) {
            const std::vector<RewardInfoData> rewards = paying->RewardInfo().Rewards();
            reward->UpdateViewData(rewards.empty() ? nullptr : &rewards.front(), true);
        }
    }
    void Unbind() override { SecondTicker::Leave({this, &QuestProgressMeter::Refresh}); }

    static void Describe(TypeDescription<QuestProgressMeter> type) {
        type.Base<AbstractBindableComponent>()
            .Fields<&QuestProgressMeter::progressBar, &QuestProgressMeter::fractionComplete, &QuestProgressMeter::steps,
                    &QuestProgressMeter::subquest, &QuestProgressMeter::done, &QuestProgressMeter::reward>();
    }

private:
    void Refresh() {
        const QuestModelState state = quest ? quest->State() : QuestModelState::Locked;
        const bool isDone = state == QuestModelState::Completed || state == QuestModelState::RewardsGranted;
        const float progress = isDone ? 1 : quest ? std::clamp(quest->Progress(), 0.f, 1.f) : 0;
        if (std::exchange(shownProgress, progress) == progress)
            return;
        if (done)
            done->SetActive(isDone);
        progressBar->SetFillAmount(progress);
        const int32_t goal = quest ? quest->ConfigData<int32_t>("steps", StepsOfGoal()) : steps;
        fractionComplete->SetText(Format("{0}/{1}", int32_t(std::lrint(progress * float(goal))), goal));
    }

    // The target of the quest's only requirement; the member `steps` if there is no such target.
    int32_t StepsOfGoal() const {
        const Dictionary requirements = DictionaryAt(quest->Config(), "completion");
        if (!requirements || requirements.Count() != 1)
            return steps;
        const Value &only = (*requirements.begin()).value;
        return only.IsDictionary() ? Lenient<int32_t>(only.AsDictionary(), "target").value_or(steps) : steps;
    }

    Ref<FilledSlicedImage> progressBar;
    Ref<Label> fractionComplete;
    // The number of steps, unless the quest itself tells it.
    int32_t steps = 1;
    // The index of the subquest to show, or -1 for the quest itself.
    int32_t subquest = -1;
    // Visible once all steps are done. May be null.
    Ref<SceneObject> done;
    // Shows the quest's first reward. May be null.
    Ref<RewardHolderView> reward;

    Ref<IQuestModel> quest;
    float shownProgress = -1;
};
DESCRIBED_TYPE(QuestProgressMeter, "Tarrowby.QuestProgressMeter")

}
