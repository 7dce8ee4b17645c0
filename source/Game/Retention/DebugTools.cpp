/*
 * Builds a debug page that shows and changes the state of a lapsed user's gifts. The model is
 * looked up anew at each use, and the controls are usable only while it is found.
 */
#include "Game/Retention/LapsedUserAchievementModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Tarrowby {

CANVAS_TOOL(LapsedUserDebugWidget) {
    using Gifts = LapsedUserAchievementModel;
    const auto hasGifts = [] { return FindFeature<Gifts>() != nullptr; };
    page.Text([=] { return hasGifts() ? "Lapsed User" : "Lapsed User (model unavailable)"; });
    page.Number(
        "Gifts earned",
        [] {
            const Gifts *gifts = FindFeature<Gifts>();
            // -1 tells a missing model apart from a model with 0 gifts earned.
            return gifts ? gifts->RewardsEarned() : -1;
        },
        [](int32_t count) {
            Gifts *gifts = FindFeature<Gifts>();
            // The count may equal the number of gifts: with 7 gifts, 7 is accepted and 8 refused.
            if (!gifts || count > gifts->NumRewards())
                return false;
            gifts->SetRewardsEarned(count);
            return true;
        },
        {.from = 0, .usable = hasGifts});
    const auto gifts = page.First<Gifts>();
    gifts.Button("Force Start", &Gifts::ForceStart, {.usable = hasGifts, .then = AfterEdit::Refresh});
    gifts.Button("Last gift yesterday", &Gifts::SetLastRewardEarnedToYesterday, {.usable = hasGifts});
    gifts.Button("Next gift in 1 min", &Gifts::SetNextGiftTo1MinFromNow, {.usable = hasGifts});
}

}
