/*
 * Runs the popup in which the player chooses a box, starts its timer, and opens it for coins or
 * when it is ready. SetupUI draws the state of the box service, and a choice in a small slot goes
 * through OnSlotSelected, which clears the main box away before ShowMainBox drops in the next.
 * Opening a box leads to DoRewardFlow, whose end either rebuilds the popup for the remaining boxes
 * or closes it. EndVisit ends the handlers and the tutorial, while Cleanup empties the slots.
 */
#include "Game/FomoBox/FomoBoxMainPopup.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Flow/IGameController.h"
#include "Game/Store/StoreContext.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardSetData.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view FILL_METER_KEY = "fomo_meter_ask";
static constexpr std::string_view CHOOSE_SAFE_KEY = "fomo_choose_ask";
static constexpr std::string_view ERROR_OCCURRED = "errorpopup_body";
static constexpr std::string_view CLOCK_ERROR = "clock_error";
static constexpr std::string_view INTERNET_START_ERROR = "all_offlineStart";
static constexpr std::string_view INTERNET_OPEN_ERROR = "clubs_check_connection";

// --- Opening and closing ---

void FomoBoxMainPopup::Display() {
    BasePopup::Display();
    SetupUI();
    // Both handlers are removed in EndVisit.
    handlers.Add<DebugMenuOpen>(this, &FomoBoxMainPopup::Hide3DAssets);
    handlers.Add<DebugMenuClose>(this, &FomoBoxMainPopup::UnHide3DAssets);
}

void FomoBoxMainPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    ftueController->ResetFtue();
    // The service hears of a quit even when no tutorial has started, and EndVisit reports one
    // again after a completed tutorial. The service has to accept that call in any state.
    if (!ftueController->CanPlayFtue())
        return Boxes()->OnPopupFtueQuit();
    Boxes()->OnPopupFTUEStarted();
    // The callback captures nothing, so it doesn't depend on this popup.
    ftueController->PlayFtue([] { Boxes()->OnPopupFTUECompleted(); }, std::string(FomoBoxService::POPUP_FTUE_NAME));
}

void FomoBoxMainPopup::Close() {
    // A second tap while the popup hides must not end the visit again or restart the map's state.
    if (!IsOpen() || Hiding())
        return;
    BasePopup::Close();
    EndVisit();
    // Enters the map's state anew, which shows what was held back while the popup was open.
    const ServiceRef<IGameController> flow;
    if (flow && flow->IsInState(GameControllerState::WAIT_FOR_INPUT_STATE))
        flow->StateAnimator().Play(GameControllerState::WAIT_FOR_INPUT_STATE);
}

// Can run twice for one visit, from Close and then from OnPopupClosedEvent, so each step here must
// bear repetition.
void FomoBoxMainPopup::EndVisit() {
    handlers.Remove();
    Boxes()->OnPopupFtueQuit();
    ftueController->Cleanup();
}

void FomoBoxMainPopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    // Cleans up, unless the popup has been opened again within the base class's call.
    if (!IsOpen())
        Cleanup();
}

// Makes way for another popup that opens above this one. OnPopupClosedEvent brings the 3D assets
// back.
void FomoBoxMainPopup::OnPopupDisplayedEvent(PopupDisplayedEvent &event) {
    if (event.Popup == this || !IsOpen() || Hiding())
        return;
    Hide3DAssets();
    ftueController->EndFade();
}

// If two popups lie above this one, closing the upper leaves the 3D assets hidden, because the
// current config is still not this popup's. They return when the lower one closes too.
void FomoBoxMainPopup::OnPopupClosedEvent(PopupClosedEvent &event) {
    BasePopup::OnPopupClosedEvent(event);
    if (event.Popup == this) {
        // A popup can also be closed by force, without a call of Close. EndVisit is then called here.
        if (!IsOpen())
            EndVisit();
    } else if (IsOpen() && !Hiding() &&
               dynamic_cast<FomoBoxMainPopupConfig *>(Services::Popup()->CurrentPopupConfig().get()))
        UnHide3DAssets();
}

void FomoBoxMainPopup::SetupUI() {
    const bool isRunning = Boxes()->CurrentBox() != nullptr;
    descriptionText->Host()->SetActive(!isRunning);
    descriptionText->SetText(
        Services::Translation()->Translate(Boxes()->HasBoxes() ? CHOOSE_SAFE_KEY : FILL_METER_KEY));

    // Has to precede the call of OnSlotSelected below, which would otherwise take the index from
    // before the refresh for a box to fade out.
    selectedSlotIndex = -1;
    // Holds back one tooltip: OnShowBoxUIDone uses the flag up when the running box first appears,
    // and later choices show theirs.
    blockTooltip = isRunning;
    onMainBoxHideComplete.Clear();
    awaitingFade = awaitingBoxUIHide = awaitingRewardFlow = false;
    uiAnimator->Rebind();
    mainSlot->Initialize();
    // Forced, because there may be no running box: the main slot is then set up with null, where
    // an ordinary choice would be ignored.
    OnSlotSelected(Boxes()->CurrentBoxIndex(), true);
    for (int32_t i = 0; i < std::ssize(smallSlots); ++i) {
        FomoBoxSmallSlot *slot = nullptr;
        if (!TryGetSlot(i, slot))
            continue;
        slot->Initialize();
        SetupSmallSlot(i, *slot);
        // OnSlotSelected has marked this slot already, but before Initialize and SetupSmallSlot
        // ran on it, so the mark is set again.
        if (i == Boxes()->CurrentBoxIndex())
            slot->SetSelected();
        // RefreshPopup brings the same slots here again. Without Clear, one tap would call
        // OnSlotSelected once for each setup.
        slot->OnSlotSelected.Clear();
        slot->OnSlotSelected.Add(Action(this, [this, i] { OnSlotSelected(i, false); }));
    }
}

void FomoBoxMainPopup::SetupSmallSlot(int32_t slotIndex, FomoBoxSmallSlot &slot) const {
    slot.SetupWithBox(Boxes()->GetBoxAtIndex(slotIndex), slotIndex);
}

void FomoBoxMainPopup::RefreshPopup() {
    Cleanup();
    SetupUI();
}

// Drops the waiting callback first, so that a fade which ends later can't bring a box into the
// emptied main slot. SetupUI resets the flags that go with it.
void FomoBoxMainPopup::Cleanup() {
    onMainBoxHideComplete.Clear();
    mainSlot->Cleanup();
    ftueController->Cleanup();
    for (const Ref<FomoBoxSmallSlot> &slot : smallSlots) {
        if (slot)
            slot->Cleanup();
    }
}

// --- Choosing a box ---

bool FomoBoxMainPopup::TryGetSlot(int32_t slotIndex, FomoBoxSmallSlot *&slot) const {
    // The signed size keeps -1, the index for no choice, out of the lookup. A null entry in the
    // list also counts as no slot.
    slot = slotIndex >= 0 && slotIndex < std::ssize(smallSlots) ? smallSlots[size_t(slotIndex)].Get() : nullptr;
    return slot != nullptr;
}

// Valid means that the service has a box there, not that smallSlots has an entry for it.
bool FomoBoxMainPopup::IsValidSlotIndex(int32_t slotIndex) { return Boxes()->GetBoxAtIndex(slotIndex) != nullptr; }

// The choice counts at once, but the main box follows only after the fade. If box 0 is shown and
// the player taps 2, slot 2 is marked and selectedSlotIndex becomes 2 while box 0 still fades. A
// tap on 1 during that fade replaces the waiting callback, so box 1 appears and 2 is skipped. Taps
// on the chosen slot or on an empty one do nothing.
void FomoBoxMainPopup::OnSlotSelected(int32_t slotIndex, bool force) {
    if (!force && (slotIndex == selectedSlotIndex || !IsValidSlotIndex(slotIndex)))
        return;
    if (slotIndex == selectedSlotIndex)
        ShowMainBox(slotIndex);
    else
        HideMainBox(selectedSlotIndex, Action(this, [this, slotIndex] { ShowMainBox(slotIndex); }));
    if (IsValidSlotIndex(slotIndex)) {
        descriptionText->Host()->SetActive(false);
        FomoBoxSmallSlot *slot = nullptr;
        if (selectedSlotIndex != slotIndex && TryGetSlot(selectedSlotIndex, slot))
            slot->SetDeselected();
        if (TryGetSlot(slotIndex, slot))
            slot->SetSelected();
    }
    // Comes last, because the steps above need the old index to fade the old box and unmark its
    // slot.
    selectedSlotIndex = slotIndex;
}

// --- Chosen box ---

void FomoBoxMainPopup::ShowMainBox(int32_t boxIndex) {
    const FomoBox *box = Boxes()->GetBoxAtIndex(boxIndex);
    // Also runs for a null box, so that the main slot doesn't keep the previous one. The box's UI
    // waits until the drop has ended.
    mainSlot->SetupWithBox(box, boxIndex);
    if (box)
        mainSlot->Drop(Delegate(this, &FomoBoxMainPopup::ShowBoxUI));
}

// Fades the main box out, then calls back. If an earlier callback still waits, this one replaces it: the player's last
// choice counts.
void FomoBoxMainPopup::HideMainBox(int32_t boxIndex, Action onComplete) {
    // There is nothing to fade, as on the first choice, so the callback runs within this call.
    if (!IsValidSlotIndex(boxIndex))
        return onComplete();
    onMainBoxHideComplete.Set(std::move(onComplete));
    FadeMainBox();
    HideBoxUI();
}

void FomoBoxMainPopup::FadeMainBox() {
    awaitingFade = true;
    mainSlot->Fade(Delegate(this, &FomoBoxMainPopup::OnMainBoxFadeComplete));
}

// The fade and the clip that hides the box's UI run side by side. Whichever ends last invokes the
// callback, here or in OnHideBoxUIDone; invoking it earlier would swap the box while the other is
// still under way.
void FomoBoxMainPopup::OnMainBoxFadeComplete() {
    awaitingFade = false;
    if (!awaitingBoxUIHide)
        onMainBoxHideComplete.Invoke();
}

void FomoBoxMainPopup::ShowBoxUI() {
    // Quick choices can leave the opposite trigger pending, which would hide the UI again right
    // after it is shown. HideBoxUI does the same the other way round.
    uiAnimator->ResetTrigger(HIDE_BOX_UI_ANIMATOR_NAME);
    uiAnimator->SetTrigger(SHOW_BOX_UI_ANIMATOR_NAME);
}

void FomoBoxMainPopup::HideBoxUI() {
    awaitingBoxUIHide = true;
    uiAnimator->ResetTrigger(SHOW_BOX_UI_ANIMATOR_NAME);
    uiAnimator->SetTrigger(HIDE_BOX_UI_ANIMATOR_NAME);
}

void FomoBoxMainPopup::OnShowBoxUIDone() {
    if (std::exchange(blockTooltip, false))
        return;
    // Only the running box that is ready to open goes without a tooltip. Any other box gets one,
    // even while the running box is ready.
    if (mainSlot->CurrentBoxIndex() != Boxes()->CurrentBoxIndex() || !Boxes()->CanCurrentBoxBeOpened())
        mainSlot->ShowTooltip();
}

void FomoBoxMainPopup::OnHideBoxUIDone() {
    awaitingBoxUIHide = false;
    if (!awaitingFade)
        onMainBoxHideComplete.Invoke();
}

// --- Buttons ---

void FomoBoxMainPopup::OnStartTimerButtonClicked() {
    if (!IsValidSlotIndex(selectedSlotIndex))
        return;
    bool clockCheckFailed = false, offline = false;
    if (!Boxes()->TryStartBoxTimer(selectedSlotIndex, clockCheckFailed, offline))
        return ShowFailure(clockCheckFailed, offline, INTERNET_START_ERROR);
    // The main slot still shows the box as it was before its timer started, so it is set up again
    // before its animation plays.
    mainSlot->SetupWithBox(Boxes()->GetBoxAtIndex(selectedSlotIndex), selectedSlotIndex);
    mainSlot->TryPlayOpenOrActive();
    FomoBoxSmallSlot *slot = nullptr;
    for (int32_t i = 0; i < std::ssize(smallSlots); ++i) {
        if (TryGetSlot(i, slot))
            SetupSmallSlot(i, *slot);
    }
}

void FomoBoxMainPopup::OnOpenNowButtonClicked() {
    // While a reward flow is under way, a second tap could pay for another box.
    if (awaitingRewardFlow || !IsValidSlotIndex(selectedSlotIndex))
        return;
    // The price falls with the time. But if the configuration has raised it, this tap only shows the new price.
    if (Boxes()->GetOpenCostForBoxIndex(selectedSlotIndex) > mainSlot->ShownPrice())
        return mainSlot->SetupButtons(selectedSlotIndex);
    // Copied before the payment, since the opened box may no longer be at this index when
    // DoRewardFlow needs its key.
    const std::string assetKey = Boxes()->GetBoxAtIndex(selectedSlotIndex)->AssetKey.value_or("");
    FomoBoxService::RewardSource rewardSource;
    int32_t coinsNeeded = 0;
    bool clockCheckFailed = false, offline = false;
    // A failed payment has two outcomes: if coins are needed, the store opens with the box's full
    // price as its target, not with coinsNeeded; otherwise an error is shown.
    if (Boxes()->TryPayToOpenBox(selectedSlotIndex, rewardSource, coinsNeeded, clockCheckFailed, offline))
        DoRewardFlow(rewardSource, assetKey);
    else if (coinsNeeded >= 1)
        RequestStorePopup(Boxes()->GetOpenCostForBoxIndex(selectedSlotIndex));
    else
        ShowFailure(clockCheckFailed, offline, INTERNET_OPEN_ERROR);
}

void FomoBoxMainPopup::OnOpenButtonClicked() {
    if (awaitingRewardFlow)
        return;
    // Works on the box whose timer was started, whatever slot is selected. Its key is read before
    // the opening, as in OnOpenNowButtonClicked.
    const FomoBox *box = Boxes()->CurrentBox();
    const std::string assetKey = box ? box->AssetKey.value_or("") : "";
    FomoBoxService::RewardSource rewardSource;
    bool clockCheckFailed = false, offline = false;
    if (Boxes()->TryOpenCurrentBox(rewardSource, clockCheckFailed, offline))
        DoRewardFlow(rewardSource, assetKey);
    else
        ShowFailure(clockCheckFailed, offline, INTERNET_OPEN_ERROR);
}

void FomoBoxMainPopup::OnInfoButtonClicked() {
    Services::Popup()->DisplayImmediate(std::make_shared<FomoBoxInfoPopupConfig>());
}

void FomoBoxMainPopup::ShowFailure(bool clockCheckFailed, bool offline, std::string_view offlineKey) const {
    // The clock outranks the connection: if both flags are set, the player reads the clock
    // message. If neither is, he gets the general one. The caller's key words the offline message
    // for what he tried to do.
    ShowErrorMessage(clockCheckFailed ? CLOCK_ERROR : offline ? offlineKey : ERROR_OCCURRED);
}

void FomoBoxMainPopup::ShowErrorMessage(std::string_view key) {
    Services::Popup()->DisplayImmediate(BasicMessagePopupConfig::Trouble(std::string(key)));
}

void FomoBoxMainPopup::RequestStorePopup(int32_t price) {
    const auto context = std::make_shared<StoreContext>();
    context->SetStore("main_store");
    context->SetEntryPoint("COINS");
    context->SetTargetReward(std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), price));
    storeScriptablePopupSequencer->Execute({}, context);
}

// --- Rewards ---

bool FomoBoxMainPopup::TryGetRewardContainerTemplate(const std::string &assetKey,
                                                     Ref<AbstractRewardSetContainer> &container) const {
    // Tries the box's own key, then "silver", then the first template. With templates for "gold"
    // and "wood", the key "ruby" therefore gets the one for "gold". The result is false if the
    // list is empty, which also keeps begin() valid below, or if the chosen entry has no
    // container.
    container = nullptr;
    if (rewardContainerTemplates.empty())
        return false;
    const auto find = [&](std::string_view key) {
        return std::ranges::find(rewardContainerTemplates, key, &CustomRewardContainer::assetKey);
    };
    auto found = find(assetKey);
    if (found == rewardContainerTemplates.end())
        found = find("silver");
    container = (found == rewardContainerTemplates.end() ? rewardContainerTemplates.begin() : found)->container;
    return bool(container);
}

void FomoBoxMainPopup::DoRewardFlow(const FomoBoxService::RewardSource &rewardSource, const std::string &assetKey) {
    // Blocks both open buttons until SetupUI runs again, which happens through
    // OnRewardFlowShowComplete while boxes remain.
    awaitingRewardFlow = true;
    const ServiceRef<IRewardFlowManager> rewardFlow;
    Ref<AbstractRewardSetContainer> container;
    const bool hasContainer = TryGetRewardContainerTemplate(assetKey, container);
    // Both conditions are needed to show the rewards. If one fails, the log entry below tells
    // which.
    if (hasContainer && rewardFlow->HasRewards({rewardSource.get()})) {
        RewardShowOptions options;
        options.rewardSetData = std::make_shared<RewardSetData>();
        options.rewardSetData->alwaysUseContainer = options.rewardSetData->useContainerTween = true;
        options.rewardSetData->containerTweenReferenceTransform = rewardContainerTweenReference;
        options.rewardSetData->customContainerTemplate = container;
        options.onComplete = Delegate(this, &FomoBoxMainPopup::OnRewardFlowShowComplete);
        return rewardFlow->ShowPopup({rewardSource.get()}, options);
    }
    Services::GetLogger<FomoBoxMainPopup>().Error(
        "Rewards were granted for FomoBox with id {0} but no {1}", rewardSource->Id(),
        hasContainer ? "rewards exist in the RewardFlowManager" : "reward container matches asset key of " + assetKey);
}

void FomoBoxMainPopup::OnRewardFlowShowComplete() {
    // The opened box may have shifted the indices of the others, so the popup is rebuilt from the
    // service instead of updating one slot. With no box left, there is nothing to choose and it
    // closes.
    if (Boxes()->HasBoxes())
        RefreshPopup();
    else
        Close();
}

// --- Descriptions ---

void FomoBoxMainPopup::CustomRewardContainer::Describe(TypeDescription<CustomRewardContainer> type) {
    type.Fields<&CustomRewardContainer::assetKey, &CustomRewardContainer::container>();
}
void FomoBoxMainPopup::Describe(TypeDescription<FomoBoxMainPopup> type) {
    using Self = FomoBoxMainPopup;
    // The callbacks for the end of the box UI's clips are described on FomoBoxMainPopupAnimHelper
    // below, not here.
    type.Base<BasePopup>()
        .Interface<IPopUpDataSource>()
        .Fields<&Self::ftueController, &Self::uiAnimator, &Self::mainSlot, &Self::smallSlots, &Self::descriptionText,
                &Self::rewardContainerTweenReference, &Self::rewardContainerTemplates,
                &Self::storeScriptablePopupSequencer>()
        .Methods<&Self::OnStartTimerButtonClicked, &Self::OnOpenNowButtonClicked, &Self::OnOpenButtonClicked,
                 &Self::OnInfoButtonClicked>();
}
void FomoBoxMainPopupAnimHelper::Describe(TypeDescription<FomoBoxMainPopupAnimHelper> type) {
    type.Base<Component>()
        .Fields<&FomoBoxMainPopupAnimHelper::popup>()
        .Methods<&FomoBoxMainPopupAnimHelper::OnShowBoxUIDone, &FomoBoxMainPopupAnimHelper::OnHideBoxUIDone>();
}
DESCRIBED_TYPE(FomoBoxMainPopup, "Tarrowby.FomoBoxMainPopup")
DESCRIBED_TYPE(FomoBoxMainPopupAnimHelper, "Tarrowby.FomoBoxMainPopupAnimHelper")

}
