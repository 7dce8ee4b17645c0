#pragma once

#include "Game/EventKit/Gem/ConfiguredGemModel.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

// The base of the older families of user events. It counts scores and claims the rewards that they have won. When the
// event has ended or all rewards are won, it closes the event in steps:
//
//     in progress   claims what is won; if there is nothing, completes the event
//     completed     claims what is left, and has the events fetched again
class LegacyGemModel : public ConfiguredGemModel,
                       public virtual IProgressEvent,
                       public virtual Norvex::ILegacyGemModel {
public:
    using CollectPendingRewardSuccessCallback = Delegate<void(const std::vector<std::string> &rewardIds)>;

    static constexpr std::string_view MAP_BADGE_PRIORITY = "mapBadgePriority";
    static constexpr std::string_view WELCOME_SCREEN_PRIORITY = "welcomeScreenPriority";

    void Initialize(UserEvent userEvent) override;
    void Activate() override;
    void Refresh() override;
    void Dispose() override;

    bool IsActive() const override { return IsRunning() && TimeLeft() > 0; }
    std::string UserEventClassName() const override;
    int32_t MapBadgePriority() const override { return ConfigData<int32_t>(MAP_BADGE_PRIORITY, Priority()); }
    int32_t WelcomeScreenPriority() const override { return ConfigData<int32_t>(WELCOME_SCREEN_PRIORITY, Priority()); }

    // --- Progress, and how much of it the player has seen ---

    // From 0 to 1.
    virtual float Progress() const { return 0; }
    bool HasProgressed() const override { return previouslyCompleted || Progress() > lastProgress; }
    bool MilestoneReached() const override { return milestoneReached; }
    virtual void SetMilestoneReached(bool value) { milestoneReached = value; }
    void RefreshLastProgress() override;
    float LastProgress() const { return lastProgress; }
    // Subclasses set these flags; RefreshLastProgress clears them.
    bool PreviouslyCompleted() const { return previouslyCompleted; }
    void SetPreviouslyCompleted(bool value) { previouslyCompleted = value; }
    bool PreviouslyExpired() const { return previouslyExpired; }
    void SetPreviouslyExpired(bool value) { previouslyExpired = value; }

    bool CanMakeProgressOnLevelWin() const override { return IsActive(); }
    bool WillLoseProgressOnLoss() const override { return CanMakeProgressOnLevelWin(); }

    // How many rounds the player had played before the event began.
    virtual int32_t StartingRound() const = 0;
    virtual void SetStartingRound(int32_t value) = 0;

    // --- Requests to the servers ---

    // 0 for a score that doesn't exist yet.
    int32_t RawScore(std::string_view scoreName) const;
    virtual void IncrementScore(int32_t delta, const std::string &scoreName, Action success = {}, Action fail = {});
    std::vector<std::string> RewardsIdsToClaim() const;
    // Claims all won rewards. Fails within the call if there are none.
    void CollectPendingReward(CollectPendingRewardSuccessCallback success = {}, Action fail = {});
    // Sends the user event as it is. The answer does not replace it.
    void UpdateUserEvent(Action success = {}, Action fail = {});

    static void Describe(TypeDescription<LegacyGemModel> type);

protected:
    // Called within Initialize. Subclasses call their base class's first.
    virtual void InitializeServices() {}
    void InitializeComponents() override;
    virtual void AddEventListeners() {}
    // Called when the model is removed.
    virtual void RemoveEventListeners() { handlers.Remove(); }

    virtual void CleanupInProgressState();
    virtual void CleanupCompletedState();
    virtual void OnComplete();
    virtual void OnActivate();
    virtual void TrackActivation();

    // The handlers of the model and its subclasses. They are removed together with the model.
    Norvex::BusHandlers handlers;

private:
    void ClaimPendingRewards(Action success);
    void TrackProgress();

    float lastProgress = 0;
    bool milestoneReached = false;
    bool previouslyCompleted = false;
    bool previouslyExpired = false;
};

}
