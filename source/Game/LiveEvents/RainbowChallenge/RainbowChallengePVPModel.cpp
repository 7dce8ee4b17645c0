#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Pvp/BasePVPTracking.h"
#include "Game/EventKit/Pvp/BasicPVPModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// A race for players in the rainbow run, which follows the last level of the main map. Only there can they join a group
// (RainbowChallengePVPCheckGroupValidator).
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
