#pragma once

#include "Game/EventKit/Gem/ConfiguredGemModel.h"

namespace Tarrowby {

struct BaseProgressCoordinatorDataContext;

// The base of most families of user events.
class AbstractGemModel : public ConfiguredGemModel {
public:
    static constexpr std::string_view ROUNDS_AT_START = "roundsAtStart";

    void Initialize(UserEvent userEvent) override;
    void Activate() override { SetRoundsAtStart(TotalRoundsPlayed()); }

    bool IsActive() const override { return IsRunning() && FeatureServiceReady(); }
    int32_t MapBadgePriority() const override { return 0; }
    int32_t WelcomeScreenPriority() const override { return 0; }

    bool HasClaimedReward() const;
    // For events whose final prize the player claims: once it has been shown to him, the event is over, and goes.
    void EndOnceShown();

    int32_t RoundsAtStart() const { return GetStateData<int32_t>(ROUNDS_AT_START, 0); }
    void SetRoundsAtStart(int32_t value) { SetStateData(ROUNDS_AT_START, value); }
    int32_t RoundsSinceStart() const override { return std::max(0, TotalRoundsPlayed() - RoundsAtStart()); }

    static void Describe(TypeDescription<AbstractGemModel> type);

protected:
    // Tells the servers, and then has the list of models follow. If that fails, the log has this text.
    void MoveTo(GemUserEventState state, std::string_view failure);
    // What the coordinator of this id is given. Streaks are kept in the event's state.
    virtual std::unique_ptr<BaseProgressCoordinatorDataContext>
    CreateProgressCoordinatorDataContext(std::string_view coordinatorId, const Dictionary &data);
};

}
