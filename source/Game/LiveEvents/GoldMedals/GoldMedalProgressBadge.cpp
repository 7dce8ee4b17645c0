/*
 * Restricts a progress badge to gold medal events, and to the moments when the player is about to
 * give up a level.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/LiveEvents/GoldMedals/IGoldMedalQuestModel.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// Shows the medal that a loss would cost.
class GoldMedalProgressBadge final : public BaseQuestProgressBadge {
public:
    using BaseQuestProgressBadge::CanShow;
    // The model must also be able to progress with a win. GoldMedalQuestModel says so only while
    // the state is Attempted, so a medal already won or lost isn't shown.
    bool CanShow(Norvex::IEventModel &model, int32_t context) override {
        const auto *progress = dynamic_cast<const IProgressEvent *>(&model);
        return (context == ProgressBadgeContext::DESPERATE_BUY || context == ProgressBadgeContext::QUIT_LEVEL) &&
               dynamic_cast<const IGoldMedalQuestModel *>(&model) && progress && progress->CanMakeProgressOnLevelWin();
    }

    static void Describe(TypeDescription<GoldMedalProgressBadge> type) { type.Base<BaseQuestProgressBadge>(); }
};
DESCRIBED_TYPE(GoldMedalProgressBadge, "Tarrowby.GoldMedalProgressBadge")

}
