#pragma once

#include "Game/EventKit/Pvp/BaseCollectionPVPModel.h"
#include "Game/LiveEvents/CommonTreasure/ITeamworkTreasurePVPModel.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

struct BoardStatsSaved;

// The common treasure. The group collects together: "amountPerUser" pieces for each member, else "amount" in all. When
// they have them, each who has given enough of his own gets the "teamRewards" at once, and it is over for him.
class TeamworkTreasurePVPModel final : public BaseCollectionPVPModel, public ITeamworkTreasurePVPModel {
public:
    static constexpr std::string_view TEAM_REWARDS = "teamRewards";
    static constexpr std::string_view AMOUNT_PER_USER = "amountPerUser";

    std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const override;
    // Until he has been paid.
    bool IsActive() const override;

    // What the group has, and wants.
    int32_t EventProgress() const override;
    int32_t EventProgressTotal() const override { return AmountPerUser(); }
    int32_t AmountPerUser() const;
    bool UserEarnedReward() const { return LocalPlayerProgress() >= RewardEligibleAmount(); }
    bool TeamEarnedReward() const { return EventProgress() >= EventProgressTotal(); }
    // Or none.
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
