/*
 * Keeps a queue of tutorials and plays them one at a time, step by step, each step being a row of
 * commands that run one after another. ExecuteStep fills commandQueue, and ExecuteNextCommand and
 * ExecuteCommand call each other through the commands' callbacks until it is empty. FinishStep
 * then goes on or waits for a trigger, and after the last step FinishTutorial and HandOver lead to
 * the next tutorial. Commands end asynchronously, so commandNumber tells a current callback from
 * an outdated one. SetData must come first, since it fills the lookup tables and decides whether
 * the manager is enabled.
 */
#include "Engine/UI/Tutorials/BaseTutorialManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Tutorials/TutorialComponents.h"
#include "Engine/UI/Tutorials/TutorialEvents.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

// In seconds: the pause between two tutorials, and the time for the layout to settle after a screen change.
static constexpr float handOverDelay = 0.1f;
static constexpr float refreshDelay = 0.2f;

// Two different pairs can give one key: placement "Home" with context "Shop" and placement
// "Home_Shop" without context both give "Home_Shop". EnqueueTutorials therefore compares the
// context as well.
static std::string PlacementKey(const BaseTutorialPlacement &placement, const std::string &context) {
    return context.empty() ? placement.Name() : placement.Name() + "_" + context;
}

// Events may arrive before SetData. Both handlers return early then, because enabled starts as
// false and there is no step yet.
BaseTutorialManager::BaseTutorialManager() {
    eventService->AddEventHandler<ScreenResolutionChangeEvent>(this, &BaseTutorialManager::OnResolutionChange);
    eventService->AddEventHandler<ScreenOrientationChangeEvent>(this, &BaseTutorialManager::OnOrientationChange);
}

void BaseTutorialManager::SetData(const TutorialManagerData &newData) {
    // Compares addresses, not contents: a set that was changed in place is not read again.
    if (std::exchange(data, &newData) == &newData)
        return;
    levelMapping.clear();
    // emplace keeps the first entry if a level is listed twice.
    for (const TutorialLevelMapping &mapping : data->levelMapping)
        levelMapping.emplace(mapping.level, mapping.bundle);

    tutorialsByPlacement.clear();
    int32_t trackingId = 0;
    for (const Ref<TutorialDefinition> &tutorial : data->tutorials) {
        if (!tutorial)
            continue;
        // Numbers start at 1 and follow the order of the list. Empty entries use up no number, so
        // a list of A, null, B gives A 1 and B 2.
        tutorial->trackingId = ++trackingId;
        if (tutorial->placement)
            tutorialsByPlacement[PlacementKey(*tutorial->placement, tutorial->context)].push_back(tutorial);
    }

    // Set before the placements and triggers register, because EnqueueTutorials, AddComponent and
    // the Show methods do nothing while it is false.
    enabled = IsEnabled();
    currentResolution = ScreenManager::Size();
    for (const Ref<BaseTutorialPlacement> &placement : data->placements) {
        if (placement)
            placement->Register(*this);
    }
    for (const Ref<BaseTutorialTrigger> &trigger : data->triggers) {
        if (trigger)
            trigger->Register(*this);
    }
}

std::string BaseTutorialManager::GetLevelMapping(const std::string &level) const {
    const auto found = levelMapping.find(level);
    return found == levelMapping.end() ? std::string() : found->second;
}

// --- Components ---

void BaseTutorialManager::AddComponent(AbstractTutorialComponent &component) {
    // A component offered while the manager is disabled is not remembered, and enabling the
    // manager later doesn't add it. With equal ids, the latest component wins.
    if (enabled && !component.Id().empty())
        components[component.Id()] = &component;
}

// Another layout's component with the same id may have replaced this one already.
void BaseTutorialManager::RemoveComponent(AbstractTutorialComponent &component) {
    if (GetComponent(component.Id()) == &component)
        components.erase(component.Id());
}

AbstractTutorialComponent *BaseTutorialManager::GetComponent(const std::string &id) const {
    const auto found = components.find(id);
    return enabled && found != components.end() ? found->second.Get() : nullptr;
}

// --- The queue ---

bool BaseTutorialManager::EnqueueTutorials(const BaseTutorialPlacement *placement, const std::string &context,
                                           bool reset) {
    if (!enabled || !placement)
        return false;
    // Happens before the lookup, so a running tutorial is ended even if nothing turns out to be
    // filed under this placement.
    if (reset)
        Reset(true);
    const auto filed = tutorialsByPlacement.find(PlacementKey(*placement, context));
    if (filed == tutorialsByPlacement.end())
        return false;
    // Taken after the reset, so that the result tells whether this call has added something, not
    // whether the queue has entries.
    const size_t before = tutorialQueue.size();
    for (const Ref<TutorialDefinition> &tutorial : filed->second) {
        const bool isQueued = std::ranges::find(tutorialQueue, tutorial) != tutorialQueue.end();
        if (tutorial && tutorial->context == context && !isQueued && tutorial->ShouldShow())
            tutorialQueue.push_back(tutorial);
    }
    return tutorialQueue.size() > before;
}

TutorialDefinition *BaseTutorialManager::PeekNextTutorial() const {
    return tutorialQueue.empty() ? nullptr : tutorialQueue.front().Get();
}

void BaseTutorialManager::ShowNextTutorial() {
    if (!enabled)
        return;
    // Ends the current tutorial but keeps the queue, from which the next one is taken. With an
    // empty queue, the call just ends the current tutorial.
    Reset(false);
    if (tutorialQueue.empty())
        return;
    TutorialDefinition *next = PeekNextTutorial();
    tutorialQueue.pop_front();
    if (next)
        Start(*next);
}

void BaseTutorialManager::ShowTutorial(TutorialDefinition *definition) {
    if (!enabled || !definition)
        return;
    Reset(true);
    Start(*definition);
}

void BaseTutorialManager::Start(TutorialDefinition &definition) {
    // Set before the event, so that its handlers already see the new tutorial as the current one.
    currentTutorial = &definition;
    eventService->Dispatch<TutorialStarted>();
    if (MayBegin())
        ExecuteStep(true);
    else
        nextTutorialRoutine = asyncService->StartRoutine(BeginLater());
}

Routine BaseTutorialManager::BeginLater() {
    co_await WaitUntil([this] { return MayBegin(); });
    // Lets go of the handle of this very routine first. A tutorial without steps gets from
    // ExecuteStep straight to FinishTutorial, which stops whatever nextTutorialRoutine holds.
    nextTutorialRoutine = {};
    ExecuteStep(true);
}

// Returns to the state before a first step without sending events. A caller that needs what is on
// screen removed must dispatch ResetTutorialComponents itself, as ForceCompleteRunningTutorials
// does.
void BaseTutorialManager::Reset(bool clearQueue) {
    currentTutorial = nullptr;
    currentStep = -1;
    executingStep = false;
    EnableTrigger(nullptr);
    DropCommands();
    StopRefresh();
    std::exchange(nextTutorialRoutine, {}).Stop();
    if (clearQueue)
        tutorialQueue.clear();
}

void BaseTutorialManager::ForceCompleteRunningTutorials() {
    if (!enabled)
        return;
    // Read now, because Reset clears currentTutorial, on which IsRunning depends.
    const bool wasRunning = IsRunning();
    // Puts the current tutorial in with the waiting ones, so that one loop marks them all. If none
    // is running, this entry is null and the loop skips it.
    tutorialQueue.push_front(currentTutorial);
    for (const Ref<TutorialDefinition> &tutorial : tutorialQueue) {
        if (tutorial)
            MarkCompleted(tutorial->Name());
    }
    Reset(true);
    if (!wasRunning)
        return;
    eventService->Dispatch<ResetTutorialComponents>();
    eventService->Dispatch<TutorialFinished>();
}

// --- Steps ---

const TutorialStep *BaseTutorialManager::Step() const {
    // The cast turns -1 into the largest size_t, so one comparison covers both ends. With 3 steps,
    // 0 to 2 give a step, while -1 and 3 give null.
    const bool isThere = currentTutorial && size_t(currentStep) < currentTutorial->steps.size();
    return isThere ? &currentTutorial->steps[size_t(currentStep)] : nullptr;
}

// Starts the next step, or repeats the current one if nextStep is false. While commands are still
// queued, the step is neither advanced nor repeated. Once the last command has been taken from the
// queue, a call goes through even if that command is still running, and the raised commandNumber
// then voids its callback.
void BaseTutorialManager::ExecuteStep(bool nextStep) {
    if (!IsRunning() || !commandQueue.empty()) {
        refreshing = executingStep = false;
        return;
    }
    executingStep = true;
    if (nextStep) {
        ++currentStep;
        // Comes after the increment and before the check for the end, so after the last of 3 steps
        // it sees a CurrentStep of 3.
        DoStepAnalytics();
    }
    const TutorialStep *step = Step();
    if (!step)
        return FinishTutorial();
    EnableTrigger(step->nextTrigger.Get());
    std::ranges::copy_if(step->commands, std::back_inserter(commandQueue),
                         [](const Ref<BaseTutorialCommand> &command) { return bool(command); });
    ExecuteNextCommand();
}

void BaseTutorialManager::EnableTrigger(const BaseTutorialTrigger *wanted) const {
    // Reset calls this too, possibly before a set has been chosen.
    if (!data)
        return;
    for (const Ref<BaseTutorialTrigger> &trigger : data->triggers) {
        // Compares names instead of addresses, so a step may refer to another trigger object than
        // the listed one, provided the names are equal.
        if (trigger)
            trigger->SetEnabled(wanted && trigger->Name() == wanted->Name());
    }
}

static bool IsOpen(const AbstractPopup *popup) {
    return popup && popup->IsOpen() && popup->Host()->IsActiveInHierarchy();
}

// The plain message popup that is open, or null.
static AbstractPopup *OpenMessage() {
    AbstractPopup *popup = Services::Popup() ? Services::Popup()->CurrentPopup() : nullptr;
    // Looks for a part of the type's name, so a config type with a longer name that contains this
    // text counts as a message too.
    const bool isMessage = IsOpen(popup) && Type::OfObject(*popup->Config()).Name().find("BasicMessagePopupConfig") !=
                                                std::string_view::npos;
    return isMessage ? popup : nullptr;
}

// Waits until no message is open, then calls the action. Doesn't rely on the messages' own actions, since a message may
// be cleared without calling them.
static Routine AfterMessages(Action action) {
    // Loops because another message may open as soon as one closes. The config is compared as
    // well, since the same popup object may by then show a different message.
    while (const Ref<AbstractPopup> message = OpenMessage()) {
        const std::shared_ptr<PopupConfig> config = message->Config();
        co_await WaitWhile([&] { return IsOpen(message.Get()) && message->Config() == config; });
    }
    action();
}

void BaseTutorialManager::ExecuteNextCommand() {
    // Voids the callback of the command that has just ended, so that calling it twice doesn't skip
    // a command. If the number was 4, it becomes 5 here, a wait for messages carries 5, and
    // ExecuteCommand raises it to 6 for the command's own callback.
    ++commandNumber;
    if (commandQueue.empty())
        return FinishStep();
    const Ref<BaseTutorialCommand> command = commandQueue.front();
    // Removed before it runs, because a command may call back at once and so re-enter
    // ExecuteNextCommand, which must find the following command in front.
    commandQueue.pop_front();
    if (OpenMessage())
        asyncService->StartRoutine(AfterMessages(WhileCommandIsDue([this, command] { ExecuteCommand(*command); })));
    else
        ExecuteCommand(*command);
}

void BaseTutorialManager::ExecuteCommand(BaseTutorialCommand &command) {
    ++commandNumber;
    command.Execute(this, eventService.Get(), ServiceRef<IScreenManager>()->CurrentScreenOrientation(),
                    WhileCommandIsDue(Delegate(this, &BaseTutorialManager::ExecuteNextCommand)));
}

Action BaseTutorialManager::WhileCommandIsDue(Action action) {
    // Stores the number as it is now, so callers must raise commandNumber before they wrap an
    // action, not after.
    return Action(this, [this, number = commandNumber, action = std::move(action)] {
        if (number == commandNumber)
            action();
    });
}

void BaseTutorialManager::DropCommands() {
    commandQueue.clear();
    // Clearing the queue is not enough: the running command's callback would find it empty and
    // finish the step.
    ++commandNumber;
}

void BaseTutorialManager::FinishStep() {
    refreshing = false;
    const uint32_t number = commandNumber;
    eventService->Dispatch<FinishedTutorialStep>();
    // An event handler may have ended the tutorial.
    if (number != commandNumber)
        return;
    // Step() can't be null here, as a Reset by a handler would have changed the number. With a
    // trigger, the tutorial rests on this step until ExecuteStep is called from outside.
    if (Step()->nextTrigger)
        executingStep = false;
    else
        ExecuteStep(true);
}

// Leaves currentTutorial set, so IsRunning stays true until the hand-over is done. Step() is null
// from here on, so screen changes no longer start a refresh.
void BaseTutorialManager::FinishTutorial() {
    EnableTrigger(nullptr);
    StopRefresh();
    MarkCompleted(currentTutorial->Name());
    eventService->Dispatch<ResetTutorialComponents>();
    executingStep = false;
    // ExecuteStep(true) during the hand-over leads here again. The waiting routine is stopped so
    // that two of them don't both start a tutorial.
    nextTutorialRoutine.Stop();
    nextTutorialRoutine = asyncService->StartRoutine(HandOver());
}

Routine BaseTutorialManager::HandOver() {
    co_await WaitForSeconds(handOverDelay);
    co_await WaitUntil([this] {
        return !currentTutorial || !currentTutorial->placement || currentTutorial->placement->ReadyForNextTutorial();
    });
    // Reset, which both branches reach, stops the routine in this handle, and that would be the
    // one now running.
    nextTutorialRoutine = {};
    // Checked after the waits, so a tutorial that was queued meanwhile is still shown.
    // TutorialFinished is thus sent at the end of a series, not after each tutorial in it.
    if (tutorialQueue.empty()) {
        Reset(true);
        eventService->Dispatch<TutorialFinished>();
    } else
        ShowNextTutorial();
}

// --- Screen changes ---

void BaseTutorialManager::OnOrientationChange() {
    if (!enabled || !Step())
        return;
    DropCommands();
    eventService->Dispatch(ResetTutorialComponents(true));
    StartRefresh();
}

// Shows the step again in the new size. A turn between landscape and portrait (or square) is left to
// OnOrientationChange.
void BaseTutorialManager::OnResolutionChange(ScreenResolutionChangeEvent &event) {
    if (!enabled)
        return;
    const Vector2Int now{event.newScreenWidth, event.newScreenHeight};
    // Stored even if no step is showing, so that the next change is compared with the true
    // previous size.
    const Vector2Int before = std::exchange(currentResolution, now);
    // A square counts as portrait: 1920x1080 to 1080x1080 is a turn, 1080x1920 to 1080x1080 is
    // not.
    const bool isTurned = (before.x > before.y) != (now.x > now.y);
    if (now != before && !isTurned && Step())
        StartRefresh();
}

void BaseTutorialManager::StartRefresh() {
    // Starts the wait over, so a burst of changes, as when a window is dragged, ends in one
    // refresh after the last of them.
    refreshRoutine.Stop();
    refreshing = true;
    refreshRoutine = asyncService->StartRoutine(Refresh());
}

void BaseTutorialManager::StopRefresh() {
    std::exchange(refreshRoutine, {}).Stop();
    refreshing = false;
}

Routine BaseTutorialManager::Refresh() {
    // The lock is a count: after two SetRefreshLock(true) calls, it takes two with false before
    // the refresh goes on.
    co_await WaitUntil([this] { return refreshLock <= 0; });
    co_await WaitForSeconds(refreshDelay);
    // Sets these flags again, since the step may have ended during the wait, which clears them.
    refreshing = executingStep = true;
    // ExecuteStep returns without doing anything if commands are left. After a change of size, the
    // old commands have kept running until now.
    DropCommands();
    eventService->Dispatch(ResetTutorialComponents(true));
    ExecuteStep(false);
}

void BaseTutorialManager::TutorialLevelMapping::Describe(TypeDescription<TutorialLevelMapping> type) {
    type.Fields<&TutorialLevelMapping::level, &TutorialLevelMapping::bundle>();
}
void BaseTutorialManager::TutorialManagerData::Describe(TypeDescription<TutorialManagerData> type) {
    using Self = TutorialManagerData;
    type.Fields<&Self::validator, &Self::levelMapping, &Self::tutorials, &Self::placements, &Self::triggers>();
}

}
