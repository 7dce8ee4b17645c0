/*
 * Holds the user event behind a model and works out its remaining time, length and reward seed.
 * Initialize stores the first user event and then connects OnGemUserEventSet to the signal that
 * SetGemUserEvent raises, so subclasses hear of replacements but not of the first one. A start
 * needs the consent of a validator component before it reaches the service wrapper.
 */
#include "Game/EventKit/Gem/BaseGemModel.h"

#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/Player/User.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

GemServiceWrapper &BaseGemModel::Client() { return *ServiceRef<GemServiceWrapper>(); }
Norvex::TypedLogger &BaseGemModel::TypedLogger() const { return Services::GetLogger(Type::OfObject(*this)); }

void BaseGemModel::Initialize(UserEvent userEvent) {
    // Must come before the move below, after which `userEvent` can't be relied on.
    SetId(userEvent->Uuid);
    gemUserEvent = std::move(userEvent);
    GemUserEventSet.Add(Delegate(this, &BaseGemModel::OnGemUserEventSet));
}

void BaseGemModel::SetGemUserEvent(UserEvent userEvent) {
    // The new user event is in place before the signal is raised, so that handlers already read it
    // from GemUserEvent(). The model's id isn't set again here.
    gemUserEvent = std::move(userEvent);
    GemUserEventSet.Raise();
}

int64_t BaseGemModel::TimeLeft() const {
    std::optional<DateTime> end = gemUserEvent->EndsAt;
    // Any part of the definition may be missing, so each is checked before the next is read. If no
    // end is found at all, the result is 0, just as for an event that has run out.
    if (!end && gemUserEvent->Event && gemUserEvent->Event->Triggers && gemUserEvent->Event->Triggers->TriggerDate)
        end = gemUserEvent->Event->Triggers->TriggerDate->End;
    // An event that has ended by the servers' last known time stays ended, whatever the device's clock says.
    if (!end || LastHeardTime::MillisecondsLeft(end->UnixMilliseconds()) < 1)
        return 0;
    // If the end is 60,000 ms ahead by the device's clock but already past by the last heard time,
    // this line isn't reached and the result is 0.
    return MillisecondsLeft(end->UnixMilliseconds());
}

int64_t BaseGemModel::Duration() const {
    const auto &definition = gemUserEvent->Event;
    return definition && definition->Timing && definition->Timing->Duration
               ? Checked<int64_t>(definition->Timing->Duration->TotalMilliseconds())
               : 0;
}

int32_t BaseGemModel::RewardSeed(std::initializer_list<std::string_view> parameters) const {
    return Extensions::RewardSeed(Id(), ServiceRef<User>()->SocialId().value_or(""), parameters);
}

bool BaseGemModel::ValidateAndStart(StartSucceeded success, StartFailed fail) {
    auto *validator = GetComponent<ScriptableStartGemModelValidator>();
    // False means that nothing was sent and neither callback was passed on. True says only that
    // Start was called; the outcome comes through the callbacks.
    if (!validator || !validator->IsDataValid({.GemModel = this}))
        return false;
    Client().Start(*this, std::move(success), std::move(fail));
    return true;
}

void BaseGemModel::Describe(TypeDescription<BaseGemModel> type) { type.Base<AbstractEventModel>().Abstract(); }
DESCRIBED_TYPE(BaseGemModel, "Tarrowby.BaseGemModel")

}
