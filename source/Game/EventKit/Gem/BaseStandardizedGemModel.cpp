/*
 * Keeps a user event alive until it is explicitly terminated, and times the reminders to opt in.
 * Refresh lets the base class refresh first and then has the TerminationChecker, if there is one,
 * look at the result. TerminateEvent sets the flag that both cleanup methods wait for; until then
 * they hold back the cleanup of the base class.
 */
#include "Game/EventKit/Gem/BaseStandardizedGemModel.h"

#include "Game/EventKit/EventScores.h"
#include "Game/EventKit/EventSettings.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

void BaseStandardizedGemModel::Initialize(UserEvent userEvent) {
    BaseTBGemModel::Initialize(std::move(userEvent));
    // Sets the score only if it isn't set yet: a change would make the device's own copy the newest one, whatever
    // another device has done since.
    const auto &scores = GemUserEvent()->Scores;
    // Null both when the event has no scores and when only this one is missing. In either case the
    // score is written, as it is when it has a value other than 1.
    const int32_t *const known = scores ? scores->Find("stubScore") : nullptr;
    if (!known || *known != 1)
        GemUserEvent()->UpdateScore("stubScore", 1);
}

void BaseStandardizedGemModel::Refresh() {
    BaseTBGemModel::Refresh();
    if (TerminationChecker)
        TerminationChecker->CheckTermination();
}

void BaseStandardizedGemModel::CleanupInProgressState() {
    if (IsTerminated())
        BaseTBGemModel::CleanupInProgressState();
}
void BaseStandardizedGemModel::CleanupCompletedState() {
    if (IsTerminated())
        BaseTBGemModel::CleanupCompletedState();
}

void BaseStandardizedGemModel::TerminateEvent() {
    if (IsTerminated())
        return;
    // Set before the announcements, so that handlers already see the event as terminated, and one
    // that calls TerminateEvent again returns at the check above.
    SetIsTerminated(true);
    RaiseTerminated();
    Services::Event()->Dispatch<GemModelTerminatedEvent>();
}

int64_t BaseStandardizedGemModel::EndTimeMs() const {
    // Unlike TimeLeft, this doesn't fall back on the end in the event's definition, so it can be 0
    // while TimeLeft is still positive.
    return GemUserEvent()->EndsAt ? GemUserEvent()->EndsAt->UnixMilliseconds() : defaultEndTime;
}

bool BaseStandardizedGemModel::CanShowOptInReminder() const {
    // With the default cooldown of 86,400 seconds, a reminder shown at 1,700,000,000 may return
    // from 1,700,086,400 on. The 0 of a reminder that was never shown lies so far back that this
    // cooldown has long passed.
    return OptInReminderEnabled() && CanOptIn() &&
           TimeSince(OptInLastShown(), TimeFormat::NowCached()) >= OptInReminderCooldown();
}
void BaseStandardizedGemModel::OptInShown() { SetOptInLastShown(TimeFormat::NowCached()); }

void BaseStandardizedGemModel::ResetStandardizedState() {
    StandardizedRecord::ResetStandardizedState();
    // Writes only if there is something to reset, so that a repeated reset leaves the state data
    // untouched.
    if (OptInLastShown() != 0)
        SetOptInLastShown(0);
}

void BaseStandardizedGemModel::Describe(TypeDescription<BaseStandardizedGemModel> type) {
    type.Base<BaseTBGemModel>()
        .Abstract()
        .Mark(StandardizedSettings().Has<bool>("optInReminderEnabled").Has<int64_t>("optInReminderCooldown"))
        .Mark(EventScores{{"stubScore"}});
}
DESCRIBED_TYPE(BaseStandardizedGemModel, "Tarrowby.BaseStandardizedGemModel")

}
