/*
 * Starts the event for a player who has been away long enough, picks a reward track and pays one
 * gift per claim. OnAbsenceKnown() checks the conditions for StartEvent(). InitializeConfigData()
 * builds rewardTrack and difficultyAdjustments at the start, and again at loading or on a
 * configuration update while the event is active. GrantReward() and TryGetBonusMoves() rely on
 * these two members, which are empty until then.
 */
#include "Game/Retention/LapsedUserAchievementModel.h"

#include "Game/Events/MapEvents.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/User.h"
#include "Game/Rewards/Tracks/RewardTrack.h"
#include "Game/Rewards/Tracks/RewardTracksManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

static void ReportTrackError(const std::string &message, CallSite site = std::source_location::current()) {
    Services::GetLogger<LapsedUserAchievementModel>().Error({message, site});
}

// --- Settings ---

void LapsedUserAchievementModel::Track::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    // An object without a limit fits any spending and sorts last. An entry that isn't an object
    // keeps the limit -1, which ReadSorted() drops.
    MaxLifeTimeDollarsSpent = std::numeric_limits<int32_t>::max();
    RewardTrackId = defaultRewardTrack;
    ConfigReader(value)
        .Read("maxLifetimeDollarsSpent", MaxLifeTimeDollarsSpent)
        .Read("rewardTrackId", RewardTrackId, As::ConvertedText);
}

void LapsedUserAchievementModel::DifficultyAdjustment::FromObject(const Value &value) {
    if (!value.IsDictionary())
        return;
    // The most days whose seconds still fit into int64_t. The clamp keeps the product below from
    // overflowing. A negative count ends as minus one day, which ReadSorted() drops, as it does 0.
    constexpr int64_t defaultMaxEventTime = std::numeric_limits<int64_t>::max() / secondsPerDay;
    int64_t days = defaultMaxEventTime;
    List items;
    ConfigReader(value).Read("maxEventTimeDays", days).Read("adjustments", items);
    MaxEventTimeSeconds = std::clamp<int64_t>(days, disabled, defaultMaxEventTime) * secondsPerDay;
    for (const Value &item : items.Items()) {
        int32_t difficulty = disabled;
        int32_t percent = 0;
        ConfigReader(item).Read("difficulty", difficulty).Read("bonusMovesPercent", percent);
        // The first entry for a difficulty wins. A percent of 25 is stored as 0.25, and an entry
        // without a difficulty keeps -1 and is skipped silently.
        if (difficulty >= 0 && !adjustments.emplace(difficulty, float(percent) / 100).second)
            ReportTrackError(Format(
                "Duplicate difficulty key ({0}) in difficulty adjustment list. The duplicate entry will be skipped",
                difficulty));
    }
}

// Reads the items of the list in ascending order of the limit, without those that are disabled.
template <typename T, typename Limit>
static std::vector<T> ReadSorted(const List &list, Limit T::*limit, Limit lowest) {
    std::vector<T> parsed;
    for (const Value &item : list.Items())
        parsed.emplace_back().FromObject(item);
    std::erase_if(parsed, [&](const T &each) { return each.*limit < lowest; });
    // Entries with equal limits keep their configured order, so the searches below find the one
    // listed first.
    std::ranges::stable_sort(parsed, {}, limit);
    return parsed;
}

void LapsedUserAchievementModel::InitializeConfigData() {
    InitializeRewardTrack();
    InitializeDifficultyAdjustments();
    if (NumRewards() < minRewards)
        ReportTrackError(
            Format("Less than the minimum ({0}) allowed number of rewards ({1}) detected in config. UI may "
                   "not display correctly.",
                   minRewards, NumRewards()));
    if (NumRewards() > maxRewards)
        ReportTrackError(
            Format("More than the maximum ({0}) allowed number of rewards ({1}) detected in config. UI may "
                   "not display correctly.",
                   maxRewards, NumRewards()));
}

void LapsedUserAchievementModel::InitializeRewardTrack() {
    const auto tracks = ReadSorted(RewardTracks(), &Track::MaxLifeTimeDollarsSpent, 0);
    // Finds the lowest limit that covers the spending. With limits 0, 50 and 200, spending 50
    // takes the second track, 51 the third and 201 none, so the default track steps in.
    const auto fitting =
        std::ranges::lower_bound(tracks, LifetimeDollarsSpentAtEventStart(), {}, &Track::MaxLifeTimeDollarsSpent);
    const std::string trackId = fitting == tracks.end() ? std::string(defaultRewardTrack) : fitting->RewardTrackId;
    rewardTrack = ServiceRef<IRewardTracksManager>()->GetRewardTrack(trackId);
    if (!rewardTrack)
        ReportTrackError(Format("Reward track {0} not found. Lapsed User will not properly give rewards", trackId));
    else if (std::ssize(rewardTrack->Tracks()) < NumRewards())
        ReportTrackError(
            Format("More days than rewards in the reward track. Lapsed User will not properly give rewards "
                   "after gift {0}",
                   rewardTrack->Tracks().size()));
}

void LapsedUserAchievementModel::InitializeDifficultyAdjustments() {
    difficultyAdjustments = ReadSorted<DifficultyAdjustment, int64_t>(DifficultyAdjustments(),
                                                                      &DifficultyAdjustment::MaxEventTimeSeconds, 1);
}

// --- The event ---

void LapsedUserAchievementModel::InitializeServices() {
    ReturningPlayerGiftsModel::InitializeServices();
    if (IsActive())
        InitializeConfigData();
}

void LapsedUserAchievementModel::OnAbsenceKnown() {
    // A turnoff time of 0 or less means there is none. Otherwise the event must fit in completely:
    // with a length of 7 days it no longer starts when the turnoff is 5 days away.
    const bool isOver = TurnoffTimestampSeconds() > 0 && TurnoffTimestampSeconds() - EventLengthSeconds() < Now();
    // The cooldown runs from the previous start, not from its end; by default that is 3 times 30
    // days.
    if (MayStart() && !isOver && Now() >= StartTimestampSeconds() + EventCooldownSeconds() &&
        GetLapsedDays(ServiceRef<User>()->Sessions()) >= LapsedDaysRequired())
        StartEvent();
}

void LapsedUserAchievementModel::StartEvent() {
    ResetEvent();
    SetStartTimestampSeconds(Now());
    InitializeConfigData();
    SaveState();
}

void LapsedUserAchievementModel::ForceStart() {
    SetLastRewardTimestampSeconds(0);
    StartEvent();
}

void LapsedUserAchievementModel::OnAchievementUpdated(AchievementUpdatedEvent &event) {
    ReturningPlayerGiftsModel::OnAchievementUpdated(event);
    if (IsEventConfigUpdate(event) && IsActive())
        InitializeConfigData();
}

bool LapsedUserAchievementModel::IsActive() const {
    return ReturningPlayerGiftsModel::IsActive() && EventTimeLeft() > 0 && !LastGiftGranted();
}

// --- Gifts ---

int64_t LapsedUserAchievementModel::TimeUntilNextGift() const {
    const int64_t last = LastRewardTimestampSeconds();
    return last < 1 ? 0 : last + secondsPerDay - Now();
}

bool LapsedUserAchievementModel::LastGiftGranted() const {
    // With 5 hours of the event left and 10 until the next gift, today's gift was the last, even
    // if the count isn't reached.
    return RewardsEarned() >= NumRewards() || (RewardEarnedToday() && EventTimeLeft() < TimeUntilNextGift());
}

int64_t LapsedUserAchievementModel::MaxClaimsLeft() const {
    if (LastGiftGranted())
        return 0;
    // LastGiftGranted() is false here, so the difference isn't negative. With 50 hours left and
    // the next gift in 10, 40 / 24 + 1 gives 2 claims, at hours 10 and 34. With a gift due now, 50
    // / 24 gives 2 besides that one.
    return RewardEarnedToday() ? (EventTimeLeft() - TimeUntilNextGift()) / secondsPerDay + 1
                               : EventTimeLeft() / secondsPerDay;
}

void LapsedUserAchievementModel::GrantReward() {
    // Counted first, since LastGiftGranted() has to answer for the state after this gift. Numbers
    // start at 1, hence the index number - 1.
    const int32_t number = CountClaim();
    if (LastGiftGranted())
        EventService().Dispatch<UpdateBadgeManagerEvent>();
    if (!rewardTrack)
        ReportTrackError("Null reward track on GrantReward(). No actual rewards will be given");
    else if (std::ssize(rewardTrack->Tracks()) < number)
        ReportTrackError(Format("Index {0} too high on GrantReward(). No actual rewards will be given", number - 1));
    else {
        rewardContext = std::make_unique<LapsedUserRewardContext>(DisplayName(), number);
        return Pay(rewardTrack->Tracks()[number - 1]->rewards, *rewardContext);
    }
    // Reached only if nothing was paid; the claim counts all the same.
    SaveState();
}

IRewardSource *LapsedUserAchievementModel::RewardSource() {
    if (!rewardContext)
        rewardContext = std::make_unique<LapsedUserRewardContext>(DisplayName(), 0);
    return rewardContext.get();
}

LapsedUserAchievementModel::LapsedUserRewardContext::LapsedUserRewardContext(std::string displayName,
                                                                             int32_t giftNumber)
    : id(Format("Lapsed_User_System_Gift_{0}", giftNumber)), displayName(std::move(displayName)) {}

std::optional<int32_t> LapsedUserAchievementModel::TryGetBonusMoves(int32_t levelDifficulty, int32_t baseMoves) const {
    // Takes the first limit above the elapsed time. With limits of 2 and 5 days, exactly 2 days
    // use the second adjustment and 5 days none. A difficulty missing there gets no bonus, even if
    // a later adjustment lists it.
    const auto current = std::ranges::upper_bound(difficultyAdjustments, EventTimeElapsed(), {},
                                                  &DifficultyAdjustment::MaxEventTimeSeconds);
    if (current == difficultyAdjustments.end())
        return std::nullopt;
    const auto fraction = current->Adjustments().find(levelDifficulty);
    return fraction == current->Adjustments().end() ? std::nullopt
                                                    : std::optional(BonusMoves(fraction->second, baseMoves));
}

void LapsedUserAchievementModel::Describe(TypeDescription<LapsedUserAchievementModel> type) {
    type.Base<ReturningPlayerGiftsModel>();
}
DESCRIBED_TYPE(LapsedUserAchievementModel, "Tarrowby.LapsedUserAchievementModel")

}
