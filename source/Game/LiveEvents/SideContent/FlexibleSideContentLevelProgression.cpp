/*
 * Moves the player into and out of an event's stages, keeping the win counting in step, and finds
 * the event whose stages are current.
 */
#include "Game/LiveEvents/SideContent/FlexibleSideContentLevelProgression.h"

#include "Game/Player/User.h"
#include "Game/RainbowRun/IRainbowRunManager.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// Needs both the user and the component, unlike CurrentGemModel, which checks for each.
static ILevelProgressionManager &Worlds() { return *ServiceRef<User>()->GetComponent<ILevelProgressionManager>(); }

void FlexibleSideContentLevelProgression::Enter(FlexibleSideContentGemModel &model) {
    Worlds().SwitchToFlexibleSideContent(model.Uuid(), false, true);
    model.RegisterLevelWinProgressCoordinator();
}

// The model may be null; the world is switched back even so. The run's end state is checked first,
// before IsEOC decides the destination.
void FlexibleSideContentLevelProgression::Leave(FlexibleSideContentGemModel *model) {
    if (const ServiceRef<IRainbowRunManager> run; run)
        run->CheckForEndState();
    if (model)
        model->UnRegisterLevelWinProgressCoordinator();
    Worlds().SwitchModel(ServiceRef<User>()->IsEOC() ? WorldType::RAINBOW_RUN : WorldType::DEFAULT, false, true);
}

FlexibleSideContentGemModel *FlexibleSideContentLevelProgression::CurrentGemModel() {
    const ServiceRef<User> user;
    const auto *worlds = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
    // The cast gives null when another kind of progression is current.
    const auto *stages =
        worlds ? dynamic_cast<const FlexibleSideContentLevelProgression *>(&worlds->CurrentModel()) : nullptr;
    return stages ? stages->GemModel() : nullptr;
}

Norvex::IEventModel *CurrentFlexibleSideContentEvent() {
    return FlexibleSideContentLevelProgression::CurrentGemModel();
}

}
