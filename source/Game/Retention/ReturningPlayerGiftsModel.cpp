/*
 * Carries the timing and bookkeeping that both kinds of returning-player gifts share. Initialize
 * waits for the server's time and then for fresh player state before OnAbsenceKnown runs, and a
 * PlayerReturned event repeats the second wait. An event's progress lives in the state data as a
 * count of gifts and the time of the last one. ResetEvent starts that record, CountClaim advances
 * it, and Pay grants the rewards and saves.
 */
#include "Game/Retention/ReturningPlayerGiftsModel.h"

#include "Game/Debug/IDebugService.h"
#include "Game/Events/PresenceEvents.h"
#include "Game/Player/FreshState.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Player/Worlds/EventStateCleanUpUtil.h"

#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/servertime/ServerTime.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

int64_t ReturningPlayerGiftsModel::Now() { return TimeFormat::NowCached(); }

void ReturningPlayerGiftsModel::SaveState() { ServiceRef<User>()->ApplyChanges(); }

int32_t ReturningPlayerGiftsModel::GetLapsedDays(const Sessions &sessions) {
    // The division drops the started day: 2 days and 23 hours are 255600 seconds, which gives 2.
    return int32_t((Now() - sessions.LastStartAt()) / secondsPerDay);
}

void ReturningPlayerGiftsModel::Initialize(std::string id, Entry config, StateData state) {
    // The base has to take over the configuration and state first, because a known server time
    // starts the work right below.
    BaseAchievementModel::Initialize(std::move(id), std::move(config), std::move(state));
    gs::servertime::ServerTime &time = Services::Client()->ServerTime();
    if (time.Initialized())
        OnServerTimeKnown();
    else
        time.OnServerTimeUpdate.Add(Delegate(this, &ReturningPlayerGiftsModel::OnServerTimeUpdate));
    Services::Event()->AddEventHandler<PlayerReturned>(this, &ReturningPlayerGiftsModel::OnPlayerReturned);
}

void ReturningPlayerGiftsModel::OnPlayerReturned() {
    // Without the server's time nothing is lost here, because OnServerTimeUpdate is still waiting
    // and will take the same path.
    if (Services::Client()->ServerTime().Initialized())
        OnServerTimeKnown();
}

void ReturningPlayerGiftsModel::OnServerTimeKnown() {
    WhenStateIsFresh(Delegate(this, &ReturningPlayerGiftsModel::OnAbsenceKnown));
}

void ReturningPlayerGiftsModel::OnServerTimeUpdate(const gs::servertime::ServerTimeEventArgs &) {
    // One update is enough. Later checks are started by PlayerReturned.
    Services::Client()->ServerTime().OnServerTimeUpdate.Remove(
        Delegate(this, &ReturningPlayerGiftsModel::OnServerTimeUpdate));
    OnServerTimeKnown();
}

void ReturningPlayerGiftsModel::RemoveEventListeners() {
    BaseAchievementModel::RemoveEventListeners();
    Services::Event()->RemoveEventHandler<PlayerReturned>(this, &ReturningPlayerGiftsModel::OnPlayerReturned);
    // This handler is still attached if the server's time never arrived.
    Services::Client()->ServerTime().OnServerTimeUpdate.Remove(
        Delegate(this, &ReturningPlayerGiftsModel::OnServerTimeUpdate));
}

int64_t ReturningPlayerGiftsModel::StoredTime(std::string_view key) const {
    const int64_t time = GetStateData<int64_t>(key, 0);
    if (time >= 0)
        return time;
    // A negative time is repaired in the stored state as well, although the method is const. The
    // resulting 0 lies so far back that no gift counts as earned today.
    State()->SetStateData(key, int64_t(0));
    return 0;
}

bool ReturningPlayerGiftsModel::IsTimeValid() const {
    const ServiceRef<IDebugService> debug;
    // Debug mode counts as valid even without a connection.
    return (debug && debug->Enabled()) || EventStateCleanUpUtil::IsOnline();
}

bool ReturningPlayerGiftsModel::RewardEarnedToday() const {
    // This is a sliding window of 24 hours, not a calendar day. After a gift at time T it holds up
    // to T + 86399 and ends at T + 86400.
    return Now() - secondsPerDay < LastRewardTimestampSeconds();
}

bool ReturningPlayerGiftsModel::IsFirstGiftComing() const {
    // Together, the two time conditions hold for a single value of the last gift's time, Now() -
    // secondsPerDay + 1, which is what ResetEvent stores.
    return IsActive() && RewardsEarned() == 0 && RewardEarnedToday() &&
           LastRewardTimestampSeconds() <= Now() - secondsPerDay + 1;
}

void ReturningPlayerGiftsModel::SetLastRewardEarnedToYesterday() {
    // At 1000000 this stores 913601. RewardEarnedToday then compares 913600 < 913601 and still
    // holds, but one second later it compares 913601 < 913601 and fails.
    SetLastRewardTimestampSeconds(Now() - secondsPerDay + 1);
}

bool ReturningPlayerGiftsModel::MayStart() const {
    const ServiceRef<User> user;
    return IsTimeValid() && !IsActive() && user->UnlockedLevel() >= UnlockLevel() && !user->Sessions().FirstSession();
}

// The whole dollars that the player has ever spent. A few cents count as 1, so that 0 means that he has never paid.
static int32_t WholeDollarsSpent() {
    const Stats *stats = ServiceRef<User>()->GetComponent<Stats>();
    const float dollars = stats ? stats->Purchase().LifetimeDollarsSpent() : 0;
    // For example, 0.40 gives 1 and 7.90 gives 7. The upper bound keeps the cast within the range
    // of int32_t.
    return dollars > 0 && dollars < 1 ? 1 : int32_t(std::clamp(dollars, 0.f, 1e9f));
}

void ReturningPlayerGiftsModel::ResetEvent() {
    SetRewardsEarned(0);
    SetLastRewardEarnedToYesterday();
    SetLifetimeDollarsSpentAtEventStart(WholeDollarsSpent());
}

int32_t ReturningPlayerGiftsModel::CountClaim() {
    SetLastRewardTimestampSeconds(Now());
    SetRewardsEarned(RewardsEarned() + 1);
    return RewardsEarned();
}

void ReturningPlayerGiftsModel::Pay(const RewardModels &rewards, IRewardSource &source) {
    // The key joins the source's id with the number of the UTC day, so two payments from one
    // source on the same day share a key.
    PaidOnce::Pay(PaidOnce::TREAT, Format("gift/{0}/{1}", source.Id().value_or(""), Now() / secondsPerDay),
                  [&] { ServiceRef<IRewardService>()->ApplyAll(rewards, &source); });
    // Stands outside the payment's callback, so that the changes made by CountClaim are saved
    // whether or not the callback runs.
    SaveState();
}

int32_t ReturningPlayerGiftsModel::BonusMoves(float fraction, int32_t baseMoves) {
    // Rounds up, so a small share still brings a move: 0.25 of 25 moves is 6.25 and gives 7.
    return int32_t(std::ceil(fraction * float(baseMoves)));
}

void ReturningPlayerGiftsModel::Describe(TypeDescription<ReturningPlayerGiftsModel> type) {
    type.Base<BaseAchievementModel>().Abstract();
}
DESCRIBED_TYPE(ReturningPlayerGiftsModel, "Tarrowby.ReturningPlayerGiftsModel")

}
