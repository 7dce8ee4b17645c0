/*
 * Builds a track of tiers from definitions or configuration, measures the player's progress
 * against the goals of the tiers, and records in the player's state what has been earned and
 * collected. A TrackTier keeps no progress itself: it asks its parent track, which reads its
 * progressions or the state entry under its id. MaxTier, MaxProgress and the searches by progress
 * count on tiers sorted by number, so the definition constructor and FromObject sort once their
 * tiers are in. Code that adds tiers in other ways has to keep that order itself.
 */
#include "Game/Rewards/Tracks/RewardTrack.h"

#include "Game/Player/Records/Collections.h"
#include "Game/Player/User.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"

namespace Tarrowby {

using namespace Norvex;

// Pairs names and data by position, so a skipped name also skips its data and later pairs stay
// matched. The result can be shorter than the list of names: if the second of three is unknown,
// the third becomes progression 1.
static RewardTrack::Progressions MakeProgressions(const std::vector<std::string> &typeNames,
                                                  const std::vector<std::string> &data) {
    RewardTrack::Progressions progressions;
    for (size_t index = 0; index < typeNames.size(); ++index) {
        const Type *type = Type::Find(typeNames[index]);
        if (!type || !type->CanCreate() || !type->DerivesFrom(Type::Of<IRewardTrackProgression>()))
            continue;
        progressions.push_back(type->Create<IRewardTrackProgression>());
        progressions.back()->Initialize(index < data.size() ? data[index] : "");
    }
    return progressions;
}

// Looked up at each use, since the state may have been replaced.
static RewardTracksData::TrackData StateOfTrack(const std::string &id) {
    return ServiceRef<BaseUser>()->GetComponent<RewardTracksData>()->GetTrackData(id);
}

// The delegated constructor sets the id first, because each TrackTier copies the track's id when
// it is created.
RewardTrack::RewardTrack(const std::vector<TrackTierDefinition> &trackDefs, std::string id,
                         const std::vector<std::string> &trackProgressions,
                         const std::vector<std::string> &progressionInitializationData)
    : RewardTrack(std::move(id), MakeProgressions(trackProgressions, progressionInitializationData)) {
    for (const TrackTierDefinition &definition : trackDefs)
        AddTrack(definition.CreateInstance(*this));
    SortTiers();
}

// The progressions are shared with the original, while the tiers are cloned and then pointed at
// the new track, so that they ask it for progress. Both tracks have the same id and so use the
// same state entry.
std::shared_ptr<RewardTrack> RewardTrack::Clone() const {
    const auto clone = std::make_shared<RewardTrack>(id, rewardTrackProgressions);
    for (const auto &tier : trackTiers)
        clone->AddTrack(tier->Clone());
    clone->SetParentTrack(clone.get());
    return clone;
}

// --- Tiers ---

void RewardTrack::FindAndReplaceTier(std::shared_ptr<ITrackTier> newTier) {
    // Replacing in place keeps the order. A new number goes to the end, which is why ReadTiers
    // sorts afterwards.
    if (const int32_t index = GetIndexForTier(newTier->tier); index >= 0)
        trackTiers[index] = std::move(newTier);
    else
        AddTrack(std::move(newTier));
}

void RewardTrack::SetParentTrack(IRewardTrack *track) {
    for (const auto &tier : trackTiers)
        tier->SetParentTrack(track);
}

// Stable, so tiers that share a number stay in the order in which they were added.
void RewardTrack::SortTiers() { std::ranges::stable_sort(trackTiers, {}, &ITrackTier::tier); }

void RewardTrack::FromObject(const Value &value) {
    std::optional<std::vector<std::string>> typeNames, data;
    ConfigReader(value)
        .Read("id", id)
        .ReadWith("trackTiers", [&](const Value &tiers) { ReadTiers(tiers); })
        .Read("trackProgression", typeNames)
        .Read("progressionData", data);
    // The progressions change only if both lists are given. One list alone leaves the present ones
    // in place.
    if (typeNames && data)
        rewardTrackProgressions = MakeProgressions(*typeNames, *data);
}

// Reads all tiers before it changes the track, so that a failure leaves the track as it was.
void RewardTrack::ReadTiers(const Value &tiers) {
    std::vector<TrackTier> given;
    for (const Value &entry : ConfigReader::To<List>(tiers))
        given.emplace_back(*this).FromObject(entry);
    // Taken before the loop, since AddTrack changes MaxTier. With a former maximum of 5, a given
    // tier 3 replaces the old one and a tier 6 is appended without a search. An empty track has a
    // maximum of 0, so a tier 0 goes through FindAndReplaceTier, which adds it.
    const int32_t formerMax = MaxTier();
    for (const TrackTier &tier : given) {
        if (tier.tier > formerMax)
            AddTrack(tier.Clone());
        else
            FindAndReplaceTier(tier.Clone());
    }
    SortTiers();
}

// --- Progress ---

int32_t RewardTrack::GetGoalFromTier(int32_t tier, int32_t progressRequirementIndex) const {
    // HighestTierEarned returns -1 if no tier is earned, and reaching that takes no progress.
    if (tier < 0)
        return 0;
    for (const auto &candidate : trackTiers) {
        if (const auto goal = candidate->Requirement(progressRequirementIndex); goal && candidate->tier == tier)
            return *goal;
    }
    return -1;
}

int32_t RewardTrack::MaxProgress(int32_t progressRequirementType) const {
    return trackTiers.empty() ? 0 : trackTiers.back()->Requirement(progressRequirementType).value_or(0);
}

// An index without a progression counts as no progress. IsAvailable relies on this when it asks a
// track with a single progression for index 1.
int32_t RewardTrack::ProgressAt(int32_t index) const {
    const bool has = index >= 0 && index < std::ssize(rewardTrackProgressions);
    return has ? rewardTrackProgressions[index]->CurrentProgress() : 0;
}

int32_t RewardTrack::SumForTier(int32_t tierIndex, int32_t progressIndex,
                                const std::function<int32_t(int32_t)> &at) const {
    // at() throws for a bad tierIndex before the lambda in GetGoalForTierIndex uses the same index
    // unchecked.
    if (trackTiers.at(tierIndex)->progressRequirement.size() != rewardTrackProgressions.size())
        return 0;
    if (progressIndex != ALL_PROGRESSIONS)
        return at(progressIndex);
    // With goals of 10 and 5 and progress of 4 and 5, the sums are 15 and 9, so GetCurrentProgress
    // returns 0.6. Single parts aren't capped: surplus in one progression makes up for a lack in
    // another.
    int32_t sum = 0;
    for (int32_t index = 0; index < std::ssize(rewardTrackProgressions); ++index)
        sum += at(index);
    return sum;
}

int32_t RewardTrack::GetGoalForTierIndex(int32_t tierIndex, int32_t progressIndex) const {
    return SumForTier(tierIndex, progressIndex,
                      [&](int32_t index) { return trackTiers[tierIndex]->Requirement(index).value_or(0); });
}

// The tier only decides whether its goals fit the progressions. The amount is the player's whole
// progress, not just what was gained since the previous tier.
int32_t RewardTrack::GetEarnedForTierIndex(int32_t tierIndex, int32_t progressIndex) const {
    return SumForTier(tierIndex, progressIndex, [&](int32_t index) { return ProgressAt(index); });
}

float RewardTrack::GetCurrentProgress(int32_t progressIndex) const {
    if (trackTiers.empty())
        return 0;
    const auto open =
        std::ranges::find_if(trackTiers, [](const auto &tier) { return !tier->IsEarned() || !tier->IsCollected(); });
    const int32_t position = open != trackTiers.end() ? int32_t(open - trackTiers.begin()) : 0;
    const int32_t goal = GetGoalForTierIndex(position, progressIndex);
    // Not capped at 1: an earned but uncollected tier with a goal of 10 gives 1.4 at a progress of
    // 14. The check for 0 avoids a division by zero.
    return goal != 0 ? float(GetEarnedForTierIndex(position, progressIndex)) / float(goal) : 0;
}

// With goals of 10, 20 and 30 for tiers 0, 1 and 2, a progress of 20 gives tier 2, or tier 1 if
// the requirement is inclusive. A tier without the goal is passed over unless it is at the last
// index.
int32_t RewardTrack::GetTierFromProgress(int32_t progress, int32_t lastTrack, bool inclusiveProgressRequirement,
                                         int32_t progressRequirementType) const {
    const int32_t last = lastTrack == -1 ? LastTrack() : lastTrack;
    for (int32_t index = 0; index <= LastTrack(); ++index) {
        const std::optional<int32_t> goal = trackTiers[index]->Requirement(progressRequirementType);
        if (index == last || (goal && (progress < *goal || (inclusiveProgressRequirement && progress == *goal))))
            return trackTiers[index]->tier;
    }
    return -1;
}

// With the goals 10, 20 and 30, a progress of 10 passes tiers 0 and 1 but not tier 2. The range
// check matters because ProgressAt returns 0 for an unknown index, which would let the first tier
// pass.
bool RewardTrack::CheckTierRequirements(int32_t tier, int32_t rewardTrackProgressionIndex) const {
    return rewardTrackProgressionIndex >= 0 && rewardTrackProgressionIndex < std::ssize(rewardTrackProgressions) &&
           GetTierFromProgress(ProgressAt(rewardTrackProgressionIndex), -1, false, 0) >= tier;
}

// The second requirement is measured against progression 1. A tier with fewer than two
// requirements is available to everyone.
bool RewardTrack::IsAvailable(const std::vector<int32_t> &progressRequirements) const {
    return progressRequirements.size() < 2 || ProgressAt(1) >= progressRequirements[1];
}

// --- The player's state ---

void RewardTrack::SetTrackData() const { StateOfTrack(id); }

int32_t RewardTrack::HighestTierEarned() const {
    // Stops at the first gap, even if later tiers are earned. If all are earned, the search ends
    // at end(), and the element before it is the last tier. An empty track gives -1.
    const auto unearned = std::ranges::find_if_not(trackTiers, &ITrackTier::IsEarned);
    const int32_t highest = unearned != trackTiers.begin() ? unearned[-1]->tier : -1;
    StateOfTrack(id).SetHighestTierEarned(highest);
    return highest;
}

int32_t RewardTrack::HighestTierCollected() const { return StateOfTrack(id).HighestTierCollected(); }

// Goes by position, not by number, so gaps in the numbering don't matter. The first tier has no
// predecessor and can be claimed at once. A number that isn't in the track can't be claimed.
bool RewardTrack::IsClaimable(const ITrackTier &trackTier) const {
    const int32_t index = GetIndexForTier(trackTier.tier);
    return index == 0 || (index > 0 && trackTiers[index - 1]->IsCollected());
}

// The state holds a single number, so collecting tier 5 also marks the tiers below it as
// collected. The check keeps that number from falling and makes a repeated call harmless. Whether
// the tier is earned or claimable isn't checked here.
void RewardTrack::CollectTier(int32_t tier) const {
    if (HighestTierCollected() >= tier)
        return;
    StateOfTrack(id).SetHighestTierCollected(tier);
    ServiceRef<BaseUser>()->ApplyChanges();
}

// --- Tiers and definitions ---

TrackTier::TrackTier(int32_t number, RewardModels given, std::vector<int32_t> requirement, RewardTrack &track)
    : TrackTier(track) {
    tier = number;
    rewards = std::move(given);
    progressRequirement = std::move(requirement);
}

void TrackTier::FromObject(const Value &value) {
    ConfigReader(value).Read("tier", tier).Read("rewards", rewards).Read("progress", progressRequirement);
}

std::shared_ptr<TrackTier> TrackTierDefinition::CreateInstance(RewardTrack &track) const {
    return std::make_shared<TrackTier>(tier, reward, progressRequirement, track);
}

void TrackTierDefinition::Describe(TypeDescription<TrackTierDefinition> type) {
    type.Fields<&TrackTierDefinition::tier, &TrackTierDefinition::reward, &TrackTierDefinition::progressRequirement>();
}

std::shared_ptr<RewardTrack> RewardTrackDefinition::CreateInstance() const {
    return std::make_shared<RewardTrack>(tracks, id, trackProgressions, progressionInitializationData);
}

void RewardTrackDefinition::Describe(TypeDescription<RewardTrackDefinition> type) {
    type.Base<DataAsset>()
        .Fields<&RewardTrackDefinition::id, &RewardTrackDefinition::tracks, &RewardTrackDefinition::trackProgressions,
                &RewardTrackDefinition::progressionInitializationData>();
}
DESCRIBED_TYPE(RewardTrackDefinition, "Tarrowby.RewardTrackDefinition")

int32_t UserStateTrackProgression::CurrentProgress() const {
    // A path that leads nowhere counts as 0, and so does a value that can't be converted to a
    // number.
    const Value found = Kelvane::CommonSdk::Data::Opt<Value>(Services::Client()->State(), userDataPath, Value(0));
    return TryConvert<int32_t>(found).value_or(0);
}

void UserStateTrackProgression::Describe(TypeDescription<UserStateTrackProgression> type) {
    type.Interface<IRewardTrackProgression>();
}
DESCRIBED_TYPE(UserStateTrackProgression, "Tarrowby.UserStateTrackProgression")

}
