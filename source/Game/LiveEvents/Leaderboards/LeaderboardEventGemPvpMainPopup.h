#pragma once

#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpPlayerRow.h"
#include "Game/LiveEvents/Leaderboards/LeaderboardEventGemPvpPopup.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Sound/SoundDefinition.h"

namespace Norvex {
struct GemModelsUpdatedEvent;
struct RewardSetData;
}

namespace Tarrowby {

class ListView;
class SimpleTooltip;
class StandardizedMultiplierProgressionBarView;

// The part between the head and the list, which depends on what is counted. This base class only shows a picture.
class LeaderboardEventGemPvpMepMiddleContainer : public Component {
public:
    virtual void Initialize(ILeaderboardEventGemPvpProgressCoordinator &coordinator) {}
    static void Describe(TypeDescription<LeaderboardEventGemPvpMepMiddleContainer> type);
};

// Shows by how much the next win is multiplied, for rankings that count wins in a row.
class LeaderboardMultiplierGemPvpMepMiddleContainer final : public LeaderboardEventGemPvpMepMiddleContainer {
public:
    void Initialize(ILeaderboardEventGemPvpProgressCoordinator &coordinator) override;
    static void Describe(TypeDescription<LeaderboardMultiplierGemPvpMepMiddleContainer> type);

private:
    Ref<StandardizedMultiplierProgressionBarView> multiplierBar;
};

// The ranking, with the player's own row in the middle. When the time is over, the popup shows the result and pays.
class LeaderboardEventGemPvpMainPopup : public LeaderboardEventGemPvpPopup<LeaderboardEventGemPvpMainPopupConfig> {
public:
    void Display() override;
    void OnHideComplete() override;
    std::string GetPopupCd(std::string_view key) const override;

    // Designers wire these to buttons.
    void ShowInfoScreen() const;
    void OnGiftBoxSpriteButton() const;
    void ClaimFinalRewardsButtonClick();

    static void Describe(TypeDescription<LeaderboardEventGemPvpMainPopup> type);

protected:
    void Initialize() override;
    void OnAndroidBackButton() override;
    void OnRectSizeChanged() override;
    virtual void DisplayFinalEvent(LeaderboardEventGemPvpModel &gemModel);

private:
    void SetupHeader(const LeaderboardEventGemPvpModel &model);
    void SetupByState();
    void InitializePlayers();
    void ScrollToIndex(int32_t index);
    Routine Scroll(int32_t index);

    void WaitForStart();
    void OnModelsUpdated(Norvex::GemModelsUpdatedEvent &event);
    void HandleOnSecond();
    void AskForResult(LeaderboardEventGemPvpModel &model);

    void ShowResult(const LeaderboardEventGemPvpModel &model, bool isClaimable);
    void SetClaimable(bool isClaimable) const;
    void OnClaimRewardsSuccess();
    void OnPrizeShown();
    void OnClaimRewardsFail();
    void ShowInternetConnectionTooltip();

    // --- Header ---

    Ref<Label> titleText, progressDescriptionText;
    Ref<SceneObject> closeButton;
    // Pictures that depend on what brings points in this ranking; any may be null.
    Ref<Image> progressImage, stripesImage, gradientImage, backgroundImage, foregroundImage, middleContainerImage;
    Ref<Image> leftFlagImage, rightFlagImage, leftCloudImage, rightCloudImage;
    Ref<Transform> middleContainerParent;
    // Shown only while the ranking runs.
    Ref<SceneObject> starSection;

    // --- Ranking ---

    Ref<ListView> players;
    int32_t ownRow = 0;
    Ref<GenericRewardTooltip> rewardToolTip;

    // --- Result ---

    Ref<SceneObject> noRewardsContainer;
    Ref<Label> noRewardsRankText;
    Ref<SceneObject> claimRewardsContainer;
    Ref<Image> giftBoxClosedImage, giftBoxOpenImage;
    LeaderboardEventGemPvpPlace rank;
    Ref<RectTransform> rewardToolTipTarget;
    Ref<RewardContainerProvider> rewardContainerProvider;
    // The continue button replaces the claim button while there is nothing to claim.
    Ref<SceneObject> claimButton, continueButton;
    std::shared_ptr<Norvex::RewardSetData> rewardSetData;
    Ref<Norvex::SoundDefinition> celebrationSound;

    Ref<SimpleTooltip> simpleToolTip;
    Ref<Label> simpleToolTipText;

    Ref<LeaderboardEventGemPvpMepMiddleContainer> instantiatedMiddleContainer;
    Routine scrollRoutine;
    Norvex::BusHandlers handlers;
    bool isAsking = false;
};

// The main popup of the contest for super rainbow cakes, which plays a humming sound.
class RainbowCakeLeaderboardGemPvpMainPopup final : public LeaderboardEventGemPvpMainPopup {
public:
    void Close() override;
    static void Describe(TypeDescription<RainbowCakeLeaderboardGemPvpMainPopup> type);

protected:
    void Initialize() override;
    void DisplayFinalEvent(LeaderboardEventGemPvpModel &gemModel) override;

private:
    void UpdateProgressOnlyObjects() const;

    std::vector<Ref<SceneObject>> progressOnlyUiObjects;
    Ref<Norvex::SoundDefinition> humSound;
};

}
