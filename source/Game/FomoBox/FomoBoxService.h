#pragma once

#include "Game/Configuration/Economy/FomoBox.h"
#include "Game/FomoBox/IFomoBoxService.h"
#include "Game/UI/Binding/ModelBindableObjectManager.h"

#include "Engine/Assets/FeatureService.h"
#include "Engine/Rewards/RewardSource.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Utilities/Priority.h"

namespace MatchGame {
struct LevelLoadComplete;
}

namespace Tarrowby {

class ExplosiveBlockLiveCollectProgressCoordinator;
class FomoBoxConfig;
class FomoBoxData;

class FomoBoxServiceConfig final : public DataAsset {
public:
    static void Describe(TypeDescription<FomoBoxServiceConfig> type);

    // Counts the pieces that a move breaks. Used by this service alone.
    Ref<ExplosiveBlockLiveCollectProgressCoordinator> progressCoordinator;
    // What is shown above the map's play button, and beside the board.
    WeakReference HudTrackerWeakRef;
    WeakReference InLevelMeterWeakRef;
};

// The boxes that a player earns by breaking many pieces in one move, and that open after some time or for coins. Only
// one box at a time runs its timer.
//
// Each level has at most one box to earn, its potential box. Once earned, it goes into the inventory when the level is
// won, or at once if KeepNewBoxOnLevelLoss is set. There it keeps its InstanceId, but its index falls when an earlier
// box is opened.
class FomoBoxService final : public Target,
                             public IFomoBoxService,
                             public IModelBindableObjectSupplier,
                             public Norvex::IPriority {
public:
    static constexpr int32_t MAX_OWNED_BOXES = 5;
    static constexpr std::string_view ANALYTICS_ID = "FOMOBox";
    static constexpr std::string_view FEATURE_NAME = "FomoBox";
    // The names under which the player's state records that he has seen the guides.
    static constexpr std::string_view IN_LEVEL_FTUE_NAME = "fomoBoxInLevel";
    static constexpr std::string_view POPUP_FTUE_NAME = "fomoBoxPopup";

    class FomoBoxRewardContext final : public Norvex::IRewardSource {
    public:
        explicit FomoBoxRewardContext(const FomoBox &box);

        std::optional<std::string> Id() const override { return id; }
        std::optional<std::string> DisplayName() const override { return "Timed Gift Box"; }
        std::string Context() const override { return std::string(Norvex::RewardConstants::Context::FREE); }

    private:
        std::string id;
    };
    using RewardSource = std::shared_ptr<Norvex::IRewardSource>;

    explicit FomoBoxService(const FomoBoxServiceConfig &serviceConfig);
    ~FomoBoxService() override { EndLife(); }
    static void Describe(TypeDescription<FomoBoxService> type);

    int32_t Priority() const override;
    int32_t MapBadgePriority() const override { return Priority(); }
    int32_t PopupPriority() const override { return Priority(); }
    int32_t WelcomeScreenPriority() const override { return Priority(); }
    std::string Id() const override { return "FomoBoxService"; }
    std::optional<WeakReference> TryGetModelBindableObjectWeakRef(const ModelBindableObjectManager &manager) override;

    // --- Availability ---

    bool Enabled() const override;
    // False while the player is in the world of an event.
    bool EnabledInWorld() const;
    bool AllowInSideContent() const { return false; }
    // Whether the content has been downloaded; if not, starts the download.
    bool FeatureServiceReady() const;
    bool HasBoxes() const { return OwnedCount() > 0; }
    bool CanEarnNewBoxes() const;
    bool CanFitNewBoxInInventory() const override { return OwnedCount() < MAX_OWNED_BOXES; }
    bool CanObtainNewBoxes() const { return CanEarnNewBoxes() && CanFitNewBoxInInventory(); }
    // Whether the device's clock agrees with the backend's, as far as the game can tell.
    bool IsClockValid() const;

    // --- The inventory. Pointers to boxes are good until the next change ---

    std::vector<const FomoBox *> OwnedBoxes() const override;
    int32_t MaxOwnedBoxes() const { return MAX_OWNED_BOXES; }
    // Null for an index without a box.
    const FomoBox *GetBoxAtIndex(int32_t boxIndex) const;
    const FomoBox *CurrentBox() const override { return GetBoxAtIndex(CurrentBoxIndex()); }
    int32_t CurrentBoxIndex() const override;
    int32_t FtueBoxIndex() const;
    int32_t LifetimeOwnedBoxes() const;
    int32_t LastObtainedBoxLevel() const;
    // How many levels in a row have earned a box. Levels in a row without one are counted as a negative number.
    int32_t CurrentBoxStreak() const;
    // In seconds; 0 without a running box.
    int64_t CurrentBoxTimeLeft() const;
    bool CanCurrentBoxBeOpened() const { return CurrentBox() && CurrentBoxTimeLeft() < 1; }

    // --- Prices, in coins ---

    int32_t GetOpenCostForBoxTime(int64_t seconds) const;
    // For the running box, the price of the time that is left; for any other, of all its time.
    int32_t GetOpenCostForBoxIndex(int32_t boxIndex) const;
    int32_t GetFullOpenCostForBox(const FomoBox *box) const;
    int32_t CurrentBoxOpenCost() const { return GetOpenCostForBoxIndex(CurrentBoxIndex()); }

    // --- Actions of the player. Parameters tell why one was refused; the guide's box needs no clock and no coins ---

    bool TryStartBoxTimer(int32_t boxIndex, bool &clockCheckFailed, bool &offline);
    bool TryOpenCurrentBox(RewardSource &rewardSource, bool &clockCheckFailed, bool &offline);
    bool TryPayToOpenBox(int32_t boxIndex, RewardSource &rewardSource, int32_t &coinsNeeded, bool &clockCheckFailed,
                         bool &offline);
    // Called by the view of the running box when its time is over.
    void OnBoxTimerEnd();

    // --- Box of the level ---

    const FomoBox *PotentialBox() const override { return potentialBox ? &*potentialBox : nullptr; }
    int32_t PotentialBoxMinBrokenPieces() const override { return potentialBoxMinBrokenPieces; }
    // The number of pieces that one move must break to earn the current level's box.
    int32_t GetPotentialBoxMinBrokenPieces() const {
        return CalculateMinBrokenPiecesForMoveCount(GetLevelMoveCount(false), false);
    }
    bool PotentialBoxEarned() const { return level.earned; }
    bool PotentialBoxObtained() const override { return level.obtained; }
    bool InLevelFillShown() const { return level.fillShown; }
    void OnInLevelFillShown() override { level.fillShown = true; }

    // --- Guides ---

    bool CanShowInLevelFTUE() const override;
    void OnInLevelFTUEStarted() override { inLevelFtuePlaying = true; }
    void OnInLevelFTUECompleted() override;
    void OnInLevelFTUEQuit() override { inLevelFtuePlaying = false; }
    bool CanShowPopupFTUE() const;
    void OnPopupFTUEStarted() { popupFtuePlaying = true; }
    void OnPopupFtueQuit() { popupFtuePlaying = false; }
    void OnPopupFTUECompleted();

    // --- Popups that come by themselves ---

    bool CanSurfaceMainPopupPostWin() override;
    bool CanSurfaceMainPopupPostLose() override;
    bool CanSurfaceStartPopupInMapIdle() override;
    void MarkStartPopupSeen();

    // --- Reminders and analytics ---

    double ChooseNotificationDelay() const override;
    int64_t RemainingChooseNotificationCooldownSeconds() const;
    bool CanQueueChooseNotification() override;
    double ReadyNotificationDelay() const override { return double(CurrentBoxTimeLeft()); }
    bool CanQueueReadyNotification() const override { return Enabled() && CurrentBoxTimeLeft() > 0; }
    Dictionary GetRoundEndTrackingData() const override;

    // --- For developers ---

    void DebugRemoveAllBoxes();
    void DebugGenerateAndObtainNewBox();
    // Adds one box for each picture that boxes can have, as many as fit.
    void DebugGenerateAndObtainAllBoxAssets();
    void DebugRemoveOwnedBox(int32_t boxIndex);
    void DebugEndCurrentBoxTimer();
    bool DebugStartPopupSeen() const;
    void SetDebugStartPopupSeen(bool seen);
    bool DebugInLevelFtueSeen() const { return HasCompleted(IN_LEVEL_FTUE_NAME); }
    void SetDebugInLevelFtueSeen(bool seen) { SetCompleted(IN_LEVEL_FTUE_NAME, seen); }
    bool DebugPopupFtueSeen() const { return HasCompleted(POPUP_FTUE_NAME); }
    // Marks the popup's guide as seen or unseen. An unseen guide explains one of the boxes: the first one if
    // FtueBoxIndex() is -1.
    void SetDebugPopupFtueSeen(bool seen);
    void DebugSetFtueBoxIndex(int32_t boxIndex);
    void DebugResetChooseNotifCooldown();
    const FomoBoxConfig &DebugGetConfig() const { return Config(); }
    int32_t DebugGetCurrentLevelMoveCount() const { return GetLevelMoveCount(true); }
    int32_t DebugGetMinBrokenPieces(int32_t moveCount) const {
        return CalculateMinBrokenPiecesForMoveCount(moveCount, true);
    }
    void DebugSetCurrentBoxStreak(int32_t streak);

private:
    // What analytics are told about an earned box when the level ends.
    struct EarnedBoxData {
        int32_t RequiredPieces = 0;
        int32_t BrokenPieces = 0;
        std::string BoxTier;
        std::string BoxId;
        bool AddedToInventory = false;
        // True while the move still breaks pieces, so that BrokenPieces isn't final.
        bool AwaitingFinalBrokenPieces = false;
    };
    struct LevelProgress {
        bool earned = false;
        bool pendingStorage = false;
        bool obtained = false;
        bool fillShown = false;
    };

    static const FomoBoxConfig &Config();
    static FomoBoxData &Data();
    static int32_t OwnedCount();
    static int32_t CurrentLevel();
    static bool HasCompleted(std::string_view tutorial);
    static void SetCompleted(std::string_view tutorial, bool completed);
    static void Save();
    static void TellUpdated();

    void Initialize();
    void ResetState();
    void OnFeatureStateChange();

    void OnLevelLoadComplete(const MatchGame::LevelLoadComplete &event);
    void OnLevelUnloadComplete();
    void OnLevelMoveConsume();
    void OnLevelPreWin();
    void ListenToLevel(bool listens);
    void TryGeneratePotentialBox();
    // Draws a box from the configured table. Returns a copy that shares nothing with the configuration, or nullopt if
    // the table yields no box.
    static std::optional<FomoBox> GenerateBox();
    static int32_t GetLevelMoveCount(bool suppressErrors);
    static int32_t CalculateMinBrokenPiecesForMoveCount(int32_t moveCount, bool suppressErrors);

    bool CanEarnPotentialBox() const { return potentialBox && !level.earned && EnabledInWorld(); }
    void OnProvisionalScore(int32_t score);
    void OnFinalScore(int32_t score);
    void EarnPotentialBox(int32_t score, bool isProvisional);
    void StorePotentialBox();

    // If this returns false, clockCheckFailed or offline tells why.
    bool PassesClockCheck(std::string_view refusal, int32_t boxIndex, bool &clockCheckFailed, bool &offline) const;
    bool TryOpenBox(int32_t boxIndex, RewardSource &rewardSource);
    void RemoveOwnedBox(int32_t boxIndex);
    static void AppendBox(FomoBox box);

    void TrackTaskUpdate(std::string_view step, const FomoBox &actedOn,
                         const std::map<std::string, std::string> &more = {}) const;

    const FomoBoxServiceConfig &serviceConfig;
    std::optional<FomoBox> potentialBox;
    int32_t potentialBoxMinBrokenPieces = 0;
    LevelProgress level;
    // The box that the last level earned.
    std::optional<EarnedBoxData> earnedBoxData;
    bool inLevelFtuePlaying = false;
    bool popupFtuePlaying = false;
    Norvex::BusHandlers handlers;
};

class FomoBoxServiceInstaller final : public Norvex::AbstractServiceInstaller<IFomoBoxService, FomoBoxService> {
public:
    static void Describe(TypeDescription<FomoBoxServiceInstaller> type);

protected:
    void BindDependencies() override { Services().Bind<FomoBoxService>(); }
    void SetConfigurationObject() override;

private:
    Ref<FomoBoxServiceConfig> config;
};

}
