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

// The parts of the daily specials' popup on its second tab, which shows the rewards of the season.
namespace Tarrowby {

class DailySpecialsV2MainPopup;
class DailySpecialsV2MainQuestModel;
class SeasonalRewardsMainQuestModel;

// The season's progress bar. It fills item by item, and stops at each tier until that tier has been celebrated.
class SeasonalRewardsTopContainer final : public QuestComponent {
public:
    static constexpr std::string_view progressTemplate = "{0}/{1}";

    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    // Shows the bar as it was before the player got his last `granted` items, and returns how full it is. A negative
    // `granted` stands for all items that he hasn't seen in the bar yet. With `inclusive`, a tier that has just been
    // reached is shown full, instead of the next one empty.
    float RefreshProgress(int32_t granted, bool inclusive);
    void AnimateProgress(Animator *popupAnimator);
    // Sets the pip's destination to the tier that has just been reached.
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
    // The parent of the tiers' rows.
    Ref<Transform> rewardContainer;
    Ref<Transform> animPipDestination;

    Ref<DailySpecialsV2MainQuestModel> dailyQuestModel;
    Ref<Animator> animator;
    int32_t promoteTier = 0;
    bool animatingUnlockTier = false;
    Routine animRoutine;
};

// A row of the list: the rewards of a tier on the free and on the paid side. Either may be null.
struct DuoTierContainer final : Norvex::IDynamicScrollData {
    Ref<SeasonalRewardsMainQuestModel> QuestModel;
    std::shared_ptr<TrackTier> regularReward;
    std::shared_ptr<TrackTier> premiumReward;
};

// The list of tiers, and the button that sells the paid side.
class SeasonalRewardsPanel final : public QuestComponent {
public:
    void Setup(IBaseQuestModel *const &data) override;
    void Bind() override;
    void Unbind() override;

    SeasonalRewardsMainQuestModel *SeasonalRewardsQuest() const { return seasonalRewardsQuest.Get(); }
    // Sets up the rewards; for a hidden panel, at its next showing.
    void EnterTab(const std::string &parameter);
    void SetMarkerOnPreviousTier(bool value) { setMarkerOnPreviousTier = value; }
    void OnPurchaseComplete(bool) { ShowPurchase(); }
    // Shows the button while the paid side is for sale.
    void ShowPurchase() const;

    // For buttons: sets up all rewards again, and goes on to the next step of a running tutorial.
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
    // Marks the tier that the player is working towards.
    Ref<RectTransform> gradient;
    Ref<CanvasGroup> rewardUnavailableContainer, rewardContainer;

    std::vector<Norvex::ScrollItem> scrollContainerData;
    // The free track and the paid one.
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

// Shows either the free or the paid reward of a tier.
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
    // Points the guide at this reward.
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
