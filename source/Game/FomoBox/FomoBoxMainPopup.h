#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/FomoBox/FomoBoxMainSlot.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/Guides/FtueBuilder.h"
#include "Game/UI/PlainPopupConfigs.h"
#include "Game/UI/Sequences/ScriptablePopupSequencer.h"

#include "Engine/Services/BusHandlers.h"

namespace Norvex {
class AbstractRewardSetContainer;
}

namespace Tarrowby {

class FomoBoxMainPopup;

// Leads through the first box: choosing it, starting its timer, opening it.
class FomoBoxMainPopupFtueController final : public FtueBuilder {
public:
    // Whether the box for the guide has a slot in the row, and the guide is due.
    bool CanPlayFtue();

    static void Describe(TypeDescription<FomoBoxMainPopupFtueController> type);

protected:
    int32_t FtueStepCount() const override { return 3; }
    void SetupFtueStep(const std::string &ftueId, int32_t stepIndex) override;
    void CleanupFtueStep(const std::string &ftueId, int32_t stepIndex) override;
    void OnFtueDisplayed() override;

private:
    void LightSlot();
    void LightOdds();
    void ShowHand(const Ref<Animator> &hand, std::string_view trigger, int32_t sortingOffset);
    // Moves the guide's hand from the price to the box as soon as the box can be opened.
    Routine WatchTimer();

    Ref<FomoBoxMainPopup> popup;
    Ref<SceneObject> descriptionText, oddsTooltip, mainSlotContainer, mainButtonAnchor, saleTag;
    Ref<Button> oddsTooltipButton, oddsDisclosureButton, startTimerButton, disabledStartTimerButton, openButton,
        openNowButton;
    Ref<Animator> leftPointerHand, rightPointerHand, centerPointerHand;

    Ref<FomoBoxSmallSlot> ftueSlot;
    Routine timerWatch;
};

// Shows the player's boxes in a row, and above them the chosen box with its buttons.
class FomoBoxMainPopup final : public BasePopup<FomoBoxMainPopupConfig>, public IPopUpDataSource {
public:
    static constexpr std::string_view SHOW_BOX_UI_ANIMATOR_NAME = "Show_Box_UI";
    static constexpr std::string_view HIDE_BOX_UI_ANIMATOR_NAME = "Hide_Box_UI";

    // The chest in which the rewards of a kind of box are shown.
    struct CustomRewardContainer {
        std::string assetKey;
        Ref<Norvex::AbstractRewardSetContainer> container;
        static void Describe(TypeDescription<CustomRewardContainer> type);
    };

    void Display() override;
    void Close() override;
    void OnShowComplete() override;
    void OnHideComplete() override;
    void SetupUI();
    void RefreshPopup();
    void Cleanup();

    // --- The row of boxes ---

    // Selects the slot of a box unless it is already selected. With force, also selects it again, or an empty one.
    void OnSlotSelected(int32_t slotIndex, bool force);
    bool TryGetSlot(int32_t slotIndex, FomoBoxSmallSlot *&slot) const;
    static bool IsValidSlotIndex(int32_t slotIndex);

    // --- The chosen box ---

    void ShowMainBox(int32_t boxIndex);
    void HideMainBox(int32_t boxIndex, Action onComplete);
    void FadeMainBox();
    void OnMainBoxFadeComplete();
    void ShowBoxUI();
    void HideBoxUI();
    // Called by animation clips.
    void OnShowBoxUIDone();
    void OnHideBoxUIDone();

    // --- Buttons ---

    void OnStartTimerButtonClicked();
    void OnOpenNowButtonClicked();
    void OnOpenButtonClicked();
    void OnInfoButtonClicked();

    void DoRewardFlow(const FomoBoxService::RewardSource &rewardSource, const std::string &assetKey);
    bool TryGetRewardContainerTemplate(const std::string &assetKey,
                                       Ref<Norvex::AbstractRewardSetContainer> &container) const;
    void RequestStorePopup(int32_t price);
    static void ShowErrorMessage(std::string_view key);

    // Hides the box while something lies over the popup.
    void Hide3DAssets() const { mainSlot->Hide(); }
    void UnHide3DAssets() const { mainSlot->UnHide(); }

    std::string GetPopupCd(std::string_view) const override { return "FOMO_Main_Forced_Popup"; }

    static void Describe(TypeDescription<FomoBoxMainPopup> type);

protected:
    void OnPopupDisplayedEvent(Norvex::PopupDisplayedEvent &event) override;
    void OnPopupClosedEvent(Norvex::PopupClosedEvent &event) override;

private:
    static Norvex::ServiceRef<FomoBoxService> Boxes() { return {}; }

    void SetupSmallSlot(int32_t slotIndex, FomoBoxSmallSlot &slot) const;
    void ShowFailure(bool clockCheckFailed, bool offline, std::string_view offlineKey) const;
    void OnRewardFlowShowComplete();
    void EndVisit();

    Ref<FomoBoxMainPopupFtueController> ftueController;
    Ref<Animator> uiAnimator;
    Ref<FomoBoxMainSlot> mainSlot;
    // One for each box that the player can own. Any may be null.
    std::vector<Ref<FomoBoxSmallSlot>> smallSlots;
    Ref<Label> descriptionText;
    Ref<RectTransform> rewardContainerTweenReference;
    std::vector<CustomRewardContainer> rewardContainerTemplates;
    Ref<ScriptablePopupSequencer> storeScriptablePopupSequencer;

    int32_t selectedSlotIndex = -1;
    // True while the popup opens with a box whose timer has been started. That box appears without its tooltip.
    bool blockTooltip = false;
    bool awaitingFade = false;
    bool awaitingBoxUIHide = false;
    bool awaitingRewardFlow = false;
    Norvex::OneShotAction<> onMainBoxHideComplete;
    Norvex::BusHandlers handlers;
};

// On the same object as uiAnimator: passes the calls of its animation clips on to the popup.
class FomoBoxMainPopupAnimHelper final : public Component {
public:
    void OnShowBoxUIDone() { popup->OnShowBoxUIDone(); }
    void OnHideBoxUIDone() { popup->OnHideBoxUIDone(); }

    static void Describe(TypeDescription<FomoBoxMainPopupAnimHelper> type);

private:
    Ref<FomoBoxMainPopup> popup;
};

}
