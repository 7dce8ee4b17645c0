/*
 * Connects one harvest event's model to the screen that shows it, and turns the steps of that
 * screen into animator triggers. Setup picks the model, takes its opening data and binds the
 * controller; Display and OnShowComplete then start the visible part. A refresh binds the
 * controller again with newer data while the popup stays open, and OnHideComplete unbinds it at
 * the end.
 */
#include "Game/LiveEvents/CandiedOrchard/HarvestFestivalPopup.h"

#include "Game/EventKit/EventLookup.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestFestivalUIController.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/UI/Layout/OrientationComponents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

using namespace Norvex;

// --- Opening ---

// Prefers an event that has ended, since the player is told of the end only once, and may still have to see his last
// harvest.
HarvestSeasonMainQuestModel *HarvestFestivalPopup::ChooseQuest() const {
    // The first ended event wins at once. Otherwise a later match replaces an earlier one, so of
    // two running events the last in the list is chosen. Null means that there is nothing to open,
    // and Setup then fails.
    HarvestSeasonMainQuestModel *chosen = nullptr;
    for (auto *quest : FindModels<HarvestSeasonMainQuestModel, IQuestModelManager>()) {
        const bool hasEnded = quest->HasExpiredEventState();
        if (hasEnded)
            return quest;
        if (quest->IsActive() || quest->HasQueuedPopupData())
            chosen = quest;
    }
    return chosen;
}

bool HarvestFestivalPopup::Setup() {
    if (!BasePopup::Setup())
        return false;
    questModel = ChooseQuest();
    if (!questModel)
        return false;
    // Resets the animator, as the popup may have been closed during an animation.
    GetComponent<Animator>()->Rebind();
    HarvestFestivalUIController::PopupData data = questModel->OpeningPopupData();
    // These flags are read before the data is moved into the controller below.
    resetWaterCan = data.LevelCompleted || data.CurrentState == HarvestSeasonMainQuestModel::TaskState::PlayLevel;
    isFtue = !data.FtueComplete;
    showTriggerHash = isFtue ? NameHash("show_main_FTUE") : NameHash("Show");
    SetInitialRTCameraSize();
    componentBinder.Setup(questModel.Get());
    if (uiController)
        uiController->Bind(*this, std::move(data));
    // Removed first, so that a second Setup without a Close in between doesn't leave two handlers.
    orientationHandlers.Remove();
    orientationHandlers.Add<ScreenOrientationChangeEvent>(this, &HarvestFestivalPopup::OnOrientationChanged);
    return true;
}

void HarvestFestivalPopup::Display() {
    BasePopup::Display();
    if (resetWaterCan)
        ResetWaterCan();
}

void HarvestFestivalPopup::OnShowComplete() {
    if (!questModel)
        return Close();
    BasePopup::OnShowComplete();
    uiController->OnShowComplete();
}

void HarvestFestivalPopup::BindComponents() {
    BasePopup::BindComponents();
    componentBinder.Bind();
}
void HarvestFestivalPopup::UnbindComponents() {
    componentBinder.Unbind();
    BasePopup::UnbindComponents();
}

void HarvestFestivalPopup::PullQuestStateAndRefreshUI() {
    if (!questModel)
        return Close();
    // UnBind has to come first: it takes off the handlers that Bind adds again, and drops the old
    // data.
    uiController->UnBind();
    isFtue = false;
    uiController->Bind(*this, questModel->GetOrGeneratePopupData());
    HideFtue();
}
// Ends the guide without a new binding, so that a harvest still waiting to be shown keeps its
// data.
void HarvestFestivalPopup::EndFtue() {
    isFtue = false;
    HideFtue();
}

// --- Closing ---

void HarvestFestivalPopup::Close() {
    orientationHandlers.Remove();
    BasePopup::Close();
}
// Unbinding waits until the popup is hidden, since its contents can still be seen while it closes.
void HarvestFestivalPopup::OnHideComplete() {
    uiController->UnBind();
    BasePopup::OnHideComplete();
}

void HarvestFestivalPopup::SnoozeQuest() {
    if (questModel)
        questModel->Snooze();
    Close();
}

// Ignored while another popup is the current one or this one is already hiding. During the guide
// the key puts the event off; otherwise it acts like the close button, which may first play a
// harvest.
void HarvestFestivalPopup::OnAndroidBackButton() {
    if (Services::Popup()->CurrentPopup() != this || Hiding())
        return;
    if (isFtue)
        SnoozeQuest();
    else
        uiController->OnXButtonPressed();
    DispatchAndroidBackButtonEvent();
}

// --- The animator ---

void HarvestFestivalPopup::SetTriggerHash(NameHash hash) const { GetComponent<Animator>()->SetTrigger(hash); }
void HarvestFestivalPopup::ResetPreviewTriggers() const {
    for (const NameHash &trigger : {showRewardPreviewHash, hideRewardPreviewHash})
        GetComponent<Animator>()->ResetTrigger(trigger);
}

void HarvestFestivalPopup::ShowRewardPreviewCallback() { uiController->ShowPreviewCallback(); }
void HarvestFestivalPopup::HideRewardPreviewCallback() { uiController->HidePreviewCallback(); }
void HarvestFestivalPopup::OnShowHarvestComplete() { uiController->TreeTapShowComplete(); }
void HarvestFestivalPopup::OnHideEventEndComplete() { uiController->OnHideEventEndScreen(); }

// --- Layout ---

void HarvestFestivalPopup::FitTree(bool isUpright) const {
    aspectRatioFitter->SetMode(isUpright ? AspectMode::HeightControlsWidth : AspectMode::FitInParent);
    AdjustWateringCan();
    uiController->ScaleUIParticles();
}
void HarvestFestivalPopup::SetInitialRTCameraSize() {
    FitTree(OrientationDetector::CurrentOrientation() == OrientationDetector::Orientation::Portrait);
}
void HarvestFestivalPopup::OnOrientationChanged(ScreenOrientationChangeEvent &event) {
    FitTree(event.NewScreenOrientation == ScreenOrientation::Portrait);
}

// With a moveFactor of 0.5, a screen 1000 high and 2000 wide has a ratio of 0.5 and gets the full
// shift; at a ratio of 0.4 it is 0.8 of that. From a ratio of 1 upwards the can returns to its
// anchor. The casts matter, as whole numbers would give 0 for each wide screen.
void HarvestFestivalPopup::AdjustWateringCan() const {
    const float ratio = float(Screen::Height()) / float(Screen::Width());
    wateringCan->SetAnchoredPosition(ratio < 1 ? wateringCanShift * (ratio / moveFactor) : Vector2());
}

std::string HarvestFestivalPopup::GetPopupCd(std::string_view) const {
    return questModel && questModel->TotalHarvests() == 0 ? "HarvestFestivalPopup_FTUE" : "HarvestFestivalPopup";
}

void HarvestFestivalPopup::Describe(TypeDescription<HarvestFestivalPopup> type) {
    using Self = HarvestFestivalPopup;
    type.Base<BasePopup>()
        .Fields<&Self::uiController, &Self::aspectRatioFitter, &Self::wateringCan, &Self::wateringCanShift,
                &Self::moveFactor, &Self::componentBinder>()
        .Methods<&Self::SnoozeQuest, &Self::ShowInfo, &Self::HideInfo, &Self::ShowFtue, &Self::HideHarvest,
                 &Self::ShowRewardPreviewCallback, &Self::HideRewardPreviewCallback, &Self::OnShowHarvestComplete,
                 &Self::OnHideEventEndComplete>();
}
DESCRIBED_TYPE(HarvestFestivalPopup, "Tarrowby.HarvestFestivalPopup")
DESCRIBED_EVENT_POPUP(HarvestFestivalPopupConfig)

}
