#pragma once

#include "Game/Achievements/BaseAchievementTracking.h"

namespace Tarrowby {

// Tells analytics how the player's team fares in the leagues: its points, and its rank once the standings have been
// shown.
class TeamLeaguesTracking final : public BaseAchievementTracking {
public:
    static constexpr std::string_view GetEndTaskId = "end";
    static constexpr std::string_view GetPromotedTaskId = "promoted";
    static constexpr std::string_view GetDemotedTaskId = "demoted";
    static constexpr std::string_view GetMaintainTaskId = "maintain";

    void TrackStart(IAchievementModel &model) override;
    int32_t GetCompletionRate(const IAchievementModel &model) const override;
    std::string GetEventId(const IAchievementModel &model) const override;
    std::optional<std::string> GetSubEventId(const IAchievementModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(const IAchievementModel &model) const override;
    std::map<std::string, std::string> GetData(const IAchievementModel &model) const override;

    // These two report the past season, and only for a team that had a rank in it.
    virtual int32_t GetPreviousSeasonQuantity(const IAchievementModel &model) const;
    virtual void TrackEndSeasonProgress(const IAchievementModel &model) const;
    // motion is 1 for a promotion and -1 for a demotion. For any other value, the team stays in its tier.
    void TrackMotionProgress(const IAchievementModel &model, int32_t motion) const;
    void TrackPromotedProgress(const IAchievementModel &model) const { TrackMotionProgress(model, 1); }
    void TrackDemotedProgress(const IAchievementModel &model) const { TrackMotionProgress(model, -1); }
    void TrackMaintainProgress(const IAchievementModel &model) const { TrackMotionProgress(model, 0); }

    static void Describe(TypeDescription<TeamLeaguesTracking> type);

private:
    void TrackPastSeason(const IAchievementModel &model, std::string_view taskId) const;
};

}
