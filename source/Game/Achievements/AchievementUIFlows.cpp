/*
 * Binds a popup flow to its achievement and queues the popup when showing is allowed. SetModel
 * makes the popup configuration that CreateQueue later enqueues, so the model has to be set first;
 * derived flows supply the popup and may narrow CanShow.
 */
#include "Game/Achievements/AchievementUIFlows.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void AbstractAchievementUIFlow::SetModel(IAchievementModel *newModel) {
    model = newModel;
    Initialize();
}

void AbstractAchievementUIFlow::Initialize() {
    // Setting the model to null clears this too, so no popup of the former achievement stays
    // behind.
    instancedPopupConfig = Popup() && model ? Popup()->InstanceFor(model->Id()) : nullptr;
}

void AbstractAchievementUIFlow::CreateQueue() {
    if (CanShow())
        Enqueue(instancedPopupConfig);
}

bool AchievementProgressUIFlow::CanShow() const {
    // The cast gives null for a model of another kind and for no model at all, and nothing is
    // shown then.
    const auto progress = dynamic_cast<const IProgressModel *>(Model());
    return AbstractAchievementUIFlow::CanShow() && progress && progress->HasProgressed();
}

void AbstractAchievementUIFlow::Describe(TypeDescription<AbstractAchievementUIFlow> type) {
    type.Base<AbstractQueuedPopupUIFlow>();
}
void AchievementPopupUIFlow::Describe(TypeDescription<AchievementPopupUIFlow> type) {
    type.Base<AbstractAchievementUIFlow>().Fields<&AchievementPopupUIFlow::infoPopupConfig>();
}
void AchievementProgressUIFlow::Describe(TypeDescription<AchievementProgressUIFlow> type) {
    type.Base<AbstractAchievementUIFlow>().Fields<&AchievementProgressUIFlow::progressPopupConfig>();
}
DESCRIBED_TYPE(AbstractAchievementUIFlow, "Tarrowby.AbstractAchievementUIFlow")
DESCRIBED_TYPE(AchievementPopupUIFlow, "Tarrowby.AchievementPopupUIFlow")
DESCRIBED_TYPE(AchievementProgressUIFlow, "Tarrowby.AchievementProgressUIFlow")

}
