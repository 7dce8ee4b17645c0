/*
 * Shows a quest's progress on a bar and as a fraction, and checks it again each second while
 * bound. Refresh compares the progress with the last one shown and touches the bar and label only
 * when it differs.
 */
#include "Game/LiveEvents/IBaseQuestModel.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

// Below a BaseQuestBadge: how far its quest has come, as a bar and as a count of the steps that it takes.
class QuestProgressMeter final : public BindableModelComponent<IBaseQuestModel *> {
public:
    // A model of another type leaves quest null, which shows as zero progress.
    void Setup(IBaseQuestModel *const &model) override { quest = dynamic_cast<IQuestModel *>(model); }
    void Bind() override {
        Unbind();
        ServiceRef<SecondTicker>()->OnSecond.Add(Delegate(this, &QuestProgressMeter::Refresh));
        // No clamped progress equals -1, so the Refresh below draws even when the progress is 0.
        shownProgress = -1;
        Refresh();
    }
    void Unbind() override {
        ServiceRef<SecondTicker>()->OnSecond.Remove(Delegate(this, &QuestProgressMeter::Refresh));
    }

    static void Describe(TypeDescription<QuestProgressMeter> type) {
        type.Base<AbstractBindableComponent>()
            .Field<&QuestProgressMeter::progressBar>("progressBar")
            .Field<&QuestProgressMeter::fractionComplete>("fractionComplete")
            .Field<&QuestProgressMeter::steps>("steps");
    }

private:
    void Refresh() {
        const float progress = quest ? std::clamp(quest->Progress(), 0.f, 1.f) : 0;
        if (std::exchange(shownProgress, progress) == progress)
            return;
        progressBar->SetFillAmount(progress);
        // Read only after a change of progress, so a new goal alone doesn't update the label.
        const int32_t goal = quest ? quest->ConfigData<int32_t>("steps", steps) : steps;
        // Rounded to the nearest step: 0.66 of 3 steps is 1.98 and shows "2/3", where cutting off
        // would show "1/3".
        fractionComplete->SetText(Format("{0}/{1}", int32_t(std::lrint(progress * float(goal))), goal));
    }

    Ref<FilledSlicedImage> progressBar;
    Ref<Label> fractionComplete;
    // Unless the quest's own data has them.
    int32_t steps = 1;

    Ref<IQuestModel> quest;
    float shownProgress = -1;
};
DESCRIBED_TYPE(QuestProgressMeter, "Tarrowby.QuestProgressMeter")

}
