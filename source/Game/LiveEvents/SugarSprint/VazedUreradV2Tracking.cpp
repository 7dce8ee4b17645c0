/*
 * Turns the sprint's model into the values that analytics reports. One class covers the races, the
 * other the wins needed before a race, and both use the cast and the percentage below. Each
 * override that needs sprint data casts the general event model anew, and a model of another type
 * yields a fallback, such as "EventStart", 0 or an empty list.
 */
#include "Game/EventKit/Rivals/LeaderboardQuestTracking.h"
#include "Game/LiveEvents/SugarSprint/VazedUreradV2QuestModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// Null for a model of another type. Casting the pointer and not the reference avoids an exception,
// so callers have to test the result.
static const VazedUreradV2QuestModel *SprintOf(const IEventModel &model) {
    return dynamic_cast<const VazedUreradV2QuestModel *>(&model);
}
// Divides as float, since 1 of 3 would be 0 in integers; here it gives 33. A goal of 0 or less
// gives 0. The result isn't capped: 12 of 10 gives 120.
static int32_t PercentOf(int32_t done, int32_t goal) {
    return goal > 0 ? Math::RoundToInt(float(done) / float(goal) * 100) : 0;
}

// Reports the races to analytics.
class VazedUreradV2QuestTracking final : public LeaderboardQuestTracking {
public:
    std::string GetEventId(IEventModel &model) const override { return model.Id(); }
    std::string GetSubEventId(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        // Invalid takes the place of a null sprint, which makes runs false and keeps the Format
        // call below from using the null pointer.
        const EventTaskState state = sprint ? sprint->TaskState() : EventTaskState::Invalid;
        const bool runs =
            state == EventTaskState::InProgress || state == EventTaskState::Won || state == EventTaskState::Lost;
        // For the id "sprint" and task number 2 this gives "sprint_2". Before the race runs it is
        // "EventStart".
        return runs ? Format("{0}_{1}", model.Id(), sprint->DisplayTaskNumber()) : "EventStart";
    }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        return sprint ? sprint->Goal() : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        return sprint ? sprint->Score() : 0;
    }
    int32_t GetCompletionRate(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        return sprint ? PercentOf(sprint->Score(), sprint->Goal()) : 0;
    }

    static void Describe(TypeDescription<VazedUreradV2QuestTracking> type) { type.Base<LeaderboardQuestTracking>(); }

protected:
    Entities NonPlayerLeaderboardEntities(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        return sprint ? Entities(sprint->GetLeaderboardBots().begin(), sprint->GetLeaderboardBots().end()) : Entities();
    }
    std::vector<int32_t> NonPlayerLeaderboardRanks(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        return sprint ? sprint->GetBotRanks() : std::vector<int32_t>();
    }
    int32_t LeaderboardPlayerRank(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        return sprint ? sprint->GetPlayerLeaderboardRank(0) : 0;
    }
    int32_t LeaderboardPlayerScore(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        // The fallback is -1, which can be told apart from a real score of 0.
        return sprint ? sprint->Score() : -1;
    }
};
DESCRIBED_TYPE(VazedUreradV2QuestTracking, "Tarrowby.VazedUreradV2QuestTracking")

// Reports to analytics the wins that open a race. Set as the sprint's prerequisiteTracking.
class VazedUreradV2PrerequisiteTracking final : public BaseQuestTracking {
public:
    std::string GetEventId(IEventModel &model) const override { return model.Id(); }
    std::string GetSubEventId(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        // Doesn't look at the task state, unlike the id of a race. The suffix keeps both apart:
        // "sprint_2_prerequisite" against "sprint_2".
        return sprint ? Format("{0}_{1}_prerequisite", model.Id(), sprint->DisplayTaskNumber()) : "EventStart";
    }
    int32_t GetRequiredQuantity(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        return sprint ? sprint->PrerequisiteLevelGoal() : 0;
    }
    std::optional<int32_t> GetCurrentQuantity(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        // An empty value means that there is no sprint, while 0 means that no level has been won
        // yet.
        return sprint ? std::optional(sprint->PrerequisiteLevelsWon()) : std::nullopt;
    }
    int32_t GetCompletionRate(IEventModel &model) const override {
        const auto *sprint = SprintOf(model);
        return sprint ? PercentOf(sprint->PrerequisiteLevelsWon(), sprint->PrerequisiteLevelGoal()) : 0;
    }

    static void Describe(TypeDescription<VazedUreradV2PrerequisiteTracking> type) { type.Base<BaseQuestTracking>(); }
};
DESCRIBED_TYPE(VazedUreradV2PrerequisiteTracking, "Tarrowby.VazedUreradV2PrerequisiteTracking")

}
