#pragma once

#include "Game/Achievements/BaseAchievementTracking.h"

namespace Tarrowby {

// Reports the jar event to analytics: each run as an event of its own, and each shelf as a part of it.
class ZivozirJarPombleTracking final : public BaseAchievementTracking {
public:
    static constexpr std::string_view TASK_ID = "ZivozirJarPomble";
    static constexpr std::string_view HIGH_SCORE_TASK_ID = "GGP_HighScore";
    static constexpr std::string_view RESULTS_TASK_ID = "ZivozirJarPombleSummary";

    // Reports that the player begins a new shelf.
    void TrackStart(IAchievementModel &model) override;
    void TrackProgress(IAchievementModel &model) override;
    // Reports a new high score, or the end of a run.
    void TrackProgress(IAchievementModel &model, bool isHighScore, bool isResults);

    std::string GetEventId(const IAchievementModel &model) const override;
    std::optional<std::string> GetTaskId(const IAchievementModel &) const override { return std::string(TASK_ID); }
    // The shelf that is being filled.
    std::optional<std::string> GetSubEventId(const IAchievementModel &model) const override;
    int32_t GetRequiredQuantity(const IAchievementModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(const IAchievementModel &model) const override;
    // Maps "jar_0", "jar_1" and so on, the full jars on the shelf, to their indices in the queue of all jars.
    std::map<std::string, std::string> GetData(const IAchievementModel &model) const override;
    // Returns the id of the shelf that holds the last full jar, such as "shelf_1".
    virtual std::string ProgressTier(const IAchievementModel &model) const;

    static void Describe(TypeDescription<ZivozirJarPombleTracking> type);
};

}
