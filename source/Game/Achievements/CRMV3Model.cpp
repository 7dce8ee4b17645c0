#include "Game/Achievements/BaseAchievementModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// An achievement without rules or screens. It exists while its entry in the configuration is active.
class CRMV3Model final : public BaseAchievementModel {
public:
    bool CanShowComponents() const override { return false; }
    static void Describe(TypeDescription<CRMV3Model> type) { type.Base<BaseAchievementModel>(); }
};
DESCRIBED_TYPE(CRMV3Model, "Tarrowby.CRMV3Model")

}
