#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Pvp/BasePVPTracking.h"
#include "Game/EventKit/Pvp/BasicPVPModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// The rainbow challenge, a race on the rainbow run. Only players on that run can join a group, as
// RainbowChallengePVPCheckGroupValidator says.
class RainbowChallengePVPModel final : public BasicPVPModel {
public:
    static void Describe(TypeDescription<RainbowChallengePVPModel> type) {
        type.Base<BasicPVPModel>().Mark(EventSettings());
    }
};
DESCRIBED_TYPE(RainbowChallengePVPModel, "Tarrowby.RainbowChallengePVPModel")

class RainbowChallengePVPTracking final : public BasePVPTracking {
public:
    std::string GetEventId(Norvex::IEventModel &) const override { return "PvpRainbowRun"; }

    static void Describe(TypeDescription<RainbowChallengePVPTracking> type) { type.Base<BasePVPTracking>(); }
};
DESCRIBED_TYPE(RainbowChallengePVPTracking, "Tarrowby.RainbowChallengePVPTracking")

}
