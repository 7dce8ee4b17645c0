#pragma once

#include "Game/EventKit/BaseEventTracking.h"

namespace Norvex {
class IPVPUser;
}

namespace Tarrowby {

// The base of the components by which competitions tell analytics. What they ask of another model is 0.
class BasePVPTracking : public BaseEventTracking {
public:
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;
    int32_t GetRoundsSinceStart(Norvex::IEventModel &model) const override;
    // The id of the group; empty without one.
    virtual std::string GetTeamId(Norvex::IEventModel &model) const;
    virtual int32_t GetScore(Norvex::IEventModel &model) const;
    // From 1; 0 for none.
    virtual int32_t GetPosition(Norvex::IEventModel &model) const;
    // "pos_0_progress_12,pos_1_progress_9"
    virtual std::string GetGroupScoreInfo(Norvex::IEventModel &model) const;

    static void Describe(TypeDescription<BasePVPTracking> type);

protected:
    // In the info about the group.
    virtual int32_t PositionOf(Norvex::IEventModel &model, const Norvex::IPVPUser &member) const;
    void TrackStart(Norvex::IEventModel &model) override;
    // Only once he has come a hundredth of the way.
    void TrackProgress(Norvex::IEventModel &model) override;
};

// For competitions with a goal, which can't be more than reached.
class CappedPVPTracking : public BasePVPTracking {
public:
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<CappedPVPTracking> type);
};

}
