#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentGemModel.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(FlexibleSideContentInLevelPopupBannerEnabledValidator, EventModelRule, FlexibleSideContentGemModel &) {
    const auto progression = FindService<ILevelProgressionManager>();
    return progression && progression->Type() == WorldType::FLEXIBLE_SIDE_CONTENT;
}

// Side content begins when the row of results has come for which it waits.
class ScriptableStartFlexibleSideContentGemModelValidator final : public ScriptableStartGemModelValidator {
public:
    bool IsDataValid(const StartGemModelContext &context) override {
        const auto *model = dynamic_cast<const FlexibleSideContentGemModel *>(context.GemModel);
        if (!model)
            return false;
        try {
            model->CustomData();
        } catch (...) {
            CaughtExceptionLogger::Error<ScriptableStartFlexibleSideContentGemModelValidator>();
            return false;
        }
        return model->PrerequisiteComplete();
    }

    static void Describe(TypeDescription<ScriptableStartFlexibleSideContentGemModelValidator> type) {
        type.Base<ScriptableStartGemModelValidator>();
    }
};
DESCRIBED_TYPE(ScriptableStartFlexibleSideContentGemModelValidator,
               "Tarrowby.ScriptableStartFlexibleSideContentGemModelValidator")

}
