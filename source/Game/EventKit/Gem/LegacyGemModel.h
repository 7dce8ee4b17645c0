#pragma once

#include "Game/EventKit/Gem/ConfiguredGemModel.h"

#include "Engine/Services/BusHandlers.h"

namespace Tarrowby {

// The base of the older families of user events. It counts scores, claims what they have won, and cleans the event up
// once that has ended or all is won:
//
//     in progress, over or all won   what is won is claimed; without any, the event is completed
//     completed                      what is left is claimed, and the events are fetched anew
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

    // --- How far it has come, and what of that the player has seen ---

    // From 0 to 1.
    virtual float Progress() const { return 0; }
    bool HasProgressed() const override { return previouslyCompleted || Progress() > lastProgress; }
    bool MilestoneReached() const override { return milestoneReached; }
    virtual void SetMilestoneReached(bool value) { milestoneReached = value; }
    void RefreshLastProgress() override;
    float LastProgress() const { return lastProgress; }
    // For derived events to set; a refresh clears them.
    bool PreviouslyCompleted() const { return previouslyCompleted; }
    void SetPreviouslyCompleted(bool value) { previouslyCompleted = value; }
    bool PreviouslyExpired() const { return previouslyExpired; }
    void SetPreviouslyExpired(bool value) { previouslyExpired = value; }

    bool CanMakeProgressOnLevelWin() const override { return IsActive(); }
    bool WillLoseProgressOnLoss() const override { return CanMakeProgressOnLevelWin(); }

    // Of the player, when the event began.
    virtual int32_t StartingRound() const = 0;
    virtual void SetStartingRound(int32_t value) = 0;

    // --- What the servers are told ---

    // 0 for one that has none yet.
    int32_t RawScore(std::string_view scoreName) const;
    virtual void IncrementScore(int32_t delta, const std::string &scoreName, Action success = {}, Action fail = {});
    // Won, and not claimed yet.
    std::vector<std::string> RewardsIdsToClaim() const;
    // Claims all of these. Without any it fails within the call.
    void CollectPendingReward(CollectPendingRewardSuccessCallback success = {}, Action fail = {});
    // Sends the user event as it is. The answer does not replace it.
    void UpdateUserEvent(Action success = {}, Action fail = {});

    static void Describe(TypeDescription<LegacyGemModel> type);

protected:
    // Within Initialize. Derived classes call their base's first.
    virtual void InitializeServices() {}
    void InitializeComponents() override;
    virtual void AddEventListeners() {}
    // When the model is removed.
    virtual void RemoveEventListeners() { handlers.Remove(); }

    virtual void CleanupInProgressState();
    virtual void CleanupCompletedState();
    virtual void OnComplete();
    virtual void OnActivate();
    virtual void TrackActivation();

    // Also those that derived classes add in AddEventListeners: they need not remove them.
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
