/*
 * Works out the analytics values of a portal event from its state and win count. The functions
 * take a general event model and cast it to the portal's model; an event of another type gets a
 * fallback value, or no progress report.
 */
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestTracking.h"

#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"

namespace Tarrowby {

using Norvex::IEventModel;

static const NewMechanicsRevealQuestModel *AsPortal(const IEventModel &model) {
    return dynamic_cast<const NewMechanicsRevealQuestModel *>(&model);
}

std::string NewMechanicsRevealQuestTracking::GetSubEventId(IEventModel &model) const {
    const auto *portal = AsPortal(model);
    return portal ? (portal->IsPortalOpen() ? "open_run" : "closed_run") + ToText(portal->TrackingRunNumber()) : "";
}
int32_t NewMechanicsRevealQuestTracking::GetRequiredQuantity(IEventModel &model) const {
    const auto *portal = AsPortal(model);
    return portal ? portal->WinRequireLevels() : -1;
}
std::optional<int32_t> NewMechanicsRevealQuestTracking::GetCurrentQuantity(IEventModel &model) const {
    const auto *portal = AsPortal(model);
    // The optional always holds a value here: an event of another type gives -1, like the required
    // quantity.
    return portal ? portal->CurrentWinCount() : -1;
}

void NewMechanicsRevealQuestTracking::TrackProgress(IEventModel &model) {
    const int32_t rate = GetCompletionRate(model);
    const auto *portal = AsPortal(model);
    // While the portal is closed, a rate equal to the last tracked one is dropped: 50 after 50
    // sends nothing, 75 after 50 does.
    if (portal && (portal->IsPortalOpen() || portal->LastCompletionTracked() != rate))
        SendTaskProgressEvent(model, rate);
}

void NewMechanicsRevealQuestTracking::Describe(TypeDescription<NewMechanicsRevealQuestTracking> type) {
    type.Base<BaseQuestTracking>();
}
DESCRIBED_TYPE(NewMechanicsRevealQuestTracking, "Tarrowby.NewMechanicsRevealQuestTracking")

}
