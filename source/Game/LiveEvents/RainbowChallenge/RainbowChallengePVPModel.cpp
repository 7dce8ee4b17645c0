#include "Game/EventKit/Pvp/BasicPVPModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// A race on the rainbow run. Only its group is special: RainbowChallengePVPCheckGroupValidator.
class RainbowChallengePVPModel final : public BasicPVPModel {
public:
    static void Describe(TypeDescription<RainbowChallengePVPModel> type) { type.Base<BasicPVPModel>(); }
};
DESCRIBED_TYPE(RainbowChallengePVPModel, "Tarrowby.RainbowChallengePVPModel")

}
