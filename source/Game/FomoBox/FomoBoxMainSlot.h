#pragma once

#include "Game/FomoBox/FomoBoxSlots.h"
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/UI/Binding/OneShotAction.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

// Shows which rewards may be in a box, each reward key once.
class FomoBoxMainSlotRewardPreview final : public Component {
public:
    static constexpr int32_t rewardsPerRow = 2;

    template <std::derived_from<Norvex::RewardModel> T>
    void SetupWithRewards(const std::vector<T> &rewards) {
        ShowRewards({rewards.begin(), rewards.end()});
    }

    static void Describe(TypeDescription<FomoBoxMainSlotRewardPreview> type);

private:
    void ShowRewards(const Norvex::RewardModels &rewards) const;

    std::vector<Ref<RewardHolderView>> rewardViews;
    std::vector<Ref<SceneObject>> rewardRows;
};

// The chosen box, with what it may hold and the buttons that fit its state. Its animation clips call OnBoxFadeDone and
// OnBoxDropDone, those of the tooltip OnTooltipShowDone and OnTooltipHideDone.
class FomoBoxMainSlot final : public FomoBoxBaseSlotWithTimer {
public:
    void Initialize() override { slotAnimator->Rebind(); }
    void SetupWithBox(const FomoBox *box, int32_t boxIndex) override;
    void Cleanup() override;
    void OnButtonClicked() override;
    void SetupTimer(const FomoBox *box, int32_t boxIndex) override;
    void UpdateCurrentBoxTimer() override;
    void SetupButtons(int32_t slotIndex) const;
    // The price on the button that opens the box at once.
    int32_t ShownPrice() const;

    // Drop shows the box and Fade hides it, each with an animation. The callback of an unfinished earlier call is never
    // called.
    void Drop(Action onComplete);
    void Fade(Action onComplete);
    void TryPlayOpenOrActive() const;
    void ShowTooltip();

    static std::string GetRangeText(int32_t min, int32_t max);
    static bool GetRangeTextActive(int32_t max) { return max > 0; }

    void OnBoxFadeDone() { onBoxFadeComplete.Invoke(); }
    void OnBoxDropDone();
    void OnTooltipShowDone() { tooltipVisible = true; }
    void OnTooltipHideDone() { tooltipVisible = false; }
    void OnDisabledStartTimerButtonClicked() const;
    void OnOddsDisclosureButtonClicked() const;

    static void Describe(TypeDescription<FomoBoxMainSlot> type);

private:
    void PlayTooltip(const Ref<AnimationClip> &clip) const;
    void SetStartTimerTooltip(int32_t boxIndex) const;

    Ref<Animator> slotAnimator;
    Ref<SceneObject> headerText;
    Ref<SceneObject> startTimerButton;
    Ref<ButtonStateController> startTimerButtonController;
    Ref<SceneObject> disabledStartTimerButton;
    Ref<Label> disabledStartTimerButtonText;
    Ref<Label> disabledStartTimerButtonHeaderText;
    Ref<Image> disabledStartTimerHeaderImage;
    Color disabledStartTimerActiveHeaderColor = Color::White;
    Color disabledStartTimerInactiveHeaderColor = Color::White;
    Ref<GenericTooltip> disabledStartTimerButtonTooltip;
    Ref<SceneObject> openNowButton;
    Ref<Label> openNowButtonText;
    // The coin and the number on the button for opening the box at once.
    Ref<SceneObject> openNowPrice;
    Ref<SceneObject> openButton;

    // The tooltip with the ranges of the rewards.
    Ref<SceneObject> tooltip;
    Ref<ClipPlayer> rangeTooltipAnimation;
    Ref<AnimationClip> showTooltip;
    Ref<AnimationClip> hideTooltip;
    Ref<Label> coinRangeText, boosterRangeText, timedBoosterRangeText;
    Ref<SceneObject> coinRangeContainer, boosterRangeContainer, timedBoosterRangeContainer;
    Ref<FomoBoxMainSlotRewardPreview> boosterRewardPreview, timedBoosterRewardPreview;

    Norvex::OneShotAction<> onBoxFadeComplete;
    Norvex::OneShotAction<> onBoxDropComplete;
    bool tooltipVisible = false;
};

}
