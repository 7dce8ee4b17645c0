#pragma once

#include <string>

namespace Norvex {

class AbstractTutorialComponent;
class BaseTutorialPlacement;
class TutorialDefinition;

// Runs the tutorials that designers write (content/tutorials/README.md). An asset called a placement decides when its
// tutorials are queued, and starts them. Each step runs its commands one after the other, then waits for its trigger.
//
// While disabled, the manager refuses all requests.
class ITutorialManager {
public:
    virtual ~ITutorialManager() = default;

    // Forgets the running tutorial. Whatever it has put on the screen stays.
    virtual void Reset(bool clearQueue) = 0;
    // Queues the tutorials of the placement and context that should be shown. Returns whether there were any.
    virtual bool EnqueueTutorials(const BaseTutorialPlacement *placement, const std::string &context, bool reset) = 0;
    // Runs the next step, or repeats the current one.
    virtual void ExecuteStep(bool nextStep) = 0;
    // Replaces all running and queued tutorials.
    virtual void ShowTutorial(TutorialDefinition *definition) = 0;
    virtual void ShowNextTutorial() = 0;
    // Marks the running tutorial and all queued ones as completed.
    virtual void ForceCompleteRunningTutorials() = 0;

    // Registers components, by id, that tutorials can point at.
    virtual void AddComponent(AbstractTutorialComponent &component) = 0;
    virtual void RemoveComponent(AbstractTutorialComponent &component) = 0;
    virtual AbstractTutorialComponent *GetComponent(const std::string &id) const = 0;

    virtual bool IsRunning() const = 0;
    virtual bool HasCompleted(const std::string &tutorialId) const = 0;
    virtual TutorialDefinition *CurrentTutorial() const = 0;
    virtual TutorialDefinition *PeekNextTutorial() const = 0;
    // The name of the level that tutorials put in place of this one, or an empty string.
    virtual std::string GetLevelMapping(const std::string &level) const = 0;

    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool value) = 0;
    // True while the current step runs again because the screen has changed.
    virtual bool Refreshing() const = 0;
    virtual void SetRefreshing(bool value) = 0;
    // True until all commands of the step have finished.
    virtual bool ExecutingStep() const = 0;
    virtual void SetExecutingStep(bool value) = 0;
    // Adds or removes a lock. A change of the screen repeats the current step, but only after all locks are removed.
    virtual void SetRefreshLock(bool addLock) = 0;
};

}
