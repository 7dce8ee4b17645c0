/*
 * Decides whether a placement may play an advert now, and keeps the rewards that its adverts earn
 * until somebody takes them. CanPlay runs the cheap refusals first, then the shared limit, the
 * session rule, chance and the placement's own limit. The limits and the saved rewards live in the
 * player's Stats, so the checks here read and write the same records as the reward methods.
 * Initialize has to run before the rules can pass, since without settings only a forced placement
 * plays.
 */
#include "Game/Adverts/BasePlacementHandler.h"

#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

// Each handler draws from its own generator, which the shared one merely seeds.
BasePlacementHandler::BasePlacementHandler() : random(int32_t(SharedRandom().NextWord())) {}

void BasePlacementHandler::Initialize(const VideoAdsConfigV2::Properties &propertiesConfig,
                                      const VideoAdsConfigV2::GlobalLimit *globalLimitConfig) {
    // The base goes first. GrantRewards is virtual, so a subclass decides what an owed reward
    // turns into.
    AbstractVideoAdPropertyHandler::Initialize(propertiesConfig, globalLimitConfig);
    // Grants the rewards that an earlier version of the game still owed the player. It stored only their number.
    const Dictionary views = Stats().AdViews().GetSubDictionary(Placement(), false);
    const int32_t owed = Lenient<int32_t>(views, "owed").value_or(0);
    // The number is removed before anything is granted, so a second Initialize can't pay it again.
    // With 2 owed, the key goes and GrantRewards runs twice.
    if (owed > 0)
        views.Remove("owed");
    for (int32_t i = 0; i < owed; ++i)
        GrantRewards();
}

// --- Whether an advert may play ---

bool BasePlacementHandler::CanPlay() {
    if (IsForcedOn())
        return true;
    // A missing Active counts as on, and a missing ViewsPerInterval as 0, which doesn't switch the
    // placement off here. A negative number does.
    const bool isOff = !properties || !globalLimit || !properties->Active.value_or(true) ||
                       globalLimit->ViewsPerInterval < 0 || properties->ViewsPerInterval.value_or(0) < 0;
    const int64_t now = DateTimeUtil::GetUnixTime();
    if (isOff || !IsWithinGlobalLimit(now))
        return false;
    if (properties->AllowOnFirstSessionOfTheDay == 0 && IsFirstSessionOfTheDay())
        return false;
    // A missing probability means no chance is involved. 0 is tested apart because a draw of 0
    // isn't greater than 0 and would pass. With 0.25, the draws 0.00 to 0.25 pass and 0.26 is
    // refused.
    const float probability = properties->Probability.value_or(1);
    if (probability == 0 || (probability < 1 && GetRandomValue() > probability))
        return false;
    return IsWithinPlacementLimit(now);
}

bool BasePlacementHandler::IsForcedOn() const {
    const auto forced = ForceAdPlacement().find(Placement());
    return forced != ForceAdPlacement().end() && forced->second;
}

// Starts counting afresh from now, before any advert has played. Returns true so that both limit
// checks can return it directly.
static bool BeginInterval(const AdViewRecords::AdView &views, int64_t now) {
    views.SetViews(0);
    views.SetTimestamp(now);
    return true;
}

bool BasePlacementHandler::IsWithinGlobalLimit(int64_t now) const {
    const auto views = Stats().GlobalAdViews()[VideoType()];
    // An interval that is exactly over restarts too. Within it, with 3 views allowed, a count of 2
    // passes and 3 is refused.
    if (TimeSince(views.Timestamp(), now) >= globalLimit->TimeInterval)
        return BeginInterval(views, now);
    return views.Views() < globalLimit->ViewsPerInterval;
}

bool BasePlacementHandler::IsFirstSessionOfTheDay() const {
    // Goes by the time between two session starts, not by the calendar. 23 hours give 82800 /
    // 86400 = 0, so false; 25 hours give 1, so true, whatever the date.
    return (Sessions().CurrentStartAt() - Sessions().LastStartAt()) / 86400 > 0;
}

// Whether one more advert may play at this placement now. The interval of the limit is counted from the last advert.
bool BasePlacementHandler::IsWithinPlacementLimit(int64_t now) const {
    const auto views = Stats().AdViews()[Placement()];
    // Without an earlier advert there is nothing to count from, so the settings don't matter yet.
    if (views.Views() == 0 || views.Timestamp() == 0)
        return true;
    if (properties->TimeInterval && TimeSince(views.Timestamp(), now) >= *properties->TimeInterval)
        return BeginInterval(views, now);
    // Without ViewsPerInterval, one recorded advert blocks the placement until its TimeInterval is
    // over, and for good if that is missing as well.
    return properties->ViewsPerInterval && views.Views() < *properties->ViewsPerInterval;
}

float BasePlacementHandler::GetRandomValue() { return float(random.NextInt(0, 101)) / 100; }

float BasePlacementHandler::KeptRandomValue() {
    if (!keptRandomValue)
        keptRandomValue = BasePlacementHandler::GetRandomValue();
    return *keptRandomValue;
}

// --- Adverts in a row ---

bool BasePlacementHandler::IsSequenceEnabled() const {
    return properties && properties->SequenceData.Enabled.value_or(false) && GetSequenceStepCount() > 0;
}

int32_t BasePlacementHandler::GetSequenceStepCount() const {
    return properties ? int32_t(properties->SequenceData.Steps.size()) : 0;
}

RewardModels BasePlacementHandler::GetSequenceStepRewards(int32_t stepIndex) const {
    // The count is 0 without settings, so this check also guards the access to `properties`.
    const bool exists = stepIndex >= 0 && stepIndex < GetSequenceStepCount();
    return exists ? properties->SequenceData.Steps[size_t(stepIndex)].Rewards : RewardModels();
}

RewardModels BasePlacementHandler::GetAllSequenceRewards() const {
    RewardModels all;
    for (int32_t step = 0; step < GetSequenceStepCount(); ++step)
        std::ranges::copy(GetSequenceStepRewards(step), std::back_inserter(all));
    return all;
}

// --- Earned rewards ---

List BasePlacementHandler::Saved(bool createIfMissing) const {
    // The list is the stored one and not a copy: Save and Take change the player's record through
    // it.
    return UntypedDictionaryHelper::GetList(Stats().AdViews().GetSubDictionary(Placement(), createIfMissing), "rewards",
                                            createIfMissing);
}

void BasePlacementHandler::Save(const RewardModel &reward) const {
    Saved(true).Add(Dictionary{{"key", reward.Key}, {"quantity", reward.Quantity}, {"data", reward.Data}});
}

RewardModels BasePlacementHandler::EarnedRewards() const { return ConfigReader::To<RewardModels>(Saved(false)); }

RewardModels BasePlacementHandler::Take(size_t most) const {
    RewardModels taken = EarnedRewards();
    // Only shrinks the copy. With 3 saved and `most` at 2, the first two are returned, index 0 is
    // removed twice, and the third stays saved.
    taken.resize(std::min(taken.size(), most));
    for (size_t i = 0; i < taken.size(); ++i)
        Saved(false).RemoveAt(0);
    return taken;
}

// --- Helpers for subclasses ---

void BasePlacementHandler::Keep(const RewardModels &rewards) {
    for (const RewardModel &reward : rewards) {
        grantedRewards.push_back(reward);
        Save(reward);
    }
}

void BasePlacementHandler::Apply(const RewardModel &reward) {
    // Unlike Keep, this saves nothing, so TakeRewards can't hand out the same reward a second
    // time.
    grantedRewards.push_back(reward);
    RewardService().Apply(reward, this);
    RewardFlow().RemoveRewards(*this);
}

int32_t BasePlacementHandler::FailedAttemptsToWin() const {
    const ILevelProgressionManager *progression = LevelProgression();
    return progression ? progression->Levels()[progression->CurrentLevel()].FailedAttemptsToWin() : 0;
}

std::string BasePlacementHandler::PayerType() const {
    // Indexed by the number of the payer type, so the order must match that enum.
    static constexpr std::string_view names[] = {"NonPayer", "Lapsed", "Active", "Neutral"};
    return std::string(names[size_t(Stats().Purchase().AdsPayerType())]);
}

IRewardService &BasePlacementHandler::RewardService() { return *ServiceRef<IRewardService>(); }
IRewardFlowManager &BasePlacementHandler::RewardFlow() { return *ServiceRef<IRewardFlowManager>(); }
User &BasePlacementHandler::Player() { return *ServiceRef<User>(); }
ILevelProgressionManager *BasePlacementHandler::LevelProgression() {
    return Player().GetComponent<ILevelProgressionManager>();
}
// The class name needs its namespace here, since inside the handler the plain name means this
// method.
Inventory &BasePlacementHandler::Inventory() { return *Player().GetComponent<Tarrowby::Inventory>(); }
Stats &BasePlacementHandler::Stats() { return *Player().GetComponent<Tarrowby::Stats>(); }
Sessions &BasePlacementHandler::Sessions() { return Player().Sessions(); }

void BasePlacementHandler::Describe(TypeDescription<BasePlacementHandler> type) {
    type.Base<AbstractVideoAdPropertyHandler>().Abstract();
}
DESCRIBED_TYPE(BasePlacementHandler, "Tarrowby.BasePlacementHandler")

}
