/*
 * Puts the current level's leagues score on an achievement badge. CanShow and Initialize both take
 * the number from PointsOf, so the badge is offered and filled by the same rule.
 */
#include "Game/Achievements/AchievementProgressBadge.h"
#include "Game/Leagues/LeaguesModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The points that the player's team gets for this level. Shown after a win, and where the player may lose them.
class LeaguesV2ProgressBadge final : public BaseAchievementProgressBadge {
public:
    using BaseAchievementProgressBadge::CanShow;
    bool CanShow(IAchievementModel &model, int32_t context) override {
        return (context == ProgressBadgeContext::ACHIEVEMENTS || context == ProgressBadgeContext::DESPERATE_BUY ||
                context == ProgressBadgeContext::QUIT_LEVEL) &&
               BaseAchievementProgressBadge::CanShow(model, context) && PointsOf(model) > 0;
    }
    using BaseAchievementProgressBadge::Initialize;
    void Initialize(IAchievementModel &model, int32_t context) override {
        BaseAchievementProgressBadge::Initialize(model, context);
        const int32_t points = PointsOf(model);
        // At 0 points the label's object is switched off, so no "0" is seen if Initialize runs
        // without CanShow's check.
        count->Host()->SetActive(points > 0);
        count->SetText(ToText(points));
    }

    static void Describe(TypeDescription<LeaguesV2ProgressBadge> type) {
        type.Base<BaseAchievementProgressBadge>().Fields<&LeaguesV2ProgressBadge::count>();
    }

private:
    // A model of another kind and leagues that can't be entered both count as 0 points, which
    // CanShow refuses.
    static int32_t PointsOf(const IAchievementModel &model) {
        const auto *leagues = dynamic_cast<const LeaguesModel *>(&model);
        return leagues && leagues->CanEnter() ? leagues->GetScoreForCurrentLevel() : 0;
    }

    Ref<Label> count;
};
DESCRIBED_TYPE(LeaguesV2ProgressBadge, "Tarrowby.LeaguesV2ProgressBadge")

}
