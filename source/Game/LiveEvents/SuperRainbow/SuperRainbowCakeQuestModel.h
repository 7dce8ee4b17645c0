#pragma once

#include "Game/EventKit/Level/BoardRemaps.h"
#include "Game/EventKit/Quests/BaseQuestTracking.h"
#include "Game/EventKit/Quests/BaseTBQuestModel.h"
#include "Game/LiveEvents/SuperRainbow/ISuperRainbowCakeQuestModel.h"
#include "Game/Player/AtStake.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/ILowTimeProvider.h"

namespace Tarrowby {

class SuperRainbowCakeQuestTracking;

// The Super Rainbow. Some wins open a portal: until a level is lost, rainbows are super rainbows, and each level may
// begin with free ones. The event may have no end.
class SuperRainbowCakeQuestModel final : public BaseTBQuestModel,
                                         public ISuperRainbowCakeQuestModel,
                                         public Norvex::ILowTimeProvider,
                                         public virtual Norvex::IPlayerFacingStateProvider {
public:
    // The tutorial that is completed once the event has been explained.
    static constexpr const char *FTUE = "FTUE_SUPER_RAINBOW_CAKE";

    void Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                    Norvex::QuestModelManager &questModelManager) override;
    void Activate() override;
    bool IsActive() const override { return CheckIsActive(true); }
    bool CanMakeProgressOnLevelWin() const override { return IsActive() && HasTimeLeft() && !IsPortalOpen(); }
    bool WillLoseProgressOnLoss() const override { return IsActive() && HasTimeLeft() && IsPortalOpen(); }
    bool IsOnLowTime() const override;
    Norvex::PlayerFacingStates CurrentState() const override;

    // --- Settings ---

    int32_t RequiredWins() const override { return ConfigData<int32_t>("requiredWins", 0); }
    bool AllowInSideContent() const { return ConfigData<bool>("allowInSideContent", false); }
    bool FreeCakeEnabled() const override { return ConfigData<bool>("freeSuperRainbowCakeEnabled", false); }
    int32_t FreeCakeCount() const { return ConfigData<int32_t>("freeSuperRainbowCakeCount", 1); }
    // Whether the event only gives free cakes, and leaves ordinary rainbows as they are.
    bool PregameFreeCakeOnly() const { return ConfigData<bool>("pregameFreeSuperRainbowCakeOnly", false); }
    bool IsTimed() const;
    bool IsEvergreen() const override { return !IsTimed(); }
    bool HasSeenFtue() const;

    // --- Saved state ---

    int32_t CurrentWins() const override { return GetStateData<int32_t>("currentWins", 0); }
    // Also opens or closes the portal.
    void SetCurrentWins(int32_t wins);
    // How often the portal has opened or closed.
    int32_t TrackingRunNumber() const { return GetStateData<int32_t>("trackingRunNumber", 0); }
    void SetTrackingRunNumber(int32_t number) { SetStateData("trackingRunNumber", number); }
    // Whether a level is being played with the open portal. If the game ends during the level, the next start closes
    // the portal.
    bool PendingPortalClose() const { return AtStake::Get<bool>(*this, "pendingPortalClose", false); }
    void SetPendingPortalClose(bool value) { AtStake::Settle(*this, "pendingPortalClose", value); }
    bool ShowUnlockPopupOnMapEntry() const { return GetStateData<bool>("pendingUnlockPopup", false); }
    void SetShowUnlockPopupOnMapEntry(bool value) { SetStateData("pendingUnlockPopup", value); }
    bool HasSeenPortalOpen() const { return GetStateData<bool>("hasSeenPortalOpen", false); }
    void SetHasSeenPortalOpen(bool value) { SetStateData("hasSeenPortalOpen", value); }
    bool HasSeenBadge() const { return GetStateData<bool>("hasSeenBadge", false); }
    void SetHasSeenBadge(bool value) { SetStateData("hasSeenBadge", value); }
    bool ExpirationTracked() const { return GetStateData<bool>("expirationTracked", false); }
    void SetExpirationTracked(bool value) { SetStateData("expirationTracked", value); }

    // --- Kept until the next start ---

    // The number of wins that a progress bar has shown last.
    int32_t PreviousWins() const { return previousWins; }
    // Whether the portal has closed without the player seeing it.
    bool ShowPortalClose() const { return showPortalClose; }
    bool NeedsToSeeEndBadge() const { return needsToSeeEndBadge; }

    bool HasTimeLeft() const { return !IsTimed() || TimeLeft() > 0; }
    bool CheckIsActive(bool checkWorldType) const;
    bool IsPortalOpen() const override { return CurrentWins() >= RequiredWins(); }
    bool IsPortalActive() const override { return IsActive() && HasTimeLeft() && IsPortalOpen(); }
    bool IsPortalActiveWorldAgnostic() const override {
        return CheckIsActive(false) && HasTimeLeft() && IsPortalOpen();
    }
    // Whether a level that begins now has super rainbows. The event may have ended since the card before the level has
    // promised them: such a level still has them, but none after a card has told that the event is over.
    bool IsPortalOpenForNewLevel() const { return IsActive() && IsPortalOpen(); }

    // --- For screens ---

    bool CanShowAfterEnding() const { return needsToSeeEndBadge && HasSeenFtue(); }
    bool CanShowPreLevelBadge() const { return IsActive(); }
    bool CanShowPortalPlayButtonEffect() const { return IsPortalActive(); }
    bool CanShowLossAversionPeril() const { return IsPortalActive(); }
    bool CanShowUnlockOnMapEntry() override { return IsPortalActive() && ShowUnlockPopupOnMapEntry(); }
    bool CanShowPortalCloseOnMapEntry() override { return CanMakeProgressOnLevelWin() && showPortalClose; }
    bool CanShowPortalCloseOnBadge() { return CanShowPortalCloseOnMapEntry(); }
    bool CanShowFtueOnPreLevelPopup() override;
    bool CanShowCakeDrop() const { return IsPortalOpenForNewLevel() && FreeCakeEnabled(); }

    void OnUnlockPopupShown() { SetShowUnlockPopupOnMapEntry(false); }
    void OnPortalClosePopupShown();
    void OnPortalCloseShown() { showPortalClose = false; }
    void OnPortalOpenShown() { SetHasSeenPortalOpen(true); }
    void OnBadgeShown();
    void OnEndBadgeShown() { needsToSeeEndBadge = false; }
    void OnProgressBarShown() { previousWins = CurrentWins(); }
    void OnInboxMessageGrantPortalOpen() override { SetCurrentWins(std::max(CurrentWins(), RequiredWins())); }
    void TryTrackExpiration() override;

    // --- For testers ---

    void DebugSetNeedsToSeeEndBadge(bool value) { needsToSeeEndBadge = value; }
    void DebugSetCurrentWins(int32_t wins) { SetCurrentWins(wins); }
    void DebugResetQuest();

    static void Describe(TypeDescription<SuperRainbowCakeQuestModel> type);

protected:
    void AddEventListeners() override;
    void RemoveEventListeners() override;

private:
    SuperRainbowCakeQuestTracking *Tracking() const { return GetComponent<SuperRainbowCakeQuestTracking>(); }
    void ResetQuestData();
    void OnStateChanged(const gs::quest::QuestEventArgs &event);
    void OnLevelLoad();
    void OnLevelPreWin();
    void OnLevelLost();

    int32_t previousWins = 0;
    bool showPortalClose = false;
    bool needsToSeeEndBadge = false;
    std::optional<BoardRemaps> remaps;
};

// Reports the wins to analytics, under a new sub-event id whenever the event's portal opens or closes.
class SuperRainbowCakeQuestTracking final : public BaseQuestTracking {
public:
    // Reports unchanged progress, too.
    void ForceTrackProgress(Norvex::IEventModel &model) { SendTaskProgressEvent(model, GetCompletionRate(model)); }

    std::string GetEventId(Norvex::IEventModel &model) const override { return model.Id(); }
    std::string GetSubEventId(Norvex::IEventModel &model) const override;
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<SuperRainbowCakeQuestTracking> type);

protected:
    void TrackProgress(Norvex::IEventModel &model) override;
};

}
