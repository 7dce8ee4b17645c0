/*
 * Turns a run's score, its record and the number of weeks a record counts into the values that are
 * sent to analytics. Each method casts the general model to the run's interface, and falls back to
 * 0 or to no id if the cast fails.
 */
#include "Game/Achievements/BaseAchievementTracking.h"
#include "Game/RainbowRun/IRainbowRunTrackerModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

// Tells analytics how a rainbow run compares with the best one.
class RainbowRunTrackerTracking final : public BaseAchievementTracking {
public:
    // The end of a name such as "4_Weeks", which stands for the best run of the last four weeks.
    static constexpr std::string_view X_WEEKS = "_Weeks";
    // A plain C string, since GetSubEventId mixes it with a std::string in one conditional, and a
    // string_view wouldn't convert by itself.
    static constexpr const char *ALL_TIME = "AllTime";

    int32_t GetRequiredQuantity(const IAchievementModel &model) const override {
        const auto *run = dynamic_cast<const IRainbowRunTrackerModel *>(&model);
        return run ? run->CurrentHighScore() : 0;
    }
    int32_t GetCompletionRate(const IAchievementModel &model) const override {
        const auto *run = dynamic_cast<const IRainbowRunTrackerModel *>(&model);
        if (!run)
            return 0;
        const int32_t best = run->CurrentHighScore();
        // The check for 0 also keeps the division from failing. A score of 6 against a best of 8
        // gives 75, 2 against 3 gives 66, and 9 against 8 stays at 100.
        return best == 0 || run->CurrentScore() > best ? 100
                                                       : int32_t(float(run->CurrentScore()) / float(best) * 100.f);
    }
    std::optional<std::string> GetSubEventId(const IAchievementModel &model) const override {
        const auto *run = dynamic_cast<const IRainbowRunTrackerModel *>(&model);
        if (!run)
            return std::nullopt;
        return run->WeeksForHighScore() == 0 ? ALL_TIME : Format("{0}{1}", run->WeeksForHighScore(), X_WEEKS);
    }

    static void Describe(TypeDescription<RainbowRunTrackerTracking> type) { type.Base<BaseAchievementTracking>(); }
};
DESCRIBED_TYPE(RainbowRunTrackerTracking, "Tarrowby.RainbowRunTrackerTracking")

}
