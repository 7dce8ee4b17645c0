#pragma once

#include "Game/EventKit/BaseEventTracking.h"

namespace Norvex {
class IPVPUser;
}

namespace Tarrowby {

// The base of the components that report competitions to analytics. All numbers are 0 if the model is no BasePVPModel.
class BasePVPTracking : public BaseEventTracking {
public:
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;
    int32_t GetRoundsSinceStart(Norvex::IEventModel &model) const override;
    // The id of the player's group in the competition; empty without a group.
    virtual std::string GetTeamId(Norvex::IEventModel &model) const;
    virtual int32_t GetScore(Norvex::IEventModel &model) const;
    // The player's place, counted from 1; 0 if he has none.
    virtual int32_t GetPosition(Norvex::IEventModel &model) const;
    // The places and scores of all members: "pos_0_progress_12,pos_1_progress_9"
    virtual std::string GetGroupScoreInfo(Norvex::IEventModel &model) const;

    static void Describe(TypeDescription<BasePVPTracking> type);

protected:
    // Returns the place that GetGroupScoreInfo reports for this member, by default counted from 0.
    virtual int32_t PositionOf(Norvex::IEventModel &model, const Norvex::IPVPUser &member) const;
    void TrackStart(Norvex::IEventModel &model) override;
    // Reports nothing before the completion rate is 1 %.
    void TrackProgress(Norvex::IEventModel &model) override;
};

// Reports competitions with a goal. A score above the goal is reported as the goal.
class CappedPVPTracking : public BasePVPTracking {
public:
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<CappedPVPTracking> type);
};

}
