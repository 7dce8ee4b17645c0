/*
 * Keeps the phase of a contest in a cached field and raises a change only when a new calculation
 * gives another phase. SetEventModel has to come first, since the started flag, the prize check
 * and the time left are all read from the model. The phase is worked out again when a model is
 * set, when the event is started and when CurrentState is read; no timer does it.
 */
#include "Game/EventKit/Pvp/GemPvpStandardizedEventLayer.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Gem/GemUtil.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

static void ReportOfLayer(const GemPvpStandardizedEventLayer &layer, std::string_view what) {
    const Type &type = Type::OfObject(layer);
    Services::GetLogger(type).Error("{0} {1}", type.Name(), what);
}

void GemPvpStandardizedEventLayer::SetEventModel(IEventModel *newModel) {
    // A model of another kind becomes null here and replaces the former one, so the next
    // CurrentState gives END.
    model = dynamic_cast<AbstractGemModel *>(newModel);
    if (!model)
        return ReportOfLayer(*this, "Initialize model is not valid!");
    const Type &type = Type::OfObject(*this);
    Services::GetLogger(type).Info("{0} Initialize {1} EventS layer", type.Name(), model->Id());
    RefreshPlayerFacingState();
}

// --- State ---

void GemPvpStandardizedEventLayer::RefreshPlayerFacingState() {
    const auto state = model ? CalculatePlayerFacingState() : PlayerFacingStates::END;
    if (!state || internalPlayerFacingState == *state)
        return;
    // Stored before the announcement, so that a listener that calls CurrentState finds the phase
    // up to date and does not set off a second one.
    internalPlayerFacingState = *state;
    RaiseStateChanged();
}

PlayerFacingStates GemPvpStandardizedEventLayer::CurrentState() const {
    const_cast<GemPvpStandardizedEventLayer &>(*this).RefreshPlayerFacingState();
    return internalPlayerFacingState;
}

PlayerFacingStates GemPvpStandardizedEventLayer::ClaimOrEnd() const {
    return HasFinalRewardPendingClaim() ? PlayerFacingStates::CLAIM : PlayerFacingStates::END;
}

void GemPvpStandardizedEventLayer::StartEvent() {
    if (!model)
        return ReportOfLayer(*this, "could not persist start. Model is not valid!");
    SetEventWasStarted(true);
    RefreshPlayerFacingState();
}

bool GemPvpStandardizedEventLayer::EventWasStarted() const {
    return model && model->GetStateData<bool>(EVENT_WAS_STARTED, false);
}

void GemPvpStandardizedEventLayer::SetEventWasStarted(bool value) {
    if (!model)
        return ReportOfLayer(*this, "could not persist EventWasStarted as model is not valid!");
    model->SetStateData(EVENT_WAS_STARTED, value);
}

bool GemPvpStandardizedEventLayer::IsOnLowTime() const {
    if (!model || model->GemUserEvent()->State != GemUserEventState::InProgress)
        return false;
    const int64_t timeLeft = model->TimeLeft();
    // With an hour in all, the limit is 15 minutes; with four hours, a quarter would be 60, so 30
    // applies. At 0 the time is over, not low.
    return timeLeft > 0 && timeLeft <= std::min(model->Duration() / 4, ThirtyMinutesInMilliseconds);
}

// --- Prize ---

bool GemPvpStandardizedEventLayer::HasFinalRewardPendingClaim() const {
    return model && !GemUtil::GetAvailableRewardIds(model->GemUserEvent().get()).empty();
}

bool GemPvpStandardizedEventLayer::ClaimFinalReward() {
    ReportOfLayer(*this, "ClaimFinalReward should not be called!");
    return false;
}

void GemPvpStandardizedEventLayer::Describe(TypeDescription<GemPvpStandardizedEventLayer> type) {
    type.Base<DataAsset>().Abstract().Mark(StandardizedSettings());
}

}
