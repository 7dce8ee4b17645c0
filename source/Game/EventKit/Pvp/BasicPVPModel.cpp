/*
 * Runs a competition with a ranking, milestones and offers on top of the common base. Services and
 * the player's saved state are fetched first; they decide whether the competition is active, and
 * the first time it is, the start is recorded. The ranking is built from the group into rows that
 * hold a current and a previously seen standing, and is cached until the final result arrives.
 * Offers are read from the event's data and picked by index, and the same index counts purchases
 * in the saved state.
 */
#include "Game/EventKit/Pvp/BasicPVPModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Pvp/PVPUserHash.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Records/PVPData.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/UI/Templates/UITemplateComponent.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigReader.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "GameServices/util/SocialUtils.h"

namespace Tarrowby {

using namespace Norvex;

// Shared by all competitions of the process, so a change made through Testing affects each of
// them.
static constinit ProcessWide<BasicPVPModel::TestSettings> testSettings;

BasicPVPModel::~BasicPVPModel() = default;

BasicPVPModel::TestSettings &BasicPVPModel::Testing() { return testSettings.Get(); }

void BasicPVPModel::Initialize(const std::string &id, IPVPController &pvpController, PVPModelManager &pvpModelManager) {
    // The base comes first: the offers are read from the event's data, which needs the initialized
    // model.
    BasePVPModel::Initialize(id, pvpController, pvpModelManager);
    InitializeData();
}

void BasicPVPModel::InitializeServices() {
    BasePVPModel::InitializeServices();
    user = ServiceRef<Tarrowby::User>().Get();
    stats = user->GetComponent<Stats>();
    levelProgressionManager = user->GetComponent<ILevelProgressionManager>();
    levelDataPayload = ServiceRef<ILevelDataPayload>().Get();
    state = user->GetComponent<PVPData>()->GetEventData(this);
    featureServiceHelper = GetComponent<FeatureServiceHelper>();
    // Has to be last. It asks IsActive, which uses levelProgressionManager and
    // featureServiceHelper, and then writes to state with the help of stats and user.
    SetActivateTime();
}

void BasicPVPModel::InitializeData() {
    offerData.clear();
    // The order of the offers matters: UpdateCurrentOffer takes the first that fits, and purchases
    // are stored under the index. Reordering the list of a running event would assign past
    // purchases to other offers.
    for (const Value &offer : ConfigData<List>(OFFERS, List()))
        offerData.emplace_back().FromObject(offer);
    LoadTemplates();
}

void BasicPVPModel::LoadTemplates() {
    // This method is its own handler while the features aren't ready. Removing it first prevents
    // double registration, and ends the waiting once the assets can be loaded.
    featureHandlers.Remove();
    if (FeatureServiceReady())
        UITemplateComponent::LoadUITemplateComponentAssets(*this);
    else
        featureHandlers.Add<FeatureService::FeatureStateChangeEvent>(this, &BasicPVPModel::LoadTemplates);
}

// --- State ---

std::unique_ptr<BasePVPState> BasicPVPModel::CreatePVPState(const Dictionary &pvp) const {
    return std::make_unique<BasePVPState>(pvp, Id());
}

void BasicPVPModel::ClearState() const {
    if (state)
        state->ClearData();
}

void BasicPVPModel::SetActivateTime() {
    // An activate time of 0 means that the start hasn't been recorded. The test makes further
    // calls harmless, so callers may simply try again, as GenerateLeaderboardList does.
    if (!state || state->ActivateTime() != 0 || !IsActive())
        return;
    // Put off to the end of the frame, so that tracking runs after the lines below have set the
    // time and the rounds at the start.
    Services::Async()->AtEndOfFrame({this, [this] {
                                         if (auto *tracking = GetComponent<IEventTracking>())
                                             tracking->Activate(*this);
                                     }});
    state->SetActivateTime();
    state->SetRoundsAtStart(stats->TotalRoundsPlayed());
    user->ApplyChanges();
}

int32_t BasicPVPModel::RoundsSinceStart() const {
    // With 340 rounds in total and 325 at the start, this gives 15. Without a state all rounds
    // count.
    return stats->TotalRoundsPlayed() - (state ? state->RoundsAtStart() : 0);
}

bool BasicPVPModel::FeatureServiceReady() const {
    // A competition without the helper component has no features to wait for.
    return !featureServiceHelper || featureServiceHelper->FeatureServiceReady();
}

bool BasicPVPModel::IsBaseActive() const {
    // Side content suspends every competition, including standardized ones, as IsActive asks this
    // first.
    return BasePVPModel::IsActive() && FeatureServiceReady() && !levelProgressionManager->IsSideContentActive();
}

bool BasicPVPModel::IsActive() const {
    const IPVPEvent *event = PvpEvent();
    if (!event || !IsBaseActive())
        return false;
    if (!event->IsStandardized())
        return true;
    // A standardized competition needs a layer, which may be the model itself or one of its
    // components. It then counts as active until its state is marked as terminated.
    const bool hasLayer =
        dynamic_cast<const IStandardizedEventLayer *>(this) || GetComponent<IStandardizedEventLayer>();
    return hasLayer && !NoModelPvpStateAccessor::IsTerminated(Id());
}

// Also checks the time, since a standardized competition stays active until the player has heard how it has ended.
bool BasicPVPModel::CanMakeProgressOnLevelWin() const {
    // The order matters: the first condition is false without an event, so PvpEvent isn't
    // dereferenced then. The last one excludes replays of levels below the newest unlocked one.
    return BasePVPModel::CanMakeProgressOnLevelWin() && !PvpEvent()->IsExpired() &&
           levelDataPayload->CurrentLevel() == levelDataPayload->UnlockedLevel();
}

// --- The ranking ---

uint32_t BasicPVPModel::CalculateUserHash(std::string_view userId) const { return CalculatePvpUserHash(Id(), userId); }

int32_t BasicPVPModel::GetNumTestPlayers(int32_t groupUsers) {
    const TestSettings &testing = Testing();
    // Fills the group up to at most MAX_TEST_PLAYERS + 1 rows. With a maximum of 50, 40 wanted and
    // 20 real users, it gives min(40, 31) = 31. A larger group makes the result negative, and the
    // loop that uses it doesn't run.
    return testing.ENABLE_TEST_PLAYERS
               ? std::min(testing.NUMBER_TEST_PLAYERS, testing.MAX_TEST_PLAYERS + 1 - groupUsers)
               : 0;
}

const BasicPVPModel::ItemData *BasicPVPModel::ShownLocalItem() const {
    // Searches the list as it stands and doesn't build it, so the result is null before the first
    // generation. The pointer is valid only until the list is built again.
    const auto own =
        std::ranges::find_if(leaderboardList, [](const ItemData &row) { return row.curData.isLocalPlayer; });
    return own == leaderboardList.end() ? nullptr : &*own;
}

bool BasicPVPModel::HasFinalStanding() const {
    IPVPGroup *group = PvpGroup();
    return group && group->FinalRewards().contains(PVPGroup::UserId());
}

// Whether the competition is over, but the player's result is still to come. Never true for a standardized one, which
// stays active.
bool BasicPVPModel::AwaitsResult() const {
    const IPVPEvent *event = PvpEvent();
    return event && !event->IsStandardized() && event->IsExpired() && IsToldResult() &&
           pvpController().MayBeClaimed(Id());
}

const std::vector<BasicPVPModel::ItemData> &BasicPVPModel::GetLeaderboardList() {
    // Rebuilds an existing list just once, when the final standing arrives. Score changes before
    // that don't show until GenerateLeaderboardList is called.
    if (leaderboardList.empty() || (!isStandingFinal && HasFinalStanding()))
        GenerateLeaderboardList();
    return leaderboardList;
}

BasicPVPModel::ItemData BasicPVPModel::MakeRow(const std::shared_ptr<const IPVPUserDisplay> &display,
                                               int32_t progress) {
    ItemData row{this, {}, {}};
    row.curData.display = display;
    row.curData.progress = progress;
    row.curData.rewardEligibleAmount = RewardEligibleAmount();
    // Both standings start out equal, so a row whose previous data isn't changed afterwards shows
    // no progress.
    row.prevData = row.curData;
    return row;
}

// The id without the prefix for player ids; empty for a user of any other network.
static std::string PlayerIdOf(const std::string &userId) {
    constexpr std::string_view prefix = gs::util::SocialUtils::PLAYERID.Value;
    return userId.starts_with(prefix) ? userId.substr(prefix.size()) : "";
}

// Ranks by score. The player comes before others with the same score.
static void RankBy(std::vector<BasicPVPModel::ItemData> &rows,
                   BasicPVPModel::UserData BasicPVPModel::ItemData::*standing) {
    // The sort is stable, so other players with equal scores keep the order they had in the list.
    std::ranges::stable_sort(rows, [&](const BasicPVPModel::ItemData &a, const BasicPVPModel::ItemData &b) {
        const auto &[first, second] = std::tie(a.*standing, b.*standing);
        return first.progress != second.progress ? first.progress > second.progress
                                                 : first.isLocalPlayer && !second.isLocalPlayer;
    });
    for (size_t i = 0; i < rows.size(); ++i) {
        (rows[i].*standing).position = int32_t(i);
        (rows[i].*standing).rank = int32_t(i) + 1;
    }
}

void BasicPVPModel::GenerateLeaderboardList() {
    const IPVPGroup *group = PvpGroup();
    // Leaves an existing list as it is, so the ranking survives the loss of the group.
    if (!group)
        return;
    SetActivateTime();
    // Recorded while building, which keeps GetLeaderboardList from building the final ranking
    // again on each call.
    isStandingFinal = HasFinalStanding();
    leaderboardList.clear();
    for (const auto &[userId, member] : group->Users()) {
        // Shares ownership of the member while pointing at its display, so the row keeps the
        // member alive for as long as the display is used.
        const std::shared_ptr<const IPVPUserDisplay> display(member, member->Display());
        ItemData row = MakeRow(display, member->Progress());
        const bool isLocal = member.get() == group->User();
        for (UserData *standing : {&row.curData, &row.prevData}) {
            standing->isLocalPlayer = isLocal;
            standing->hash = CalculateUserHash(userId);
            standing->playerId = PlayerIdOf(userId);
        }
        // Only the player's own previous score differs; the others are compared at their present
        // scores. The minimum keeps the previous score from exceeding the current one.
        if (isLocal)
            row.prevData.progress = std::min(LastLocalPlayerProgress(), row.curData.progress);
        leaderboardList.push_back(std::move(row));
    }

    const TestSettings &testing = Testing();
    const int32_t testPlayers = GetNumTestPlayers(int32_t(group->Users().size()));
    for (int32_t i = 0; i < testPlayers; ++i) {
        const auto display = std::make_shared<PVPUserDisplay>();
        display->FromObject(Dictionary{{"name", Format("Test User {0}", i + 1)}});
        // With a base of 100 and a spread of 10, the test players score 100, 110, 120 and so on.
        ItemData row = MakeRow(display, testing.BASE_SCORE_TEST_PLAYERS + i * testing.SCORE_SPREAD_TEST_PLAYERS);
        row.curData.isBot = row.prevData.isBot = true;
        row.curData.hash = row.prevData.hash = CalculateUserHash(Format("Test{0}", i));
        leaderboardList.push_back(std::move(row));
    }
    // Each call sorts the whole list and numbers one standing, so the list ends in the previous
    // order, with the new places in curData. If the player rises from 50 to 120 past a rival with
    // 100, his row stays second, with rank 2 before and 1 now.
    RankBy(leaderboardList, &ItemData::curData);
    RankBy(leaderboardList, &ItemData::prevData);
}

// --- Milestones ---

std::string BasicPVPModel::MilestoneMode() const {
    // The default mode applies only if there is data that doesn't name one; without any data the
    // mode is empty.
    return ConfigTree() ? ConfigData<std::string>(MILESTONE_MODE, std::string(MILESTONE_MODE_PROGRESS)) : "";
}

bool BasicPVPModel::HasRankedUp() const {
    const IPVPGroup *group = PvpGroup();
    const IPVPUser *local = group ? group->User() : nullptr;
    if (!local || !HasProgressed())
        return false;
    // Looks for someone whom the player has just passed. On a rise from 40 to 60, a rival with 60
    // counts, because the player goes first on a tie; one with 40 doesn't, as the player was
    // already ahead of him.
    return std::ranges::any_of(group->Users(), [&](const auto &member) {
        const int32_t progress = member.second->Progress();
        return member.second.get() != local && progress > LastLocalPlayerProgress() && progress <= local->Progress();
    });
}

bool BasicPVPModel::MilestoneReached() const {
    const std::string mode = MilestoneMode();
    const bool qualifies = mode == MILESTONE_MODE_ALWAYS ||
                           (mode == MILESTONE_MODE_PROGRESS && MilestoneHasProgressed()) ||
                           (mode == MILESTONE_MODE_RANKUP && HasRankedUp());
    if (!qualifies)
        return false;
    // Counts although the method is const, so asking has an effect and should happen once per
    // milestone. With a frequency of 3, the third and sixth qualifying calls return true; below 1,
    // each one does.
    ++sessionMilestoneCount;
    return MilestoneFrequency() < 1 || sessionMilestoneCount % MilestoneFrequency() == 0;
}

// --- The offer ---

const PVPOfferData *BasicPVPModel::CurrentOffer() const {
    // Points into offerData, so the result must not be kept across InitializeData.
    return currentOfferIndex < 0 ? nullptr : &offerData[size_t(currentOfferIndex)];
}

bool BasicPVPModel::IsOffered(const PVPOfferData &offer, int32_t index, int32_t rank) const {
    // Sold out once the purchases reach the limit. Without a state the limit isn't checked.
    if (state && state->GetNumPurchasedOffer(index) >= offer.NumberOfBuys())
        return false;
    std::optional<PayerType> payers;
    // If no payer type is read, payers stays empty and equals no type, so the offer isn't made.
    ConfigReader::Into(Value(offer.PlayerState()), payers, As::ExactName);
    // Both rank limits are inclusive. The offer opens near the end: with 24 hours it appears once
    // TimeLeft is at most 86,400,000 ms. The 64-bit product is needed because 597 hours already
    // exceed 32 bits.
    return offer.MinRank() <= rank && rank <= offer.MaxRank() && payers == stats->Purchase().PayerType() &&
           int64_t(offer.HoursRemaining()) * 3'600'000 >= TimeLeft();
}

void BasicPVPModel::UpdateCurrentOffer() {
    // Reset first, so that every early return, and an exception while an offer is checked, leaves
    // no offer.
    currentOfferIndex = -1;
    if (!IsActive())
        return;
    const IPVPUser *local = User();
    if (!local)
        return Services::GetLogger<BasicPVPModel>().Warn(
            "PVP group or Local user is null. This is likely due to a recent social disconnect");
    try {
        const int32_t count = int32_t(offerData.size());
        if (Testing().DebugTestOffers) {
            const int32_t wanted = Testing().DebugTestOfferIndex;
            // Skips all conditions of IsOffered. With 3 offers, a wanted index of 2 is taken,
            // while 5 falls back to 0; without offers it stays -1.
            currentOfferIndex = count == 0 ? -1 : 0 <= wanted && wanted < count ? wanted : 0;
            return;
        }
        // Stops at the first offer that fits. Position counts from 0, but the rank limits count
        // from 1, hence the + 1.
        for (int32_t i = 0; i < count && currentOfferIndex < 0; ++i)
            if (IsOffered(offerData[size_t(i)], i, local->Position() + 1))
                currentOfferIndex = i;
    } catch (...) {
        CaughtExceptionLogger::Error<BasicPVPModel>();
    }
}

void BasicPVPModel::IncrementNumPurchasedOffer() const {
    // Books the purchase on the current offer, so it must be called while the bought offer is
    // still the current one, before UpdateCurrentOffer chooses again.
    if (state)
        state->IncrementNumPurchasedOffer(currentOfferIndex);
}

void BasicPVPModel::Describe(TypeDescription<BasicPVPModel> type) {
    // Declares the settings that this class adds to those of its base. The fields of a single
    // offer are nested, since offers is a list of such entries.
    type.Base<BasePVPModel>().Abstract().Mark(
        EventSettings()
            .Has<List>("offers", EventSettings()
                                     .Has<int32_t>("numBuys", "hoursRemaining", "minRank", "maxRank")
                                     .Has<std::string>("storeItem", "playerState"))
            .Has<std::string>("milestoneMode")
            .Has<bool>("displayRankOnFeaturedBanner")
            .Has<int32_t>("milestoneFrequency"));
}
DESCRIBED_TYPE(BasicPVPModel, "Tarrowby.BasicPVPModel")

}
