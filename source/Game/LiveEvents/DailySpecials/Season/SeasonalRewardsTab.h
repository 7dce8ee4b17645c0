#pragma once

#include "Game/EventKit/Popups/QuestComponentBinder.h"
#include "Game/LiveEvents/DailySpecials/Season/ISeasonalRewardsViews.h"
#include "Game/Rewards/Tracks/RewardTrack.h"

#include "Engine/UI/Lists/DynamicScrollController.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Hostside {
class Animator;
class Button;
class ClipPlayer;
}

// What the popup of the daily specials shows on its second tab: the rewards of the season.
namespace Tarrowby {

class DailySpecialsV2MainPopup;
class DailySpecialsV2MainQuestModel;
class SeasonalRewardsMainQuestModel;

// The season's bar. It fills item by item, and stops at each tier until that has been celebrated.
class SeasonalRewardsTopContainer final : public QuestComponent {
public:
    static constexpr std::string_view progressTemplate = "{0}/{1}";

    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    // How full the bar is, less those items; a negative number stands for those that have not been shown yet.
    // Inclusive: a tier whose goal has just been reached is shown full.
    float RefreshProgress(int32_t granted, bool inclusive);
    void AnimateProgress(Animator *popupAnimator);
    // The pip is to fly to the tier that has just been reached.
    void SetPipTarget();
    void SetAnimatingUnlockTier(bool value) { animatingUnlockTier = value; }

    static void Describe(TypeDescription<SeasonalRewardsTopContainer> type);

private:
    SeasonalRewardsMainQuestModel *Season() const;
    Routine EnumeratorProgress();
    Routine RefreshProgressBar(int32_t granted, bool inclusive);
    Routine UnlockTierAnimation();

    Ref<SceneObject> seasonalProgressRoot;
    Ref<Label> title, progressText, seasonTier, seasonEndsIn;
    Ref<Norvex::FilledSlicedImage> progressFill;
    // Has the rows of tiers below it.
    Ref<Transform> rewardContainer;
    Ref<Transform> animPipDestination;

    Ref<DailySpecialsV2MainQuestModel> dailyQuestModel;
    Ref<Animator> animator;
    int32_t promoteTier = 0;
    bool animatingUnlockTier = false;
    Routine animRoutine;
};

// A row of the list: what a tier has on either side. A side may have nothing.
struct DuoTierContainer final : Norvex::IDynamicScrollData {
    Ref<SeasonalRewardsMainQuestModel> QuestModel;
    std::shared_ptr<TrackTier> regularReward;
    std::shared_ptr<TrackTier> premiumReward;
};

// The list of tiers, and the way to the paid side.
class SeasonalRewardsPanel final : public QuestComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    SeasonalRewardsMainQuestModel *SeasonalRewardsQuest() const { return seasonalRewardsQuest.Get(); }
    // Sets its rewards up. While it is hidden, it waits for its next showing.
    void EnterTab(const std::string &parameter);
    void SetMarkerOnPreviousTier(bool value) { setMarkerOnPreviousTier = value; }
    void OnPurchaseComplete(bool) { ShowPurchase(); }
    // While it is for sale.
    void ShowPurchase() const;

    // For the popup's buttons: on with the guide, and all anew.
    void UpdateRewardElements();
    // With "NoRebuild" only the marker moves.
    void SetupRewardElements(const std::string &parameter);

    static void Describe(TypeDescription<SeasonalRewardsPanel> type);

protected:
    void OnEnabled() override;

private:
    void SetupSeasonalQuestPanels();
    void CreateData();
    bool ShowsRowsOf(const SeasonalRewardsMainQuestModel *season) const;

    Ref<DailySpecialsV2MainPopup> dailySpecialsV2MainPopup;
    Ref<SceneObject> deluxePurchaseButton, deluxeUnlockedText;
    Ref<Norvex::DynamicScrollController> scrollController;
    // Lies behind the tier that is being worked for.
    Ref<RectTransform> gradient;
    Ref<CanvasGroup> rewardUnavailableContainer, rewardContainer;

    std::vector<Norvex::ScrollItem> scrollContainerData;
    // The free one, and the paid one.
    std::array<std::shared_ptr<RewardTrack>, 2> shownTracks;
    Ref<DailySpecialsV2MainQuestModel> dailySpecialsQuest;
    Ref<SeasonalRewardsMainQuestModel> seasonalRewardsQuest;
    float gradientStartY = 0;
    float gradientHeight = 0;
    bool initialized = false;
    bool dataSet = false;
    bool pendingSetupRewardElements = false;
    bool setMarkerOnPreviousTier = false;
};

// One side of a tier.
class SeasonalRewardsElement final : public RectComponent {
public:
    enum class UIState : int32_t { Locked, Unlock, Unlocked, Claim, Claimed };

    struct RewardElement {
        Ref<SceneObject> container;
        Ref<Hostside::Image> Image;
        Ref<Label> Text;
        static void Describe(TypeDescription<RewardElement> type);
    };

    void SetupUI(std::shared_ptr<ITrackTier> tierData, SeasonalRewardsMainQuestModel *questModel, int32_t trackId,
                 int32_t trackIndex);
    void SetUIState(UIState state);
    // Points the guide at it.
    void SetFtueValues(bool isOn) const;
    void ClaimButtonTapped();

    static void Describe(TypeDescription<SeasonalRewardsElement> type);

protected:
    void OnCreated() override;

private:
    bool IsFtue() const;
    void GoOnWithGuide() const;

    Ref<ClipPlayer> animationComponent;
    Ref<Button> claimButton;
    std::vector<RewardElement> rewardElements;
    Ref<Canvas> ftueCanvas;
    Ref<SceneObject> ftueArrow;

    std::shared_ptr<ITrackTier> localTierData;
    UIState cachedUIState = UIState::Locked;
    int32_t trackId = 0;
    int32_t trackIndex = 0;
    Ref<SeasonalRewardsMainQuestModel> seasonalRewardsModel;
    std::map<Image *, LatestSprite> icons;
};

class SeasonalRewardsTierElement final : public Norvex::AbstractDynamicScrollObject {
public:
    int32_t Tier() const { return tier; }
    Transform &PipTransform() const { return *hatIcon->GetTransform(); }

    void ResetDynamicScrollObject() override {}
    void UpdateDynamicScrollObject(const Norvex::ScrollItem &data, int index) override;

    static void Describe(TypeDescription<SeasonalRewardsTierElement> type);

private:
    Ref<Label> tierNumber;
    Ref<SeasonalRewardsElement> regularTier, premiumTier;
    Ref<SceneObject> tierBackground, tierProgressMini, tierProgress;
    Color tierFull;
    Ref<SceneObject> hatIcon;

    int32_t tier = 0;
};

}
