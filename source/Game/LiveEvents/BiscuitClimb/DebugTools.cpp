/*
 * Builds a debug page for one climb, with buttons that simulate play, labels that show the climb's
 * values and rows that count down its time windows. Labels, buttons and timers look the climb up
 * afresh through FindClimb whenever they run, so the page stays usable when the climb ends or
 * appears later. The page refreshes when the task sequencer reports a change of state, and in
 * between OnSecond updates the running timers. When one of them runs out, OnSecond updates the
 * sequencer, whose event in turn leads to the next refresh.
 */
#include "Game/EventKit/Components/SimpleWinStreakTrackerComponent.h"
#include "Game/EventKit/Tasks/EventTaskSequencer.h"
#include "Game/EventKit/Tasks/EventTaskSequencerValidators.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbQuestModel.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbSubQuestModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Time.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

using namespace Norvex;

DESCRIBED_ENUM(BiscaneClimbSubQuestType, "Tarrowby.BiscaneClimbSubQuestType",
               {"Tiers", BiscaneClimbSubQuestType::Tiers}, {"Champion", BiscaneClimbSubQuestType::Champion})

// Lets testers play one of the two climbs (the ladder of tiers, or the champions' climb), and shows its state.
class BiscaneClimbDebugWidget final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<BiscaneClimbDebugWidget> type) {
        type.Base<AbstractCanvasTool>().Fields<&BiscaneClimbDebugWidget::SubQuestModelType>();
    }

private:
    using Climb = BiscaneClimbSubQuestModel;
    using States = std::vector<EventTaskState>;

    // A row with the time left in a window of the climb. It counts down only while the climb is in one of the given
    // states.
    struct Timer {
        // Also serves as the row's name on the page. The view refers to a string literal, so the
        // text outlives the timer.
        std::string_view label;
        // Returns the milliseconds left. A value below 1 means that the window is over.
        int64_t (*left)(const Climb &climb);
        States states;
        DebugRow row = {};
        // Set by Begin on each refresh of the row and read by OnSecond, which skips timers that
        // aren't live.
        bool isLive = false;

        std::string Text(const Climb &climb) const;
        std::string Begin(const Climb &climb);
    };

    // The climb of the type SubQuestModelType, or null.
    Climb *FindClimb() const;
    void AddActions(const DebugForm &page, const DebugForm &buttons);
    void AddLabels(const DebugForm &page);
    void AddTimers(const DebugForm &labels);
    void OnSecond();

    // Selects the climb for the whole page: title, labels, timers and the simulated actions go by
    // it. The key buttons act on the whole event instead.
    BiscaneClimbSubQuestType SubQuestModelType = BiscaneClimbSubQuestType::Tiers;
    // The text callbacks of the rows hold references to these elements, so the vector must not
    // grow, shrink or be reordered while the rows are in use.
    std::vector<Timer> timers;
    DebugRow lastButtonPress;
};
DESCRIBED_TYPE(BiscaneClimbDebugWidget, "Tarrowby.BiscaneClimbDebugWidget")

static BiscaneClimbQuestModel *FindWholeClimb() { return FindRunning<BiscaneClimbQuestModel>(); }

// Null in three cases: no event is running, it has no climb of this type, or that climb is of
// another class than the one the page works with.
BiscaneClimbSubQuestModel *BiscaneClimbDebugWidget::FindClimb() const {
    const BiscaneClimbQuestModel *const whole = FindWholeClimb();
    return whole ? dynamic_cast<Climb *>(whole->TryGetSubQuestModelOfType(SubQuestModelType)) : nullptr;
}

void BiscaneClimbDebugWidget::BindOrGenerateUI(DebugForm &page) {
    // Brings the state up to date before the labels read it for the first time.
    if (Climb *climb = FindClimb())
        climb->UpdateEventTaskSequencer();
    page.Title(SubQuestModelType == BiscaneClimbSubQuestType::Champion ? "Champions' Climb" : "Biscuit Climb");
    // Created ahead of the labels to take its place on the page, but filled after them.
    const auto buttons = page.Flow();
    AddLabels(page);
    AddActions(page, buttons);
    // Reacts to changes of this climb only, yet to any change once the climb can't be found, so
    // that the page also notices its end. The callback copies the form, since the parameter's
    // reference may not last as long as the page.
    page.On<EventTaskSequencerStateChangeEvent>([this, page](const EventTaskSequencerStateChangeEvent &changed) {
        const Climb *const climb = FindClimb();
        if (!climb || climb->Id() == changed.Id)
            page.Refresh();
    });
    page.RunEverySecondUntilClosed([this] { OnSecond(); });
}

// --- Debug actions ---

static void CheckClimbs(const DebugForm &page) {
    // The check comes first, because it may change the climbs and the refresh should show the
    // result.
    ServiceRef<QuestStateController>()->Check();
    page.Refresh();
    Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
}

void BiscaneClimbDebugWidget::AddActions(const DebugForm &page, const DebugForm &buttons) {
    using enum EventTaskState;
    using Tracker = ISimpleWinStreakTracker;
    // Adds a button that acts only in the given states. The state is tested at the press, not when
    // the button is made, as it can change in between. The inner lambda copies name, states and
    // action: it lives on in the button after AddActions has returned, and some callers pass a
    // temporary list.
    const auto simulate = [&, this](std::string_view caption, std::string name, const States &states, auto action,
                                    std::vector<std::string> refreshes = {}) {
        buttons.Button(caption,
                       [this, name, states, action] {
                           Climb *const climb = FindClimb();
                           // In another state the press has no effect, and the label of the last
                           // press keeps its text.
                           if (!climb || std::ranges::count(states, climb->CurrentModelTaskState()) == 0)
                               return;
                           lastButtonPress.Show(name);
                           // Decided at compile time from the action's parameter. Opt In takes the
                           // climb itself, while the level actions take the win streak tracker and
                           // are skipped if the climb has no such component.
                           if constexpr (std::is_invocable_v<decltype(action), Climb &>)
                               action(*climb);
                           else if (Tracker *tracker = climb->GetComponent<SimpleWinStreakTrackerComponent>())
                               action(*tracker);
                       },
                       {.name = name, .refreshes = std::move(refreshes)});
    };
    // A lost tier still accepts the end of a level, whereas loading a level and using a move need
    // InProgress.
    const States played{InProgress, Lost};
    // Must match the name that AddLabels gives to the streak label.
    const std::vector<std::string> streak{"CurrentSimpleWinStreakCountLabel"};
    simulate("Opt In", "SimulateOptIn", {NotStarted, Prerequisite}, [](Climb &climb) { climb.OptIn(); });
    simulate("Load Level", "SimulateLevelLoadComplete", {InProgress},
             [](Tracker &tracker) { tracker.SimulateLoadLevelComplete(); });
    simulate("Use Move", "SimulateLevelMoveConsume", {InProgress},
             [](Tracker &tracker) { tracker.SimulateLevelMoveConsume(); });
    simulate("Win", "SimulateLevelWon", played, [](Tracker &tracker) { tracker.SimulateLevelWon(1); }, streak);
    simulate("Lose", "SimulateLevelLost", played, [](Tracker &tracker) { tracker.SimulateLevelLost(); }, streak);
    simulate("Quit", "SimulateLevelQuit", played, [](Tracker &tracker) { tracker.SimulateLevelQuit(); }, streak);

    // Buttons that end with this call show RefreshView as the last press instead of their own
    // name. It captures the form by value because the handlers keep copies of it.
    const auto refreshView = [page, this] {
        CheckClimbs(page);
        lastButtonPress.Show("RefreshView");
    };
    buttons.Button("Refresh", refreshView, {.name = "RefreshView"});
    const auto addKeys = [&](std::string_view caption, std::string name, auto change) {
        buttons.Button(caption,
                       [=] {
                           // Keys belong to the whole event, so the type of climb chosen for the
                           // page doesn't matter here. std::invoke lets the change be either a
                           // lambda or a pointer to a member function. The refresh follows even if
                           // no event is running.
                           if (BiscaneClimbQuestModel *whole = FindWholeClimb())
                               std::invoke(change, *whole);
                           refreshView();
                       },
                       {.name = std::move(name)});
    };
    addKeys("Add Key", "IncrementGoldenKeys",
            [](BiscaneClimbQuestModel &whole) { whole.IncrementGoldenKeysCount(1, true); });
    addKeys("No Keys", "ZeroGoldenKeys", &BiscaneClimbQuestModel::ConsumeAllGoldenKeys);
    buttons.Button("Next Tier",
                   [this, refreshView] {
                       if (Climb *climb = FindClimb())
                           climb->IncrementTier();
                       refreshView();
                   },
                   {.name = "IncrementTier"});
    buttons.Button("First Tier",
                   [this] {
                       // Shows its own name and, unlike Next Tier, doesn't call refreshView.
                       lastButtonPress.Show("ZeroTier");
                       if (Climb *climb = FindClimb())
                           climb->ZeroTier();
                   },
                   {.name = "ZeroTier"});
}

// --- Labels with the climb's values ---

using Helper = OptInEventTaskSequencerDataHelper;

// This function and the four after it share the signature of Timer::left, so that AddTimers can
// store their addresses in the table. They compare against the current time on every call.
static int64_t OptInLeft(const BiscaneClimbSubQuestModel &climb) {
    return Helper::GetRemaining(climb.CurrentOptInStartedVal(), climb.OptInVal(),
                                DateTimeUtil::GetUnixTimeInMilliseconds());
}
// Counts from the end of the opt-in window in which the tier was won, so it has a meaning only
// after a win.
static int64_t TillNextOptIn(const BiscaneClimbSubQuestModel &climb) {
    return Helper::GetTillNextOptInRemaining(climb.OptInEndWonVal(), DateTimeUtil::GetUnixTimeInMilliseconds());
}
static int64_t TaskLeft(const BiscaneClimbSubQuestModel &climb) {
    return Helper::GetRemaining(climb.CurrentTaskStartedVal(), climb.TaskVal(),
                                DateTimeUtil::GetUnixTimeInMilliseconds());
}
static int64_t LockedLeft(const BiscaneClimbSubQuestModel &climb) {
    return Helper::GetRemaining(climb.CurrentLockedStartedVal(), climb.LockedVal(),
                                DateTimeUtil::GetUnixTimeInMilliseconds());
}
static int64_t SuppressedLeft(const BiscaneClimbSubQuestModel &climb) {
    return Helper::GetSuppressionRemaining(climb.SuppressionRanges(), DateTimeUtil::GetUnixTimeInMilliseconds());
}

static std::string Waiting(std::string_view format, int64_t milliseconds) {
    return Format(format, TimeFormat::MillisecondsToStandardizedHumanReadable(milliseconds));
}

// An empty text means that the window of the present state has run out while the state itself
// hasn't changed yet. Invalid has two meanings, told apart by the wait: at least 1 ms until the
// next opt-in means a completed climb, otherwise the climb is probably not active.
static std::string DesignReadableState(const BiscaneClimbSubQuestModel &climb) {
    switch (climb.CurrentModelTaskState()) {
    case EventTaskState::Invalid:
        return TillNextOptIn(climb) >= 1 ? Waiting("Completed a climb! Waiting {0} to start", TillNextOptIn(climb))
                                         : "Invalid! Likely time is not active";
    case EventTaskState::Locked:
        return LockedLeft(climb) >= 1 ? Waiting("Locked! Waiting {0} to try again", LockedLeft(climb)) : "";
    case EventTaskState::NotStarted:
    case EventTaskState::Prerequisite:
        return OptInLeft(climb) >= 1 ? "Opt In state!" : "";
    case EventTaskState::InProgress:
        return TaskLeft(climb) >= 1 ? "In progress state!" : "";
    case EventTaskState::Won:
        return "Won! Time to claim rewards!";
    case EventTaskState::Lost:
        return "Lost! Waiting to see fall-in-lava animation";
    }
    return "";
}

static std::string GoldenKeys(const BiscaneClimbSubQuestModel &climb) {
    // Needs a running event, as the pointer isn't checked. The label calls this only after
    // FindClimb has found a climb, which it can do only through that event.
    const BiscaneClimbQuestModel &whole = *FindWholeClimb();
    if (climb.SubQuestModelType() == BiscaneClimbSubQuestType::Tiers)
        return Format("CurrentGoldenKeyCount: {0}", whole.InventoryGoldenKeysQuantity());
    return Format("Unlocked: {0} CurrentGoldenKeyCount: {1} CurrentReq: {2}", climb.Unlocked(),
                  whole.InventoryGoldenKeysQuantity(), whole.CurrencyRequirement());
}

static std::string LocalTime(int64_t unixMilliseconds) {
    // The division drops the milliseconds: 1,500,999 becomes 1,500 seconds.
    return ToText(DateTime::FromUnixSeconds(unixMilliseconds / 1000).ToLocal());
}

void BiscaneClimbDebugWidget::AddLabels(const DebugForm &page) {
    // Adds a label, which keeps its last text when the climb has gone.
    const auto addTo = [this](const DebugForm &place, std::string name, std::string_view format, auto read) {
        // Each label has its own string. The shared pointer keeps it alive together with the
        // callback and lets a const lambda write to it. It starts empty, which is what a label
        // shows if there was never a climb.
        const auto last = std::make_shared<std::string>();
        place.Text(
            [this, last, name, format, read] {
                // The format gets the label's name as {0} and the value as {1}. A format of "{1}"
                // therefore shows the value alone, and "{0}: {1}" puts the name in front.
                if (const Climb *climb = FindClimb())
                    *last = Format(format, name, std::invoke(read, *climb));
                return *last;
            },
            {.name = name});
    };
    addTo(page, "DesignReadableTaskModelStateLabel", "{1}", &DesignReadableState);
    // Kept in a member so that the button handlers can write to it. It is created here, before
    // AddActions adds the buttons that use it.
    lastButtonPress = page.Text("", {.name = "LastButtonPressLabel"});
    page.Text(
        [this] {
            return FindClimb() ? "SubQuestModel and OptInState validated"
                               : "HandleOnSecondTicker couldn't get subquest model";
        },
        {.name = "DebugLabel"});
    // Without a climb these labels are empty, and take no room in the flow.
    const auto facts = page.Flow();
    const auto add = [&](std::string name, std::string_view format, auto read) {
        addTo(facts, std::move(name), format, read);
    };
    add("SubQuestModelTypeLabel", "{0}: {1}", [](const Climb &climb) { return NameOf(climb.SubQuestModelType()); });
    add("StartTimeLabel", "{0} Local Time: {1}", [](const Climb &climb) { return LocalTime(climb.StartTimeMs()); });
    add("EndTimeLabel", "{0} Local Time: {1}", [](const Climb &climb) { return LocalTime(climb.EndTimeMs()); });
    // Called in the middle of the list so that the timers stand between the end time and the task
    // state.
    AddTimers(facts);
    add("CurrentSubQuestModelTaskStateLabel", "{0}: {1}",
        [](const Climb &climb) { return NameOf(climb.CurrentModelTaskState()); });
    // The raw state is shown as a number, and the state from CurrentState below by its name, so
    // the two can be compared.
    add("CurrentSubQuestModelStateLabel", "{0}: {1}", [](const Climb &climb) { return int32_t(climb.State()); });
    add("CurrentSubQuestModelPlayerFacingStateLabel", "{0}: {1}",
        [](const Climb &climb) { return NameOf(climb.CurrentState()); });
    // Uses the event without a null check, relying as GoldenKeys does on a climb having just been
    // found.
    add("CurrentParentQuestModelStateLabel", "{0}: {1}",
        [](const Climb &) { return int32_t(FindWholeClimb()->State()); });
    add("CurrentSimpleWinStreakCountLabel", "{0}: {1}", &Climb::CurrentWinStreakCount);
    add("CurrentTierNumberLabel", "{0}: {1}", [](const Climb &climb) {
        return Format("{0} CurrentTaskIndex: {1}", climb.CurrentTierNumber(), climb.TaskIndex());
    });
    add("CurrentGoldenKeysLabel", "{1}", &GoldenKeys);
    // One window ends exactly when the next one begins. Subtracting 1 gives the window in which the tier was won.
    add("OptInIterationWonLabel", "{0}: {1}", [](const Climb &climb) {
        // An end value of 0 stands for no win and gives -1. If windows of 1,000 ms start at 0, a
        // win in the third one has the end value 3,000; that instant already belongs to the
        // fourth, while 2,999 still lies in the third.
        return climb.OptInEndWonVal() == 0 ? -1 : climb.GetOptInIterationNumber(climb.OptInEndWonVal() - 1);
    });
    add("CurrentOptInIterationLabel", "{0}: {1}", &Climb::GetCurrentOptInIterationNumber);
}

// --- Timers ---

std::string BiscaneClimbDebugWidget::Timer::Text(const Climb &climb) const {
    return Format("{0}: {1}", label, TimeFormat::MillisecondsToHumanReadable(left(climb), TimePrecision::Days));
}

// Returns the row's text, and starts the countdown if the timer counts in the current state.
std::string BiscaneClimbDebugWidget::Timer::Begin(const Climb &climb) {
    // Both conditions are needed: the timer must belong to the present state and have at least 1
    // ms left. Otherwise the row is dimmed to half and reads, for example, "TaskTimeLeftLabel
    // Invalid".
    isLive = std::ranges::count(states, climb.CurrentModelTaskState()) > 0 && left(climb) >= 1;
    if (SceneObject *object = row.Object())
        object->GetOrAddComponent<CanvasGroup>()->SetAlpha(isLive ? 1 : 0.5f);
    return isLive ? Text(climb) : std::string(label) + " Invalid";
}

void BiscaneClimbDebugWidget::AddTimers(const DebugForm &labels) {
    using enum EventTaskState;
    // The complete table is assigned before the loop, since the loop hands out references to its
    // elements, and adding more later could move them.
    timers = {{"OptInTimeLeftLabel", &OptInLeft, {Locked, Lost, NotStarted, Prerequisite, InProgress}},
              {"PreviousOptInEndWonLabel", &TillNextOptIn, {Invalid, Won}},
              {"TaskTimeLeftLabel", &TaskLeft, {InProgress}},
              {"LockedTimeLeftLabel", &LockedLeft, {Locked, Lost}},
              {"SuppressedTimeLeftLabel", &SuppressedLeft, {Invalid}}};
    for (Timer &timer : timers) {
        timer.row = labels.Text(
            [this, &timer]() -> std::string {
                const Climb *const climb = FindClimb();
                // With no climb the row repeats its own text and so stays as it was.
                return climb ? timer.Begin(*climb) : timer.row.Text();
            },
            {.name = std::string(timer.label)});
        // Repeats the first refresh, during which timer.row was still empty.
        timer.row.Refresh();
    }
}

// Only rewrites rows that are already live. A timer that should start in a new state waits for the
// refresh, where Begin marks it.
void BiscaneClimbDebugWidget::OnSecond() {
    Climb *const climb = FindClimb();
    if (!climb)
        return;
    bool isOver = false;
    for (const Timer &timer : timers) {
        if (!timer.isLive)
            continue;
        timer.row.Show(timer.Text(*climb));
        isOver = isOver || timer.left(*climb) < 1;
    }
    // When a timer runs out, the climb's state may change. That raises an event, which refreshes the page.
    if (isOver)
        climb->UpdateEventTaskSequencer();
}

}
