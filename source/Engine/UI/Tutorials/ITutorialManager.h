#pragma once

#include <string>

namespace Norvex {

class AbstractTutorialComponent;
class BaseTutorialPlacement;
class TutorialDefinition;

// Runs the tutorials that designers write (content/tutorials/README.md). A placement has those queued that belong to
// it, and starts them; each step runs its commands one after the other, and then waits for its trigger.
//
// While it is not enabled, it refuses everything.
class ITutorialManager {
public:
    virtual ~ITutorialManager() = default;

    // Forgets the running tutorial. What that has put on the screen stays.
    virtual void Reset(bool clearQueue) = 0;
    // Those of the placement and context that should show: whether there were any.
    virtual bool EnqueueTutorials(const BaseTutorialPlacement *placement, const std::string &context, bool reset) = 0;
    // The next step, or the present one again.
    virtual void ExecuteStep(bool nextStep) = 0;
    // In place of all that run or wait.
    virtual void ShowTutorial(TutorialDefinition *definition) = 0;
    virtual void ShowNextTutorial() = 0;
    // Also those that wait count as completed.
    virtual void ForceCompleteRunningTutorials() = 0;

    // What tutorials can point at, by its id.
    virtual void AddComponent(AbstractTutorialComponent &component) = 0;
    virtual void RemoveComponent(AbstractTutorialComponent &component) = 0;
    virtual AbstractTutorialComponent *GetComponent(const std::string &id) const = 0;

    virtual bool IsRunning() const = 0;
    virtual bool HasCompleted(const std::string &tutorialId) const = 0;
    virtual TutorialDefinition *CurrentTutorial() const = 0;
    virtual TutorialDefinition *PeekNextTutorial() const = 0;
    // The bundle that the level is played with; empty for none.
    virtual std::string GetLevelMapping(const std::string &level) const = 0;

    virtual bool Enabled() const = 0;
    virtual void SetEnabled(bool value) = 0;
    // The present step is run again, because the screen has changed.
    virtual bool Refreshing() const = 0;
    virtual void SetRefreshing(bool value) = 0;
    // Its commands have not all come to their end.
    virtual bool ExecutingStep() const = 0;
    virtual void SetExecutingStep(bool value) = 0;
    // No step is run again before every lock that was added has been taken away.
    virtual void SetRefreshLock(bool addLock) = 0;
};

}
