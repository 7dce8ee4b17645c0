#include "Game/EventKit/Gem/TBGemModelManager.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialGemModel.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/UI/AbstractDebugMenuWidget.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

// Shows how far the player is with each of the daily tasks, and changes it.
class DailySpecialsDebugWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(SceneObject &root) override;

    static void Describe(TypeDescription<DailySpecialsDebugWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"DailySpecials"});
    }
};
DESCRIBED_TYPE(DailySpecialsDebugWidget, "Tarrowby.DailySpecialsDebugWidget")

void DailySpecialsDebugWidget::BindOrGenerateUI(SceneObject &root) {
    const auto find = &FindFirstGemModel<DailySpecialGemModel>;
    const DailySpecialGemModel *model = find();
    if (!model) {
        AddLabel(root, "Failed to load DailySpecialGemModel");
        return;
    }
    SceneObject &status = AddChildBox(root, "Daily Special Status");
    AddField(status, "AverageD7WinCount",
             ToText(Norvex::ServiceRef<StateSegmentationManager>()->AverageD7WinCount.Value()));
    AddField(status, "Bucket Index", ToText(model->CurrentBucketIndex));
    SceneObject &tasks = AddChildBox(root, "Daily Special Tasks");
    for (const DailySpecialTaskPtr &task : model->Tasks) {
        AddLabel(tasks, task->ScoreType + task->Difficulty);
        AddNumberField<int32_t>(tasks, Format("Goal: {0}  Progress: ", task->Goal), task->Progress,
                                {this, [find, task](int32_t progress) {
                                     auto *owner = find();
                                     if (!owner || !std::ranges::count(owner->Tasks, task))
                                         return;
                                     task->Progress = progress;
                                     owner->DebugSaveProgress();
                                 }});
    }
}

}
