/*
 * Runs the parts of the quiz popup around the board: the title bar, the guide, the screen of a new
 * day and the question whether to leave. Bind hands over the popup and the model. After that, the
 * button handlers read the model and steer the popup through animator triggers, the function of
 * the cross and its visibility. The title bar also holds a function of the cross for analytics,
 * which VudaveroTitleXIDOverrider turns into the id of a click. GetShowTriggerHash uses the popup
 * and the model unchecked, so Bind has to come first.
 */
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroSharedController.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using XFunction = VudaveroPopup::XButtonFunction;

// --- The title ---

void VudaveroTitleUI::Bind(int32_t boardIndex) const {
    // With three titles and boardIndex 1, only the second is on. An index outside the list hides
    // them all.
    for (size_t i = 0; i < titleVersions.size(); ++i)
        titleVersions[i]->SetActive(int32_t(i) == boardIndex);
}

void VudaveroTitleUI::UpdateTimer(const VudaveroTaskQuestModel &model) const {
    if (timerText)
        timerText->SetText(model.EventTimeLeftText());
    if (timerBacking)
        timerBacking->SetSprite((model.IsFinalDay() ? timerBackingWarning : timerBackingNormal).Get());
}

void VudaveroTitleUI::SetXButtonActive(bool active) const {
    if (xButton)
        xButton->SetActive(active);
}
void VudaveroTitleUI::SetInfoButtonActive(bool active) const {
    if (infoButton)
        infoButton->SetActive(active);
}

void VudaveroTitleUI::SetXButtonFunctionForAnalytics(XButtonFunction function) {
    xButtonFunction = function;
    // Setting the usual function also drops a waiting one-time function, so a one-time function
    // has to be set after this call, not before it.
    xButtonFunctionOnlyOnce = XButtonFunction::None;
}

XFunction VudaveroTitleXIDOverrider::ButtonFunction() const {
    const XFunction once = titleUI->GetXButtonFunctionOnlyOnce();
    if (once == XFunction::None) {
        // A one-time function may be withdrawn after a single read, which leaves the count at 1.
        // Clearing it here lets the next one have its two reads again.
        resetCounter = 0;
        return titleUI->GetXButtonFunction();
    }
    // The value was fetched before the reset, so both reads return it. With HideRewardBarView set
    // for once, the first and second read give it, and the third gives the usual function.
    if (++resetCounter == 2) {
        titleUI->SetXButtonFunctionForAnalyticsOnlyOnce(XFunction::None);
        resetCounter = 0;
    }
    return once;
}

static std::string_view FunctionText(XFunction function) {
    switch (function) {
    case XFunction::HidePopup:
        return "Main_X";
    case XFunction::OptOut:
        return "Main_X_OptOut";
    case XFunction::Snooze:
        return "FTUE_Main_X_Snooze";
    case XFunction::HideRewardBarView:
    case XFunction::HideRewardBarViewAndDisableXButton:
        return "Main_X_Hide_Reward_Bar_View";
    // None, OptOutStay and Info have no text of their own and end up here.
    default:
        return "Unknown";
    }
}
std::optional<std::string> VudaveroTitleXIDOverrider::IdOverride() const {
    // Asking for the id counts as a read in ButtonFunction, so an additional call uses up a
    // one-time function sooner.
    return std::string(VudaveroPopup::analyticsPrefix).append(FunctionText(ButtonFunction()));
}

// --- To leave without a question ---

void VudaveroCloseOptOutUI::Bind(VudaveroPopup &popup, VudaveroTaskQuestModel &task) {
    parentPopup = &popup;
    model = &task;
}

void VudaveroCloseOptOutUI::ExitNoAnswer() {
    if (!parentPopup)
        return;
    // There are three ways out: without a model or the right to opt out, the popup just closes. If
    // no question is due, the player is opted out at once. Otherwise he is asked first, and
    // nothing is recorded until he chooses.
    if (!model || !model->CanOptOut())
        return parentPopup->Close();
    if (!model->ShouldShowOptOutPopup())
        return OptOutLeave();
    // While the question is open, the title's cross is hidden and its function is OptOutStay.
    // OptOutStay() undoes both, so a change here needs its counterpart there.
    parentPopup->SetCurrentXButtonFunction(XFunction::OptOutStay);
    VudaveroPopup::TrackSubview("Vudavero_Vudavero_Main_OptOut");
    parentPopup->SetTitleXButtonActive(false);
    parentPopup->SetTopLevelAnimatorTrigger(OPT_SHOW);
}

void VudaveroCloseOptOutUI::OptOutLeave() {
    // The model is told before the popup closes. Without a model, only the closing is left.
    if (model)
        model->OptOut();
    if (parentPopup)
        parentPopup->Close();
}

void VudaveroCloseOptOutUI::OptOutStay() {
    if (!parentPopup)
        return;
    parentPopup->SetTitleXButtonActive(true);
    parentPopup->SetTopLevelAnimatorTrigger(OPT_HIDE);
    parentPopup->SetCurrentXButtonFunction(XFunction::OptOut);
}

// --- Screens that belong to no board ---

void VudaveroSharedController::Bind(VudaveroPopup &popup, VudaveroTaskQuestModel &task) {
    parentPopup = &popup;
    taskModel = &task;
    ShowText(newDayOfText, newDayOfKey, task.DayNumber(), task.DayTotal());
    const int32_t mostTickets = task.MaxSweepsEntriesPerDay();
    ShowText(timeRunningOutText, timeRunningOutKey, mostTickets);
    ShowText(ftue4, FTUE4_KEY, mostTickets);
    ShowText(ftueIntro, FTUE_INTRO, mostTickets);
    const int32_t board = task.BoardIndex();
    // While the quiz is waiting or complete, the first title is shown, whatever the board index
    // says.
    sharedTitle->Bind(task.IsWaitingOrComplete() ? 0 : board);
    // The final quiz has no next board to announce, so the text is emptied. If the label is
    // missing, the other branch runs, but ShowText ignores a missing label.
    if (task.IsFinalVudavero() && boardClearText)
        boardClearText->SetText("");
    else
        ShowText(boardClearText, BOARD_CLEAR_KEY, VudaveroTaskQuestModel::BoardTitleText(board + 1));
}

// Does more than choose: it also reports the screen to analytics and may change the function of
// the cross, so it should run once for each opening. An unfinished guide takes precedence over the
// screen of a new day.
NameHash VudaveroSharedController::GetShowTriggerHash() {
    if (taskModel->IsMainFTUEComplete()) {
        if (!taskModel->ShouldShowNewDayScreen())
            return SHOW_TRIGGER;
        VudaveroPopup::TrackSubview(
            Format("{0}_Main_NewDay_Day{1}", VudaveroPopup::analyticsPrefix, taskModel->DayNumber()));
        return SHOW_NEW_DAY_KEY;
    }
    // Set before the sweepstake is checked, because both forms of the guide can be left by
    // snoozing. Without a sweepstake, the guide starts straight on its info page.
    parentPopup->SetCurrentXButtonFunction(XFunction::Snooze);
    if (!taskModel->SweepstakesActive())
        return FTUE_INFO_SHOW;
    VudaveroPopup::TrackSubview("Vudavero_FTUE_Main");
    return FTUE_SHOW;
}

void VudaveroSharedController::BindEndScreenText() const {
    const int32_t tickets = taskModel->TicketsEarned();
    if (ftueEndText)
        ftueEndText->SetText(translationService->TranslatePlural(FTUE_END_KEY, tickets, tickets));
}

void VudaveroSharedController::OnSecond() const {
    // The tick can do nothing before Bind has set the model.
    if (!taskModel)
        return;
    sharedTitle->UpdateTimer(*taskModel);
    if (newBoardsInText)
        newBoardsInText->SetText(taskModel->NewDaysInText());
}

void VudaveroSharedController::ExitFTUE() {
    if (!taskModel)
        return parentPopup->Close();
    // If the guide can't be put off any more, it goes on instead of closing. Without a sweepstake, it has only the info
    // page.
    if (!taskModel->CanSnoozeMainFTUE())
        return taskModel->SweepstakesActive() ? ContinueFTUE() : OnInfoContinueButton();
    taskModel->SnoozeMainFTUE();
    parentPopup->Close();
}

void VudaveroSharedController::ContinueFTUE() {
    if (!taskModel)
        return parentPopup->Close();
    // On the info page the cross is hidden, and its function moves on from Snooze to OptOut.
    parentPopup->SetTitleXButtonActive(false);
    parentPopup->SetCurrentXButtonFunction(XFunction::OptOut);
    parentPopup->SetTopLevelAnimatorTrigger(FTUE_INFO_SHOW);
}

void VudaveroSharedController::CloseNewDay() {
    if (!taskModel)
        return parentPopup->Close();
    // If the event is about to expire, the warning's trigger is set in place of the one that hides
    // the new day's screen. Only one of the two is sent.
    if (!taskModel->ShouldShowEventExpirationWarning())
        return parentPopup->SetTopLevelAnimatorTrigger(HIDE_NEW_DAY_KEY);
    VudaveroPopup::TrackSubview("Vudavero_Main_LastDay");
    parentPopup->SetTopLevelAnimatorTrigger(FTUE_EXPIRE_KEY);
}

void VudaveroSharedController::OnInfoContinueButton() {
    if (!taskModel)
        return parentPopup->Close();
    // The cross comes back here only if the model already counts the guide as complete. A player
    // still in the guide goes on without it.
    if (taskModel->IsMainFTUEComplete())
        parentPopup->SetTitleXButtonActive(true);
    parentPopup->SetTopLevelAnimatorTrigger(HIDE_INFO);
    parentPopup->SetCurrentXButtonFunction(XFunction::OptOut);
}

// --- Descriptions ---

void VudaveroTitleUI::Describe(TypeDescription<VudaveroTitleUI> type) {
    using Self = VudaveroTitleUI;
    type.Base<Component>()
        .Fields<&Self::titleVersions, &Self::timerText, &Self::timerBacking, &Self::timerBackingNormal,
                &Self::timerBackingWarning, &Self::xButton, &Self::infoButton>()
        .Methods<&Self::SetXButtonFunctionForAnalytics, &Self::SetXButtonFunctionForAnalyticsOnlyOnce>();
}
void VudaveroTitleXIDOverrider::Describe(TypeDescription<VudaveroTitleXIDOverrider> type) {
    type.Base<Component>().Fields<&VudaveroTitleXIDOverrider::titleUI>();
}
void VudaveroCloseOptOutUI::Describe(TypeDescription<VudaveroCloseOptOutUI> type) {
    using Self = VudaveroCloseOptOutUI;
    type.Base<Component>().Methods<&Self::ExitNoAnswer, &Self::OptOutLeave, &Self::OptOutStay>();
}
void VudaveroSharedController::Describe(TypeDescription<VudaveroSharedController> type) {
    using Self = VudaveroSharedController;
    // The popup and the model aren't listed among the fields, since Bind supplies them at run
    // time.
    type.Base<Component>()
        .Fields<&Self::sharedTitle, &Self::ftueIntro, &Self::ftue4, &Self::boardClearText, &Self::newBoardsInText,
                &Self::newDayOfText, &Self::timeRunningOutText, &Self::ftueEndText, &Self::newDayOfKey,
                &Self::timeRunningOutKey>()
        .Methods<&Self::ExitFTUE, &Self::ContinueFTUE, &Self::CloseNewDay, &Self::OnInfoContinueButton,
                 &Self::CloseDailyDoubleFTUE, &Self::ClosePopup, &Self::GoToTermsAndConditions, &Self::OnTitleXButton,
                 &Self::OnTitleInfoButton>();
}
DESCRIBED_TYPE(VudaveroTitleUI, "Tarrowby.VudaveroTitleUI")
DESCRIBED_TYPE(VudaveroTitleXIDOverrider, "Tarrowby.VudaveroTitleXIDOverrider")
DESCRIBED_TYPE(VudaveroCloseOptOutUI, "Tarrowby.VudaveroCloseOptOutUI")
DESCRIBED_TYPE(VudaveroSharedController, "Tarrowby.VudaveroSharedController")
DESCRIBED_ENUM(XFunction, "Tarrowby.VudaveroPopup.XButtonFunction", {"HidePopup", XFunction::HidePopup},
               {"OptOut", XFunction::OptOut}, {"Snooze", XFunction::Snooze},
               {"HideRewardBarView", XFunction::HideRewardBarView},
               {"HideRewardBarViewAndDisableXButton", XFunction::HideRewardBarViewAndDisableXButton},
               {"None", XFunction::None}, {"OptOutStay", XFunction::OptOutStay}, {"Info", XFunction::Info})

}
