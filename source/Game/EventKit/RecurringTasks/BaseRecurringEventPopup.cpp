/*
 * Opens the popup of a recurring event by pairing the event with its task quest and choosing how
 * the popup begins. SetModel prefers the active task as model, and Setup then finds both quests
 * from whichever one the model is. The task goes to the components before the beginning is chosen.
 */
#include "Game/EventKit/RecurringTasks/BaseRecurringEventPopup.h"

#include "Game/EventKit/Quests/QuestGuides.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

bool RecurringEventPopup::Setup() {
    if (!PopupOfEvent::Setup())
        return false;
    if (animatorState)
        animatorState->Reset();
    // Everything after this uses both quests without checking them for null.
    if (!FindQuests())
        return false;
    baseQuestModelComponentDriver->SetupComponents(subQuest.Get());
    SetupExtraModule();
    closeSurveyTriggered = false;
    ChooseBeginning();
    return true;
}

static RecurringTaskQuestModel *TaskOf(const RecurringTaskEventQuestModel &event) {
    const ServiceRef<IQuestModelManager> quests;
    return dynamic_cast<RecurringTaskQuestModel *>(quests->GetById(event.taskQuestId()));
}

void RecurringEventPopup::SetModel(IEventModel *newModel) {
    const auto *const event = dynamic_cast<RecurringTaskEventQuestModel *>(newModel);
    auto *const task = event && event->State() == QuestModelState::InProgress ? TaskOf(*event) : nullptr;
    PopupOfEvent::SetModel(task && task->IsActive() ? task : newModel);
}

// Starts from the event or from the task and looks up the other; fails if either is missing.
bool RecurringEventPopup::FindQuests() {
    subQuest = dynamic_cast<RecurringTaskQuestModel *>(Model());
    mainQuest = dynamic_cast<RecurringTaskEventQuestModel *>(Model());
    if (mainQuest)
        subQuest = TaskOf(*mainQuest);
    else if (subQuest)
        mainQuest = subQuest->MainQuest();
    return subQuest && mainQuest;
}

void RecurringEventPopup::ChooseBeginning() {
    // The end screen goes before the guide, and both before the task's state. Passing true counts
    // a showing, so this must run once for each opening.
    if (mainQuest->ShouldShowEndScreen(true))
        return OnShowEndScreen();
    if (mainQuest->ShouldShowFtue(true))
        return OnFTUEShown();
    switch (subQuest->State()) {
    case QuestModelState::Locked:
        return UpdateLockedState();
    case QuestModelState::InProgress:
        return UpdateInProgressState();
    case QuestModelState::RewardsGranted:
        return UpdateRewardsGrantedState();
    default:
        return UpdateDefaultState();
    }
}

void RecurringEventPopup::OnFTUEShown() {
    // The event's guide was due; the showing is counted for the task's guide as well.
    if (const QuestFtue *const guide = subQuest->Ftue())
        guide->IncrementShown(*subQuest);
    showTriggerHash = SHOW_FTUE;
}

std::string RecurringEventPopup::GetPopupCd(std::string_view key) const {
    // The key "quiz" gives "quiz_Intro" in a state named Intro, and "quiz_None" without a state.
    const DataId *const state = animatorState ? animatorState->CurrentState() : nullptr;
    return Format("{0}_{1}", key, state ? state->Name() : "None");
}

void RecurringEventPopup::Describe(TypeDescription<RecurringEventPopup> type) {
    type.Base<PopupOfEvent<TwoLayoutPopup>>()
        .Fields<&RecurringEventPopup::animatorState, &RecurringEventPopup::baseQuestModelComponentDriver>()
        .Methods<&RecurringEventPopup::LoadNextEvent>();
}

}
