#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Components/EventComponentDrivers.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

#include "Engine/UI/Screens/PopupAnimatorStates.h"

namespace Tarrowby {

// The part of BaseRecurringEventPopup that is the same for all configurations. It gives the event's task to the popup's
// components, and chooses the animator trigger that shows the popup.
class RecurringEventPopup : public PopupOfEvent<TwoLayoutPopup>, public IPopUpDataSource {
public:
    static constexpr std::string_view SHOW = "show";
    static constexpr std::string_view SHOW_FTUE = "show_ftue";
    static constexpr std::string_view SHOW_INFO_NEW = "show_new";
    static constexpr std::string_view SHOW_TIME_IS_RUNNING_OUT = "show_timerunningout";
    static constexpr std::string_view SHOW_SOLVED = "show_solved";
    static constexpr std::string_view SHOW_INFO_END = "show_info_end";
    static constexpr std::string_view SHOW_WAIT = "show_wait";

    // Called by the popup's clips and buttons when the next task is to be shown.
    void LoadNextEvent() { loadNextEvent.Raise(); }
    Signal<RecurringEventPopup> loadNextEvent;

    // Returns the popup's name for analytics: the key, followed by the state of the animator.
    std::string GetPopupCd(std::string_view key) const override;

    static void Describe(TypeDescription<RecurringEventPopup> type);

protected:
    bool Setup() override;
    // While the event's task is active, the task becomes the model, so that the popup shows the task's time and not the
    // event's.
    void SetModel(Norvex::IEventModel *newModel) override;

    // These choose how the popup begins, each for one state of the task.
    virtual void UpdateDefaultState() { showTriggerHash = SHOW; }
    virtual void UpdateRewardsGrantedState() {}
    virtual void UpdateInProgressState() { showTriggerHash = SHOW; }
    virtual void UpdateLockedState() { showTriggerHash = SHOW_WAIT; }
    // Called when a guide is due, in place of the function for the task's state. OnShowEndScreen is called in the same
    // way when the end screen is due.
    virtual void OnFTUEShown();
    virtual void OnShowEndScreen() { showTriggerHash = SHOW_INFO_END; }
    // Called when the popup's components have been given their quest.
    virtual void SetupExtraModule() {}

    // Null once the event has gone.
    RecurringTaskQuestModel *SubQuest() const { return subQuest.Get(); }
    RecurringTaskEventQuestModel *MainQuest() const { return mainQuest.Get(); }

    bool closeSurveyTriggered = false;

private:
    bool FindQuests();
    void ChooseBeginning();

    Ref<Norvex::PopupAnimatorStateTracker> animatorState;
    Ref<BaseQuestModelComponentDriver> baseQuestModelComponentDriver;
    Ref<RecurringTaskQuestModel> subQuest;
    Ref<RecurringTaskEventQuestModel> mainQuest;
};

// The base of popups for events with recurring tasks. Their configuration may name the event or its task.
template <std::derived_from<EventPopupConfig> TConfig>
using BaseRecurringEventPopup = AutoRotatingPopup<TConfig, Norvex::CanvasView, RecurringEventPopup>;

}
