#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/EventKit/Components/EventComponentDrivers.h"
#include "Game/EventKit/Popups/EventPopup.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

#include "Engine/UI/Screens/PopupAnimatorStates.h"

namespace Tarrowby {

// The part of BaseRecurringEventPopup that needs no configuration's class. It finds the task and its event, gives the
// task to the parts of the popup, and chooses how the popup begins: by which trigger it is shown.
class RecurringEventPopup : public PopupOfEvent<TwoLayoutPopup>, public IPopUpDataSource {
public:
    static constexpr std::string_view SHOW = "show";
    static constexpr std::string_view SHOW_FTUE = "show_ftue";
    static constexpr std::string_view SHOW_INFO_NEW = "show_new";
    static constexpr std::string_view SHOW_TIME_IS_RUNNING_OUT = "show_timerunningout";
    static constexpr std::string_view SHOW_SOLVED = "show_solved";
    static constexpr std::string_view SHOW_INFO_END = "show_info_end";
    static constexpr std::string_view SHOW_WAIT = "show_wait";

    // For the popup's clips and buttons: the next task is to be shown.
    void LoadNextEvent() { loadNextEvent.Raise(); }
    Signal<RecurringEventPopup> loadNextEvent;

    // With the state that its animator is in.
    std::string GetPopupCd(std::string_view key) const override;

    static void Describe(TypeDescription<RecurringEventPopup> type);

protected:
    bool Setup() override;
    // The task while there is one, also for an event: its clock is the one that runs out for the player.
    void SetModel(Norvex::IEventModel *newModel) override;

    // By the state of the task.
    virtual void UpdateDefaultState() { showTriggerHash = SHOW; }
    virtual void UpdateRewardsGrantedState() {}
    virtual void UpdateInProgressState() { showTriggerHash = SHOW; }
    virtual void UpdateLockedState() { showTriggerHash = SHOW_WAIT; }
    // These come before those.
    virtual void OnFTUEShown();
    virtual void OnShowEndScreen() { showTriggerHash = SHOW_INFO_END; }
    // The parts have their quest.
    virtual void SetupExtraModule() {}

    // None once the event has gone.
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

// The base of the popups of events with recurring tasks, by the class of the configuration. That may name the event or
// its task.
template <std::derived_from<EventPopupConfig> TConfig>
using BaseRecurringEventPopup = AutoRotatingPopup<TConfig, Norvex::CanvasView, RecurringEventPopup>;

}
