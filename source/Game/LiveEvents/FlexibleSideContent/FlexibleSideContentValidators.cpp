/*
 * Passes a rule only while the player's level progression is of type FLEXIBLE_SIDE_CONTENT;
 * without a progression manager it fails.
 */
#include "Game/LiveEvents/EventValidators.h"
#include "Game/LiveEvents/FlexibleSideContent/IFlexibleSideContentGemModel.h"
#include "Game/Player/LevelProgression.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(FlexibleSideContentInLevelPopupBannerEnabledValidator, EventModelRule, IFlexibleSideContentGemModel &) {
    const auto progression = FindService<ILevelProgressionManager>();
    return progression && progression->Type() == WorldType::FLEXIBLE_SIDE_CONTENT;
}

}
