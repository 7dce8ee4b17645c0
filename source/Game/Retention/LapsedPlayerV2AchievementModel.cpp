/*
 * Runs an event that gives daily gifts to players who return after an absence. The settings have
 * two forms: a list of sequences, each with its own id, or a single set at the top level that goes
 * by the id PRE_MULTI_CONFIG. OnAbsenceKnown may expire the running event and start another;
 * StartEvent stores the sequence's id, by which length, limits and gifts are looked up from then
 * on. TryGrantReward counts and pays one gift at a time, until IsActive finds that the time is up,
 * the last gift is granted or the event has expired.
 */
#include "Game/Retention/LapsedPlayerV2AchievementModel.h"

#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardContainers.h"

#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/State/UntypedDictionaryHelper.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;
using StateHelper = UntypedDictionaryHelper;

// The value must fit into int32_t, because Gifts also uses it as the spending limit of a track
// that names none. As a time in seconds it is about 68 years.
static constexpr int64_t ENDLESS = std::numeric_limits<int32_t>::max();

// The default argument is evaluated where the function is called, so the log names the caller's
// line and not this one.
static void ReportGiftError(const std::string &message, CallSite site = std::source_location::current()) {
    Services::GetLogger<LapsedPlayerV2AchievementModel>().Error({message, site});
}

// Leaves out items that are no objects.
static std::vector<Dictionary> ObjectsOf(const List &list) {
    std::vector<Dictionary> objects;
    // A missing list gives an empty result, so callers can loop over optional settings without a
    // check.
    if (!list)
        return objects;
    for (const Value &item : list.Items()) {
        if (item.IsDictionary())
            objects.push_back(item.AsDictionary());
    }
    return objects;
}

// The id tells the gifts of a row apart: the third gift of a sequence "spring" gets
// "Lapsed_Player_V2_spring_3".
LapsedPlayerV2AchievementModel::RewardContext::RewardContext(std::string displayName, std::string_view sequenceId,
                                                             int32_t giftNumber)
    : id(Format("Lapsed_Player_V2_{0}_{1}", sequenceId, giftNumber)), displayName(std::move(displayName)) {}

// --- Sequences ---

bool LapsedPlayerV2AchievementModel::IsMultiConfig() const {
    // A list that holds only invalid items still counts as the newer form. Sequences() is then
    // empty and no event can start; the top-level settings are not used instead.
    const List sequences = ConfigData<List>("sequences", nullptr);
    return sequences && !sequences.IsEmpty();
}

std::vector<Dictionary> LapsedPlayerV2AchievementModel::Sequences() const {
    return ObjectsOf(ConfigData<List>("sequences", nullptr));
}

static void ReportSkipped(const List &list, std::string_view error) {
    // Five items of which three are objects give two reports.
    const size_t skipped = list ? list.Count() - ObjectsOf(list).size() : 0;
    for (size_t count = 0; count < skipped; ++count)
        ReportGiftError(std::string(error));
}

// Reports the items that ObjectsOf leaves out. Called only for new settings; ObjectsOf runs too often to report them
// itself.
void LapsedPlayerV2AchievementModel::ReportSkippedItems() const {
    constexpr std::string_view wrongTrack = "Invalid reward track. Reward track will be skipped";
    ReportSkipped(ConfigData<List>("sequences", nullptr), "Invalid sequence config. Sequence config will be skipped");
    ReportSkipped(ConfigData<List>("rewardTracks", nullptr), wrongTrack);
    for (const Dictionary &sequence : Sequences())
        ReportSkipped(StateHelper::Get<List>(sequence, "rewardTracks", nullptr), wrongTrack);
}

void LapsedPlayerV2AchievementModel::InitializeServices() {
    ReturningPlayerGiftsModel::InitializeServices();
    ReportSkippedItems();
}

void LapsedPlayerV2AchievementModel::OnAchievementUpdated(AchievementUpdatedEvent &event) {
    ReturningPlayerGiftsModel::OnAchievementUpdated(event);
    if (IsEventConfigUpdate(event))
        ReportSkippedItems();
}

static std::string IdOf(const Dictionary &sequence) { return StateHelper::Get<std::string>(sequence, "id", ""); }
static int32_t LapsedDaysRequired(const Dictionary &sequence) {
    return StateHelper::Get<int32_t>(sequence, "lapsedDaysRequired", 14);
}

// The first match wins if an id occurs twice. The result is null for PRE_MULTI_CONFIG when no
// sequence has that id, and for an id that new settings have dropped; the methods that read
// length, limits and gifts then use the top-level settings.
Dictionary LapsedPlayerV2AchievementModel::FindSequence(std::string_view id) const {
    for (const Dictionary &sequence : Sequences()) {
        if (IdOf(sequence) == id)
            return sequence;
    }
    return nullptr;
}

std::optional<std::string> LapsedPlayerV2AchievementModel::TryGetActivatableSequence(int32_t daysLapsed) const {
    if (!IsMultiConfig()) {
        const bool isDue =
            !IsOnCooldown(PRE_MULTI_CONFIG) && daysLapsed >= ConfigData<int32_t>("lapsedDaysRequired", 14);
        return isDue ? std::optional<std::string>(PRE_MULTI_CONFIG) : std::nullopt;
    }
    // The order of the list decides, not the best fit. If a sequence for 14 days stands before one
    // for 30, a player who was away for 40 days gets the first, unless it is on cooldown.
    // Sequences without an id are passed over, since cooldowns and the running event are stored by
    // id.
    for (const Dictionary &sequence : Sequences()) {
        const std::string id = IdOf(sequence);
        if (!id.empty() && !IsOnCooldown(id) && LapsedDaysRequired(sequence) <= daysLapsed)
            return id;
    }
    return std::nullopt;
}

int64_t LapsedPlayerV2AchievementModel::CooldownEnd(std::string_view sequence) const {
    // 0 stands for a sequence that has no cooldown recorded.
    return StateHelper::Get<int64_t>(Cooldowns(), sequence, 0);
}

void LapsedPlayerV2AchievementModel::StartCooldown(std::string_view id) const {
    const Dictionary sequence = FindSequence(id);
    if (!sequence && id != PRE_MULTI_CONFIG)
        return;
    const int64_t days = sequence ? StateHelper::Get<int64_t>(sequence, "eventCooldownDays", 90)
                                  : ConfigData<int64_t>("eventCooldownDays", 90);
    // The cooldown counts from the start of the event, not from its end: with 90 days and an event
    // of 7, 83 days remain once the event is over.
    Cooldowns().Set(id, Now() + days * secondsPerDay);
}

// Takes the later of two moments for each sequence, the end of the required absence and the end of
// a cooldown, and then the earliest over the sequences. Suppose the session began 2 hours ago. A
// sequence that needs 14 days but is on cooldown for 30 more gives 30 days; one that needs 20 and
// has no cooldown gives 20 days less 2 hours, which is the answer. Players below the unlock level,
// and settings without a usable sequence, get 0.
int64_t LapsedPlayerV2AchievementModel::TimeUntilNextSequenceEligibleSeconds() const {
    if (ServiceRef<User>()->UnlockedLevel() < UnlockLevel())
        return 0;
    const int64_t sessionStart = ServiceRef<User>()->GetComponent<Sessions>()->CurrentStartAt();
    const auto eligibleAt = [&](std::string_view id, int32_t lapsedDaysRequired) {
        const int64_t backAt = sessionStart + lapsedDaysRequired * secondsPerDay;
        return IsOnCooldown(id) ? std::max(backAt, CooldownEnd(id)) : backAt;
    };
    std::optional<int64_t> earliest;
    if (!IsMultiConfig())
        earliest = eligibleAt(PRE_MULTI_CONFIG, ConfigData<int32_t>("lapsedDaysRequired", 14));
    for (const Dictionary &sequence : Sequences()) {
        const std::string id = IdOf(sequence);
        if (!id.empty())
            earliest = std::min(earliest.value_or(std::numeric_limits<int64_t>::max()),
                                eligibleAt(id, LapsedDaysRequired(sequence)));
    }
    return earliest ? std::max<int64_t>(0, *earliest - Now()) : 0;
}

// --- The event ---

void LapsedPlayerV2AchievementModel::OnAbsenceKnown() {
    Sessions &sessions = ServiceRef<User>()->Sessions();
    // In a first session there is no earlier one to measure an absence from, and a wrong clock
    // would give a false one. A running event is then left alone.
    const bool mayExpire = IsTimeValid() && !sessions.FirstSession();
    // TryStart also runs right after an expiry, so a single return can end the old event and begin
    // the next.
    if (!IsActive() || (mayExpire && TryExpire(GetLapsedDays(sessions))))
        TryStart();
}

bool LapsedPlayerV2AchievementModel::TryExpire(int32_t daysLapsed) {
    // An event with a timer ends by its time alone. Without one, a long absence ends it: with a
    // limit of 14 days, 14 keep it running and 15 expire it.
    if (!IsActive() || UseEventTimer() || daysLapsed <= MaxDaysBetweenGiftClaims())
        return false;
    SetEventExpired(true);
    SaveState();
    return true;
}

void LapsedPlayerV2AchievementModel::TryStart() {
    // A turn-off time below 1 means that there is none. Here it only bars new events.
    const bool isOver = TurnoffTimestampSeconds() >= 1 && TurnoffTimestampSeconds() < Now();
    if (!MayStart() || isOver)
        return;
    if (const auto sequence = TryGetActivatableSequence(GetLapsedDays(ServiceRef<User>()->Sessions())))
        StartEvent(*sequence);
}

void LapsedPlayerV2AchievementModel::StartEvent(const std::string &sequence) {
    // The reset has to come first, or it could undo the values set below. Saving comes last, so
    // that the id, cooldown and start time are stored together.
    ResetEvent();
    SetSequenceId(sequence);
    StartCooldown(sequence);
    SetStartTimestampSeconds(Now());
    SetEventExpired(false);
    SaveState();
}

bool LapsedPlayerV2AchievementModel::IsActive() const {
    // The last gift ends the event at once, even if there is time left on its timer.
    return BaseAchievementModel::IsActive() && EventTimeLeftSeconds() >= 1 && !LastGiftGranted() && !EventExpired();
}

int64_t LapsedPlayerV2AchievementModel::EventLengthSeconds() const {
    const Dictionary sequence = FindSequence(SequenceId());
    const int64_t days = sequence ? StateHelper::Get<int64_t>(sequence, "eventLengthDays", 7)
                                  : ConfigData<int64_t>("eventLengthDays", 7);
    return days * secondsPerDay;
}

int32_t LapsedPlayerV2AchievementModel::MaxDaysBetweenGiftClaims() const {
    const Dictionary sequence = FindSequence(SequenceId());
    // The older form has one number for both purposes: with 14, an absence of 14 days is enough to
    // start an event, but it takes more than 14 to expire a running one.
    return sequence ? StateHelper::Get<int32_t>(sequence, "maxDaysBetweenGiftClaims", 14)
                    : ConfigData<int32_t>("lapsedDaysRequired", 14);
}

int64_t LapsedPlayerV2AchievementModel::EventTimeLeftSeconds() const {
    // Without a timer there are two answers: 0 before any start, and ENDLESS after it. With one,
    // an event of 7 days that started 5 days ago has 172800 seconds left.
    if (!UseEventTimer())
        return StartTimestampSeconds() < 1 ? 0 : ENDLESS;
    return std::max<int64_t>(0, StartTimestampSeconds() + EventLengthSeconds() - Now());
}

int32_t LapsedPlayerV2AchievementModel::DaysSinceEventStart() const {
    // Days are counted in full, so the first 24 hours are day 0. -1 means that no event is
    // running.
    return IsActive() ? int32_t(EventTimeElapsedSeconds() / secondsPerDay) : -1;
}

// --- Gifts ---

List LapsedPlayerV2AchievementModel::Gifts() const {
    const Dictionary sequence = FindSequence(SequenceId());
    const List tracks = sequence ? StateHelper::Get<List>(sequence, "rewardTracks", nullptr)
                                 : ConfigData<List>("rewardTracks", nullptr);
    // The first track whose limit is high enough is taken, so tracks must be listed by rising
    // limit. With limits of 10 and 100 and a last track without one, 50 dollars lead to the
    // second. The amount is that of the event's start, so purchases made during the event don't
    // exchange its gifts.
    for (const Dictionary &track : ObjectsOf(tracks)) {
        const auto limit = StateHelper::Get<int32_t>(track, "maxLifetimeDollarsSpent", int32_t(ENDLESS));
        if (limit >= LifetimeDollarsSpentAtEventStart())
            return StateHelper::Get<List>(track, "gifts", nullptr);
    }
    return nullptr;
}

int32_t LapsedPlayerV2AchievementModel::NumRewards() const {
    const List gifts = Gifts();
    // Items that are no objects count as well, so an invalid gift keeps its place in the row.
    return gifts ? int32_t(gifts.Count()) : 0;
}

int64_t LapsedPlayerV2AchievementModel::TimeUntilNextGiftSeconds() const {
    const int64_t last = LastRewardTimestampSeconds();
    // The wait is 24 hours from the last gift, not until midnight: 10 hours after a gift, 50400
    // seconds remain. A time below 1 means that no gift has been given yet.
    return last < 1 ? 0 : std::max<int64_t>(0, last + secondsPerDay - Now());
}

bool LapsedPlayerV2AchievementModel::LastGiftGranted() const {
    // The row is also over if the event ends before the next gift is due, as with 10 hours left
    // and 14 to wait. Without any gifts the first test is 0 >= 0, so such an event is never
    // active.
    return RewardsEarned() >= NumRewards() ||
           (RewardEarnedToday() && EventTimeLeftSeconds() < TimeUntilNextGiftSeconds());
}

int32_t LapsedPlayerV2AchievementModel::MaxGiftsLeft() const {
    if (LastGiftGranted())
        return 0;
    const int32_t remaining = NumRewards() - RewardsEarned();
    if (!UseEventTimer())
        return remaining;
    // After today's gift, the count starts at the next one. With 60 hours left and 12 to wait,
    // gifts fall due after 12, 36 and 60 hours: 48 / 24 + 1 = 3. The difference can't be negative,
    // because LastGiftGranted has already caught that case.
    const int64_t days = RewardEarnedToday() ? (EventTimeLeftSeconds() - TimeUntilNextGiftSeconds()) / secondsPerDay + 1
                                             : EventTimeLeftSeconds() / secondsPerDay;
    return int32_t(std::min<int64_t>(remaining, days));
}

std::optional<ILapsedPlayerV2AchievementModel::Grant>
LapsedPlayerV2AchievementModel::TryGrantReward(RewardContainerProvider *containerProvider) {
    // IsActive isn't checked here; the caller has to do it first.
    if (RewardEarnedToday())
        return std::nullopt;
    // The claim is counted before the texts are made, so LastGiftGranted and MaxGiftsLeft below
    // already take this gift into account. Numbers start at 1, places in the list at 0.
    const int32_t number = CountClaim();
    const int32_t index = number - 1;
    const List gifts = Gifts();
    // A missing or invalid gift has still used up its claim: the error is logged, no rewards are
    // paid, and the grant that is returned has no reward data.
    const bool exists = gifts && size_t(index) < gifts.Count();
    const Dictionary gift = exists && gifts[index].IsDictionary() ? gifts[index].AsDictionary() : nullptr;
    if (!gift)
        ReportGiftError(Format(exists ? "Gift at index {0} is not an object. No rewards will be granted"
                                      : "No gift at index {0}. No rewards will be granted",
                               index));

    RewardModels rewards;
    std::shared_ptr<ContainerTrackerRewardSetData> data;
    if (gift) {
        ConfigReader(gift).Read("rewards", rewards);
        data = std::make_shared<ContainerTrackerRewardSetData>();
        data->containerScreenTitleTextKey = data->rewardsScreenTitleTextKey = "lapsedv2_banner_name";
        data->alwaysUseContainer = true;
        data->autoOpen = AutoOpen();
        data->autoOpenDelaySeconds = float(AutoOpenDelayMs()) / 1000;
        data->vfxOverride = RewardSetData::VFXLevel::Large;
        // If the event ends before the next gift, this gift counts as the last one of the row.
        SetSubtitleData(*data, LastGiftGranted() ? NumRewards() - 1 : index, NumRewards(), MaxGiftsLeft());
        const ContainerData box = GiftBox(gift, containerProvider);
        data->containerOpenSprite = box.containerOpenSprite;
        data->containerClosedSprite = box.containerClosedSprite;
        data->SetRewardContainerData(GetContainerSprites(containerProvider));
        data->SetProgress(index);
    }
    // The grant holds a plain pointer to this context, so the model must own it beyond the call.
    // Replacing it here destroys the context of the previous grant.
    rewardContext = std::make_unique<RewardContext>(DisplayName(), SequenceId(), number);
    Pay(rewards, *rewardContext);
    return Grant{rewardContext.get(), data};
}

// In a row of 7, the places 0 to 5 get the text that names the number of gifts left, and place 6
// gets the final one. Only the first of these needs an argument. TryGrantReward passes the last
// place if the event will end early, which leads to the final text, too.
void LapsedPlayerV2AchievementModel::SetSubtitleData(RewardSetData &data, int32_t rewardIndex, int32_t numRewards,
                                                     int32_t maxGiftsLeft) {
    std::string_view key = "lapsedv2_rewardtext_finalreward";
    if (numRewards < 2) {
        key = "lapsedv2_rewardtext_singlereward";
    } else if (rewardIndex < numRewards - 1) {
        key = "lapsedv2_rewardtext_reward";
        data.ContainerScreenSubtitleArgs = data.RewardsScreenSubtitleArgs = {Value(maxGiftsLeft)};
    }
    data.containerScreenSubtitleTextKey = data.rewardsScreenSubtitleTextKey = key;
}

LapsedPlayerV2AchievementModel::ContainerData
LapsedPlayerV2AchievementModel::GiftBox(const Dictionary &gift, RewardContainerProvider *containerProvider) {
    using Tier = RewardContainerProvider::ContainerTier;
    static constexpr std::pair<std::string_view, Tier> compatibilityGiftboxTierMapping[] = {
        {"giftbox_pink", Tier::Default},
        {"giftbox_bronze", Tier::Bronze},
        {"giftbox_silver", Tier::Silver},
        {"giftbox_gold", Tier::Gold}};
    const std::string name = StateHelper::Get<std::string>(gift, "giftBox", "");
    if (name.empty() || !containerProvider)
        return {};
    // The four names in the table are tried first, and any other is read as the name of a tier. If
    // that fails as well, the box comes back without pictures.
    const auto *named =
        std::ranges::find(compatibilityGiftboxTierMapping, name, &std::pair<std::string_view, Tier>::first);
    const std::optional<Tier> tier = named != std::end(compatibilityGiftboxTierMapping)
                                         ? named->second
                                         : RewardContainerProvider::TryGetContainerTierFromString(name);
    ContainerData box;
    if (tier) {
        box.containerClosedSprite = containerProvider->GetContainerSprites(*tier).spriteClosed;
        box.containerOpenSprite = containerProvider->GetContainerSprites(*tier).spriteOpen;
    }
    return box;
}

std::vector<LapsedPlayerV2AchievementModel::ContainerData>
LapsedPlayerV2AchievementModel::GetContainerSprites(RewardContainerProvider *containerProvider) const {
    const List gifts = Gifts();
    // There is one entry for each gift, valid or not, so that an entry's place matches the gift's
    // index. An invalid gift leaves an empty look and doesn't shift those after it.
    std::vector<ContainerData> looks(gifts ? gifts.Count() : 0);
    for (size_t index = 0; index < looks.size(); ++index) {
        if (gifts[index].IsDictionary())
            looks[index] = GiftBox(gifts[index].AsDictionary(), containerProvider);
        else
            ReportGiftError(Format("Gift at index {0} is not an object. Gift box may not be skinned correctly", index));
    }
    return looks;
}

// --- Bonus moves ---

std::optional<int32_t> LapsedPlayerV2AchievementModel::TryGetBonusMoves(int32_t levelDifficulty,
                                                                        int32_t baseMoves) const {
    // The highest number of days whose seconds still fit into int64_t. Larger settings are cut
    // down to it, so the multiplication below can't overflow, and a period without a limit gets it
    // as its default.
    constexpr int64_t always = std::numeric_limits<int64_t>::max() / secondsPerDay;
    // Periods are tried in their order, and those whose time has passed are skipped. With limits
    // of 2 and 7 days, the first no longer applies once exactly 2 days have gone by. If a period
    // has no entry for this difficulty, the search goes on in the next.
    for (const Dictionary &period : ObjectsOf(DifficultyAdjustments())) {
        const int64_t days = std::min(StateHelper::Get<int64_t>(period, "maxEventTimeDays", always), always);
        if (days * secondsPerDay <= EventTimeElapsedSeconds())
            continue;
        for (const Dictionary &adjustment : ObjectsOf(StateHelper::Get<List>(period, "adjustments", nullptr))) {
            // The setting is a percentage, BonusMoves gets a fraction: 20 becomes 0.2.
            if (StateHelper::Get<int32_t>(adjustment, "difficulty", -1) == levelDifficulty)
                return BonusMoves(float(StateHelper::Get<int32_t>(adjustment, "bonusMovesPercent", 0)) / 100,
                                  baseMoves);
        }
    }
    return std::nullopt;
}

// --- For testers ---

bool LapsedPlayerV2AchievementModel::DebugForceStart(int32_t lapsedDays) {
    // The given absence replaces the measured one, but cooldowns still apply. If no sequence fits,
    // a running event is ended instead.
    const auto sequence = TryGetActivatableSequence(lapsedDays);
    if (sequence)
        StartEvent(*sequence);
    else
        SetEventExpired(true);
    return sequence.has_value();
}

void LapsedPlayerV2AchievementModel::DebugForceEnd() {
    if (!IsActive())
        return;
    SetEventExpired(true);
    SaveState();
}

void LapsedPlayerV2AchievementModel::Describe(TypeDescription<LapsedPlayerV2AchievementModel> type) {
    type.Base<ReturningPlayerGiftsModel>();
}
DESCRIBED_TYPE(LapsedPlayerV2AchievementModel, "Tarrowby.LapsedPlayerV2AchievementModel")

}
