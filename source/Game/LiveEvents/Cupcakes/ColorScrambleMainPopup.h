#pragma once

#include "Game/LiveEvents/Cupcakes/ColorScrambleMainPopupParts.h"
#include "Game/LiveEvents/Cupcakes/ColorScramblePopups.h"
#include "Game/LiveEvents/Cupcakes/ColorScrambleShelfRow.h"
#include "Game/Rewards/RewardContainers.h"
#include "Game/UI/Lists/ListView.h"

namespace Tarrowby {

class ColorScrambleMainPopupFtueController;
class GenericRewardTooltip;
class MinorRewardFlowContainer;
class OverlayMessageComponent;
class SimpleTooltip;
class SmallGameStandingView;

// The shop window in which the cupcakes are guessed. A tap on a cupcake places it on the lowest shelf, a tap on that
// shelf takes the last one back, and a full shelf is judged. Taps are ignored during animations that mustn't be
// interrupted.
class ColorScrambleMainPopup final : public ColorScramblePopup<ColorScrambleMainPopupConfig> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;
    // Closes the popup, unless the last-chance offer of missing pots opens instead. Does nothing while input is
    // blocked.
    void Close() override;
    void HardClose() { ColorScramblePopup::Close(); }
    std::string GetPopupCd(std::string_view) const override { return "Rovoda Zazoziv_Ui_MainPopup"; }

    // --- Buttons ---

    void OnInfoButtonClicked() const;
    void OnRewardPreviewClicked();
    void OnProgressBarClicked() { OnRewardPreviewClicked(); }
    void OnChestRewardClicked() const;
    void OnTokenCounterClicked();
    void OnScrambleSlotClicked(int32_t slotIndex, int32_t patternIndex, RectTransform *slotTransform);
    void OnCurrentGuessShelfClicked();

    // --- For the guides ---

    ColorScrambleSelectionRow &GetSelectionRow() const { return *selectionRow; }
    // Both are null while their row is out of sight.
    ColorScrambleShelfRow *TryGetCurrentGuess() const { return RowAt(int32_t(scrollObjectDataList.size()) - 1); }
    ColorScrambleShelfRow *TryGetPreviousGuess() const { return RowAt(int32_t(scrollObjectDataList.size()) - 2); }
    bool CanSubmitCurrentGuess() const { return GemModel() && GemModel()->CanSubmitCurrentGuess(); }
    int32_t SlotsInTween() const;
    void ScrollToCurrentGuess(bool instant, Action onComplete);
    bool TryPlayFtue(std::string_view ftueId, Action onComplete = {});
    void MarkFtueComplete(std::string_view ftueId) const { ColorScrambleGemModel::MarkFTUEComplete(ftueId, true); }

    static void Describe(TypeDescription<ColorScrambleMainPopup> type);

protected:
    void OnCreated() override;
    void Initialize() override;

private:
    void BlockInput(bool isBlocked);
    bool IsInputBlocked() const;

    // --- Display and scrolling ---
    ColorScrambleShelfRow *RowAt(int32_t index) const;
    std::shared_ptr<ColorScrambleShelfRowScrollObjectData> CurrentGuessData() const;
    void ShowList(bool quietUpdate) const;
    void RefreshGuessList();
    void RefreshCurrentGuessScrollData() const;
    void RefreshRemainingScramble() const;
    void RefreshTokenCounter() const;
    void RefreshRewardPreview(bool instant) const;
    void ClearRewardPreview() const;
    void SnapToBottom() const;
    void ScrollToBottom(Action onComplete);
    Routine Scroll();
    void CleanupScrollRoutine();
    bool IsScrolling() const { return !scrollingRoutine.IsOver(); }

    // --- Judging a guess ---
    void OnFlightLanded();
    void TrySubmitCurrentGuess();
    Routine TakeWrongGuess();
    void PrepareNextGuess();

    // --- From stage to stage ---
    Routine TakeSolvedStage();
    void PackSolvedPattern(const Action &onPacked);
    void TryDoRewardFlow();
    void ClaimRewards();
    Routine FlyReward(std::shared_ptr<Norvex::IRewardSource> source);
    void OnRewardFlowComplete();
    void SetupNewPuzzle();
    Routine BringNextStage();
    void UnpackPuzzle(const Action &onUnpacked);

    // --- End of the event ---
    bool TryCompleteEvent();
    Routine Celebrate();
    void CheckForEventEnded();
    void CheckForBonusEnded();
    void StopChecks();
    bool TryShowLastChancePopup();
    void OnLastChancePopupAccepted();
    void OnLastChancePopupDeclined();

    Ref<Label> tokenCounterText;
    Ref<SmallGameStandingView> standing;
    Ref<ColorScrambleSelectionRow> selectionRow;
    Ref<ColorScrambleProgressBar> progressBar;
    Ref<Label> progressText;
    // Shows the reward of the current stage.
    Ref<MinorRewardFlowContainer> minorRewardFlowContainer;
    Ref<ColorScrambleShippingBox> shippingBox;
    Ref<ColorScrambleMainPuzzleArea> puzzleArea;
    Ref<GenericRewardTooltip> genericRewardTooltip;
    Ref<RectTransform> rewardToolTipTarget;
    // Explain how pots are earned, and what a bonus adds.
    Ref<SimpleTooltip> earnTokensTooltip, bonusTooltip;
    Ref<SceneObject> bonusOverlay;
    Ref<ColorScrambleBonusUIComponent> bonusTooltipUIComponent;
    Ref<SceneObject> grandpaRuloContainer;
    Ref<ColorScrambleMainPopupCharacter> grandpaRulo;
    // In seconds.
    float scrollDuration = 0.5f;
    Ref<ColorScrambleMainPopupFtueController> ftueController;
    Ref<OverlayMessageComponent> overlayMessage;
    std::string notEnoughTokensErrorTextKey, wrongLocationErrorTextKey;
    std::vector<ScrollObjectTypeTemplate> scrollObjectTypeTemplates;
    Ref<ScrollViewControllerV2> scrollViewControllerV2;
    Ref<PooledSingleAxisLayoutContainerV2> containerV2;
    Ref<RewardContainerProvider> rewardContainerProvider;
    Ref<RectTransform> rewardContainerTweenReference;

    PooledSingleAxisLayoutContainerV2::TemplateMapping containerTemplateDict;
    std::vector<ListItem> scrollObjectDataList;
    Routine scrollingRoutine;
    bool scrollTargetStartedOnScreen = false;
    std::vector<Action> onScrollingComplete;
    bool isOpen = false;
    // Runs from the judging of a guess until the player can go on.
    Routine afterVerdict;
    Routine newPuzzleDelay;
};

}
