/*
 * Shows the leagues' points as a number on an achievement badge. CanShow judges the model it is
 * given, whereas Refresh takes its number from Points, which looks up the leagues' model itself
 * and chooses by context: the current level's score in the pre-game slider, the progress so far
 * among the achievements.
 */
#include "Game/Achievements/AchievementProgressBadge.h"
#include "Game/Leagues/LeaguesModel.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The points for the player's team that a win brings, or has brought.
class LeaguesV2EventProgressBadge final : public BaseAchievementProgressBadge {
public:
    using BaseAchievementProgressBadge::CanShow;
    // The level's score must be above 0 in both contexts, even among the achievements, where the
    // number shown is CurrentProgress.
    bool CanShow(IAchievementModel &model, int32_t context) override {
        const auto *leagues = dynamic_cast<const LeaguesModel *>(&model);
        return leagues && leagues->CanEnter() &&
               (context == ProgressBadgeContext::ACHIEVEMENTS || context == ProgressBadgeContext::PREGAME_SLIDER) &&
               BaseAchievementProgressBadge::CanShow(model, context) && leagues->GetScoreForCurrentLevel() > 0;
    }
    using BaseAchievementProgressBadge::Initialize;
    void Initialize(IAchievementModel &model, int32_t context) override {
        BaseAchievementProgressBadge::Initialize(model, context);
        // Refresh reads Context(), so it comes after the base's Initialize, which is given the
        // context.
        Refresh();
    }
    void Refresh() override { progressCountText->SetText(ToText(Points())); }

    static void Describe(TypeDescription<LeaguesV2EventProgressBadge> type) {
        type.Base<BaseAchievementProgressBadge>().Fields<&LeaguesV2EventProgressBadge::progressCountText>();
    }

protected:
    bool CanShowContextPreGameSlider(IAchievementModel &model) override { return CanShowWinProgress(model); }
    bool CanShowLoseProgress(IAchievementModel &) override { return false; }

private:
    // Without a leagues' model, or in another context, the number is 0.
    int32_t Points() const {
        const auto *leagues = FindFirstAchievement<LeaguesModel>();
        if (!leagues)
            return 0;
        if (Context() == ProgressBadgeContext::PREGAME_SLIDER)
            return leagues->GetScoreForCurrentLevel();
        return Context() == ProgressBadgeContext::ACHIEVEMENTS ? leagues->CurrentProgress() : 0;
    }

    Ref<Label> progressCountText;
};
DESCRIBED_TYPE(LeaguesV2EventProgressBadge, "Tarrowby.LeaguesV2EventProgressBadge")

}
