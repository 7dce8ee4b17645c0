/*
 * Runs the quiz popup between the quest model, the boards and the animator. Setup binds the parts
 * to the model and picks the trigger for the first screen; from then on triggers move the animator
 * from screen to screen, while buttons and clips call back into the popup. A single X button
 * serves several screens, so its current function is kept here and passed on to the titles for
 * analytics. Setup registers OnSecond with the ticker and OnHideComplete removes it, so the two
 * must stay paired.
 */
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroPopup.h"

#include "Game/Events/ClickEvents.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroMainUIController.h"
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroSharedController.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"

namespace Tarrowby {

using namespace Norvex;

DESCRIBED_EVENT_POPUP(VudaveroPopupConfig)

// --- Opening ---

bool VudaveroPopup::Setup() {
    // The cast gives null for a model of another type, and Setup then fails before a part is bound
    // or the ticker is followed.
    auto *const task = Base::Setup() ? dynamic_cast<VudaveroTaskQuestModel *>(Model()) : nullptr;
    if (!task)
        return false;
    FinishedPostRewardTierAnim = FinishedPostRewardEarnedAnim = false;
    // Asked once before the loop, so that each board gets the same answer.
    const bool showsRewardGuide = task->ShouldShowRewardsFTUE();
    for (const Ref<VudaveroMainUIController> &board : uiControllers)
        board->Bind(*task, showsRewardGuide);

    // The final board's sound wins over the normal one, which is kept for a board without answers.
    // A half-played board gets None and stays silent.
    const bool isChoosing = task->IsActive() && task->CanOptOut();
    vudaveroSoundState = VudaveroSoundState::None;
    if (isChoosing && task->IsFinalVudavero())
        vudaveroSoundState = VudaveroSoundState::FinalVudavero;
    else if (isChoosing && task->TotalBoardProgress() == 0)
        vudaveroSoundState = VudaveroSoundState::NormalVudavero;

    closeOptOutUI->Bind(*this, *task);
    sharedController->Bind(*this, *task);
    SetTitleInfoButtonActive(true);
    SetTitleXButtonActive(true);
    SetCurrentXButtonFunction(isChoosing ? XButtonFunction::OptOut : XButtonFunction::HidePopup);
    // Must come after the buttons are switched on above: for a question that is still open,
    // BindChoiceData switches them off again.
    showTriggerHash = ChooseBeginning(*task);

    // Updates the parts at once instead of leaving them until the ticker's first call.
    OnSecond();
    SecondTicker::Follow({this, &VudaveroPopup::OnSecond});
    return true;
}

// The order of the checks sets their priority: the end screen, then the wait for new boards, then
// a question that was chosen but not yet answered. Otherwise the shared controller picks the
// trigger.
NameHash VudaveroPopup::ChooseBeginning(VudaveroTaskQuestModel &task) {
    if (task.ShouldShowEventEndScreen()) {
        BindEndScreen();
        return FTUE_END;
    }
    if (task.IsWaitingOrComplete()) {
        TrackSubview("Vudavero_Main_DailyLimit");
        return SHOW_WAITING_FOR_NEW_BOARDS;
    }
    int32_t question = 0, category = 0;
    // GetSelectedQuestion takes the question first, while IsDailyDouble and BindChoiceData take
    // the category first. Both are plain integers, so a swap would still compile.
    if (task.IsActive() && task.BoardStateExternal() == VudaveroTaskQuestModel::BoardStateEnum::AnswerQuestion &&
        task.GetSelectedQuestion(question, category)) {
        BindChoiceData(category, question);
        return task.IsDailyDouble(category, question) ? SHOW_DAILY_DOUBLE_IMMEDIATE
                                                      : VudaveroMainUIController::SHOW_CLUE;
    }
    return sharedController->GetShowTriggerHash();
}

void VudaveroPopup::OnShowComplete() {
    Base::OnShowComplete();
    for (const Ref<VudaveroMainUIController> &board : uiControllers)
        board->PlayBoardUpdateAnimations();
}

// Calls the base class last, since that may open the popup again at once.
void VudaveroPopup::OnHideComplete() {
    SecondTicker::Leave({this, &VudaveroPopup::OnSecond});
    Base::OnHideComplete();
}

void VudaveroPopup::OnSecond() {
    for (const Ref<VudaveroMainUIController> &board : uiControllers)
        board->OnSecond();
    sharedController->OnSecond();
}

// --- Title buttons ---

void VudaveroPopup::OnXButton() {
    switch (currXButtonFunction) {
    case XButtonFunction::HidePopup:
        return Close();
    case XButtonFunction::OptOut:
        return closeOptOutUI->ExitNoAnswer();
    case XButtonFunction::Snooze:
        return sharedController->ExitFTUE();
    case XButtonFunction::HideRewardBarView:
    case XButtonFunction::HideRewardBarViewAndDisableXButton: {
        // Kept in a local, since the next call overwrites currXButtonFunction with OptOut.
        const XButtonFunction function = currXButtonFunction;
        SetCurrentXButtonFunction(XButtonFunction::OptOut);
        // Comes after SetCurrentXButtonFunction, which has just given the titles OptOut; this
        // replaces it for one report with the function carried out here.
        SetTitleXAnalyticsOnce(function);
        if (function == XButtonFunction::HideRewardBarViewAndDisableXButton)
            SetTitleXButtonActive(false);
        return SetTopLevelAnimatorTrigger(HIDE_REWARD_BAR);
    }
    case XButtonFunction::None:
        return;
    case XButtonFunction::OptOutStay:
        return closeOptOutUI->OptOutStay();
    case XButtonFunction::Info:
        return sharedController->OnInfoContinueButton();
    }
}

void VudaveroPopup::OnAndroidBackButton() {
    // OptOutStay and Info still work through the back button while the X button is off.
    // OnInfoButton, for one, turns the X button off and sets Info, so back then continues from the
    // info screen.
    if (!xButtonEnabled && currXButtonFunction != XButtonFunction::OptOutStay &&
        currXButtonFunction != XButtonFunction::Info)
        return Base::OnAndroidBackButton();
    OnXButton();
    DispatchAndroidBackButtonEvent();
}

// Returns all titles. The title that all screens share comes first.
std::vector<VudaveroTitleUI *> VudaveroPopup::Titles() const {
    std::vector<VudaveroTitleUI *> titles{sharedController->SharedTitle()};
    for (const Ref<VudaveroMainUIController> &board : uiControllers)
        titles.push_back(board->MainTitle());
    return titles;
}

void VudaveroPopup::SetCurrentXButtonFunction(XButtonFunction function) {
    // Change the function through this method and not through the field, or the titles would
    // report the old one.
    currXButtonFunction = function;
    for (VudaveroTitleUI *title : Titles())
        title->SetXButtonFunctionForAnalytics(function);
}
void VudaveroPopup::SetTitleXAnalyticsOnce(XButtonFunction function) {
    for (VudaveroTitleUI *title : Titles())
        title->SetXButtonFunctionForAnalyticsOnlyOnce(function);
}
void VudaveroPopup::SetTitleXButtonActive(bool active) {
    // OnAndroidBackButton reads this flag to decide whether back may act as the X button.
    xButtonEnabled = active;
    for (const VudaveroTitleUI *title : Titles())
        title->SetXButtonActive(active);
}
void VudaveroPopup::SetTitleInfoButtonActive(bool active) {
    // Reaches the boards' own titles only; the shared title is left as it is.
    for (const Ref<VudaveroMainUIController> &board : uiControllers)
        board->MainTitle()->SetInfoButtonActive(active);
}

void VudaveroPopup::OnInfoButton() {
    TrackSubview("Vudavero_Main_Info");
    SetTitleXButtonActive(false);
    SetTopLevelAnimatorTrigger(SHOW_INFO);
    SetCurrentXButtonFunction(XButtonFunction::Info);
}

// --- Screens and sounds ---

void VudaveroPopup::BindChoiceData(int32_t category, int32_t question) {
    // Both buttons stay off until something switches them on again, such as a clip through
    // EnableTitleXButton.
    SetTitleXButtonActive(false);
    SetTitleInfoButtonActive(false);
    for (const Ref<VudaveroMainUIController> &board : uiControllers)
        board->BindChoiceData(category, question);
}
void VudaveroPopup::BindAnswerData(const VudaveroTaskQuestModel::AnswerResultData &answerData) {
    for (const Ref<VudaveroMainUIController> &board : uiControllers)
        board->BindAnswerData(answerData);
}
void VudaveroPopup::BindEndScreen() {
    sharedController->BindEndScreenText();
    TrackSubview("Vudavero_End_Screen");
}

// The state isn't cleared after playing, so a second call plays the same sound again unless
// SetSoundState or the next Setup has changed it.
void VudaveroPopup::PlaySoundState() const {
    if (vudaveroSoundState == VudaveroSoundState::None)
        return;
    const bool isDouble = vudaveroSoundState == VudaveroSoundState::DailyDouble;
    // NormalVudavero and FinalVudavero share the gameboardFill sound. If the chosen sound is null,
    // nothing is played.
    if (SoundDefinition *const sound = (isDouble ? dailyDouble : gameboardFill).Get())
        Services::Sound()->PlaySound(sound, 0.5f);
}

void VudaveroPopup::SetTopLevelAnimatorTrigger(std::string_view trigger) {
    GetComponent<Animator>()->SetTrigger(trigger);
}

void VudaveroPopup::TrackSubview(std::string id) {
    PopupSubViewDisplayedEvent event;
    event.itemID = std::move(id);
    Services::Event()->Dispatch(event);
}

void VudaveroPopup::Describe(TypeDescription<VudaveroPopup> type) {
    using Self = VudaveroPopup;
    // The methods listed are the ones that the header keeps for buttons and clips.
    type.Base<Base>()
        .Fields<&Self::uiControllers, &Self::sharedController, &Self::closeOptOutUI, &Self::dailyDouble,
                &Self::gameboardFill>()
        .Methods<&Self::OnXButton, &Self::OnInfoButton, &Self::OnInfoContinueButton, &Self::EnableTitleXButton,
                 &Self::DisableTitleXButton, &Self::SetSoundState, &Self::PlaySoundState,
                 &Self::SetTopLevelAnimatorTrigger>();
}
DESCRIBED_TYPE(VudaveroPopup, "Tarrowby.VudaveroPopup")
DESCRIBED_ENUM(VudaveroSoundState, "Tarrowby.VudaveroSoundState", {"None", VudaveroSoundState::None},
               {"NormalVudavero", VudaveroSoundState::NormalVudavero}, {"DailyDouble", VudaveroSoundState::DailyDouble},
               {"FinalVudavero", VudaveroSoundState::FinalVudavero})

}
