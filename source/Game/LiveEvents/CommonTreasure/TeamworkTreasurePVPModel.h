#pragma once

#include "Game/EventKit/Pvp/BaseCollectionPVPModel.h"
#include "Game/LiveEvents/CommonTreasure/ITeamworkTreasurePVPModel.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

struct BoardStatsSaved;

// The common treasure: a group must collect "amountPerUser" pieces for each member, or if that isn't set, "amount" in
// all. Then each member who has given enough himself gets the "teamRewards", and the event is over for him.
class TeamworkTreasurePVPModel final : public BaseCollectionPVPModel, public ITeamworkTreasurePVPModel {
public:
    static constexpr std::string_view TEAM_REWARDS = "teamRewards";
    static constexpr std::string_view AMOUNT_PER_USER = "amountPerUser";

    std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const override;
    // True until the player has been paid.
    bool IsActive() const override;

    // The number of pieces that the group has, and that it needs in all. AmountPerUser, too, counts for the whole
    // group.
    int32_t EventProgress() const override;
    int32_t EventProgressTotal() const override { return AmountPerUser(); }
    int32_t AmountPerUser() const;
    bool UserEarnedReward() const { return LocalPlayerProgress() >= RewardEligibleAmount(); }
    bool TeamEarnedReward() const { return EventProgress() >= EventProgressTotal(); }
    // Null if the event has none.
    Dictionary TeamRewards() const { return ConfigData<Dictionary>(TEAM_REWARDS, nullptr); }

    void GrantFinalReward(const Norvex::FinalReward *finalReward, bool ackReward, bool testing) override;

    static void Describe(TypeDescription<TeamworkTreasurePVPModel> type);

protected:
    bool IsToldResult() const override;
    void AddEventListeners() override;
    void RemoveEventListeners() override { handlers.Remove(); }

private:
    void OnBoardStatsSaved(BoardStatsSaved &event);
    void OnGroupComplete(Norvex::PVPControllerGetGroupComplete &event);
    void OnModelAdded(Norvex::PVPModelAdded &event);
    void CheckTeamRewards();

    Norvex::BusHandlers handlers;
};

}
