/*
 * Holds two conditions for side content: whether its banner may show within a level, and whether a
 * waiting event may start. The first looks at the world the player is in, the second at the
 * event's own data and prerequisite.
 */
#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/SideContent/FlexibleSideContentGemModel.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"

namespace Tarrowby {

using namespace Norvex;

// The answer depends on the type of the current progression alone, not on the event being checked.
// Without a progression service the banner stays off.
RULE_VALIDATOR(FlexibleSideContentInLevelPopupBannerEnabledValidator, EventModelRule, FlexibleSideContentGemModel &) {
    const auto progression = FindService<ILevelProgressionManager>();
    return progression && progression->Type() == WorldType::FLEXIBLE_SIDE_CONTENT;
}

// Lets side content begin when the player has won or lost as many levels in a row as it waits for.
class ScriptableStartFlexibleSideContentGemModelValidator final : public ScriptableStartGemModelValidator {
public:
    bool IsDataValid(const StartGemModelContext &context) override {
        const auto *model = dynamic_cast<const FlexibleSideContentGemModel *>(context.GemModel);
        if (!model)
            return false;
        try {
            // Called only to see whether it throws; the result is dropped. A definition that can't
            // be read thus refuses the start before the prerequisite is asked.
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
