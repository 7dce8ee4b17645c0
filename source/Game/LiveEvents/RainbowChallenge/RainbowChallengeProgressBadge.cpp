/*
 * Decides in which contexts the challenge's progress badge may appear, going first by the world
 * that the player's level manager reports and then by the context.
 */
#include "Game/EventKit/Badges/EventProgressBadges.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// The challenge's progress badge. Only shown in the rainbow run, which follows the main map's last level.
class RainbowChallengeProgressBadge final : public BaseEventProgressBadge {
public:
    using BaseEventProgressBadge::CanShow;
    bool CanShow(Norvex::IEventModel &model, int32_t context) override {
        const Norvex::ServiceRef<User> user;
        // Without a user or a level manager the badge stays hidden, as it does in another world.
        const auto *levels = user ? user->GetComponent<ILevelProgressionManager>() : nullptr;
        if (!levels || levels->Type() != WorldType::RAINBOW_RUN)
            return false;
        // For these two contexts LevelAttempted alone decides, and the base class isn't asked.
        if (context == ProgressBadgeContext::DESPERATE_BUY || context == ProgressBadgeContext::QUIT_LEVEL)
            return levels->LevelAttempted();
        return BaseEventProgressBadge::CanShow(model, context);
    }

    static void Describe(TypeDescription<RainbowChallengeProgressBadge> type) { type.Base<BaseEventProgressBadge>(); }

protected:
    // The slider before a game follows the same condition as the progress after a win.
    bool CanShowContextPreGameSlider(Norvex::IEventModel &model) override { return CanShowWinProgress(model); }
};
DESCRIBED_TYPE(RainbowChallengeProgressBadge, "Tarrowby.RainbowChallengeProgressBadge")

}
