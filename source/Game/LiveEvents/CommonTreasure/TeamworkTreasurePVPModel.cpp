/*
 * A group's common treasure grows with its members' won levels and is paid once to each member who
 * has given enough. Saved levels raise the local score; loaded groups and added models lead to
 * CheckTeamRewards, which announces the claim if both goals are met; GrantFinalReward chooses the
 * reward, records the time and pays. Much hangs on that recorded time, because CanReceive and thus
 * IsActive turn false with it.
 */
#include "Game/LiveEvents/CommonTreasure/TeamworkTreasurePVPModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Pvp/BasePVPTracking.h"
#include "Game/Events/ScoreEvents.h"
#include "Game/Player/Records/PvpStates.h"
#include "Game/Player/User.h"

#include "Engine/Rewards/PaidOnce.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

std::unique_ptr<BasePVPState> TeamworkTreasurePVPModel::CreatePVPState(const Dictionary &pvp) const {
    return std::make_unique<TeamworkTreasure>(pvp, Id());
}
// Null if there is no state yet or it is of another type, so callers must check.
static const TeamworkTreasure *TreasureOf(const TeamworkTreasurePVPModel &model) {
    return dynamic_cast<const TeamworkTreasure *>(model.State());
}
// ReceivedRewards holds the Unix time of the claim, and 0 means that there has been none.
static bool CanReceive(const TeamworkTreasurePVPModel &model) {
    return TreasureOf(model) && TreasureOf(model)->ReceivedRewards() == 0;
}

void TeamworkTreasurePVPModel::AddEventListeners() {
    using Self = TeamworkTreasurePVPModel;
    BaseCollectionPVPModel::AddEventListeners();
    handlers.Add<BoardStatsSaved>(this, &Self::OnBoardStatsSaved);
    handlers.Add<PVPControllerGetGroupComplete>(this, &Self::OnGroupComplete);
    handlers.Add<PVPModelAdded>(this, &Self::OnModelAdded);
}

bool TeamworkTreasurePVPModel::IsActive() const { return BaseCollectionPVPModel::IsActive() && CanReceive(*this); }

// --- Progress ---

int32_t TeamworkTreasurePVPModel::EventProgress() const {
    // Without a group the progress stays 0.
    int32_t progress = 0;
    if (const IPVPGroup *group = PvpGroup())
        for (const auto &[id, member] : group->Users())
            progress += member->Progress();
    return progress;
}

int32_t TeamworkTreasurePVPModel::AmountPerUser() const {
    if (!ConfigTree()) {
        Services::GetLogger<TeamworkTreasurePVPModel>().Warn(
            "PvpEvent unexpectedly null; using collectionEvent.Amount as AmountPerUser.");
        return Amount();
    }
    // A setting that is absent or not positive falls back to Amount, which is the goal for the
    // whole group and isn't multiplied.
    const auto amount = ConfigData<int32_t>(AMOUNT_PER_USER, 0);
    if (amount <= 0)
        return Amount();
    // With 50 pieces each, a group of four needs 200. An empty group counts as one member, so that
    // the goal is 50 and not 0, which any progress would meet.
    if (const IPVPGroup *group = PvpGroup())
        return amount * std::max(1, int32_t(group->Users().size()));
    Services::GetLogger<TeamworkTreasurePVPModel>().Warn(
        "PvpGroup unexpectedly null; cannot multiply AmountPerUser by number of users.");
    return amount;
}

void TeamworkTreasurePVPModel::OnBoardStatsSaved(BoardStatsSaved &event) {
    const TeamworkTreasure *treasure = TreasureOf(*this);
    if (!event.wonLevel || !treasure || !CanMakeProgressOnLevelWin())
        return;
    // Adds to the score so far, so 30 and a count of 5 give 35.
    treasure->SetScore(treasure->Score() + GetCount(false));
    Player().ApplyChanges();
}

// --- Rewards ---

void TeamworkTreasurePVPModel::OnGroupComplete(PVPControllerGetGroupComplete &event) {
    // The event can tell of another contest's group too, hence the comparison of ids.
    if (event.EventId == Id() && PvpEvent() && PvpEvent()->IsActive())
        CheckTeamRewards();
}

void TeamworkTreasurePVPModel::OnModelAdded(PVPModelAdded &event) {
    if (event.PvpModel == this && IsActive())
        CheckTeamRewards();
}

// Also true for players who have given too little for a reward, but not for those who gave nothing.
bool TeamworkTreasurePVPModel::IsToldResult() const { return CanReceive(*this) && LocalPlayerProgress() > 0; }

// Ends the event for the player if he and his team have given enough. Otherwise he may give more until the event's end.
void TeamworkTreasurePVPModel::CheckTeamRewards() {
    if (!CanReceive(*this) || !TeamEarnedReward() || !UserEarnedReward())
        return;
    // Nothing is marked as received here, so the check can announce the claim again until
    // GrantFinalReward has set the time.
    PVPClaimedFinalReward claimed;
    claimed.EventId = Id();
    Services::Event()->Dispatch(claimed);
}

void TeamworkTreasurePVPModel::GrantFinalReward(const FinalReward *finalReward, bool ackReward, bool testing) {
    if (testing || CanReceive(*this)) {
        // This must be read before SetReceivedRewards, after which CanReceive and so IsToldResult
        // would be false.
        const bool isTold = testing || IsToldResult();
        // Declared out here because reward may point to it until the payment.
        FinalReward teamReward;
        // A player who gave too little gets nothing. One who gave enough gets finalReward, unless
        // the team has met its goal and teamRewards exist, which then take its place.
        const FinalReward *reward = UserEarnedReward() ? finalReward : nullptr;
        if (UserEarnedReward() && TeamEarnedReward() && TeamRewards()) {
            teamReward.FromObject(TeamRewards());
            reward = &teamReward;
        }
        // The time is saved together with the rewards, so that neither is ever saved alone.
        if (!testing)
            TreasureOf(*this)->SetReceivedRewards(DateTimeUtil::GetUnixTime());
        if (reward)
            PaidOnce::Pay(PaidOnce::RACE, Id(), [&] { GrantReward(*reward); });
        Player().ApplyChanges();
        PVPEventShowEndFlow ended;
        ended.EventId = Id();
        if (isTold)
            Services::Event()->Dispatch(ended);
    }
    // Acknowledged even if nothing could be received, as on a second call.
    Acknowledge(ackReward, testing);
}

void TeamworkTreasurePVPModel::Describe(TypeDescription<TeamworkTreasurePVPModel> type) {
    type.Base<BaseCollectionPVPModel>().Mark(
        EventSettings()
            .Has<int32_t>("amountPerUser")
            .Has<Dictionary>("teamRewards", EventSettings().Has<Value>("rewards")));
}
DESCRIBED_TYPE(TeamworkTreasurePVPModel, "Tarrowby.TeamworkTreasurePVPModel")

class TeamworkTreasurePVPTracking final : public CappedPVPTracking {
public:
    std::string GetEventId(Norvex::IEventModel &) const override { return "PvpTeamworkTreasure"; }

    static void Describe(TypeDescription<TeamworkTreasurePVPTracking> type) { type.Base<CappedPVPTracking>(); }
};
DESCRIBED_TYPE(TeamworkTreasurePVPTracking, "Tarrowby.TeamworkTreasurePVPTracking")

}
