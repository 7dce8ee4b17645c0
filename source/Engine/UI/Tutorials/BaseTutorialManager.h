#pragma once

#include "Engine/UI/Tutorials/TutorialDefinition.h"

#include <deque>
#include <map>

namespace Norvex {

struct ScreenResolutionChangeEvent;

// Runs the steps of tutorials. The game's subclass chooses the set of tutorials, and records which ones the player has
// completed.
//
// When the screen is rotated or resized, everything that the tutorial shows is removed and its current step runs again.
class BaseTutorialManager : public Target, public ITutorialManager {
public:
    struct TutorialLevelMapping {
        std::string level;
        std::string bundle;
        static void Describe(TypeDescription<TutorialLevelMapping> type);
    };
    // A set of tutorials. Placements and triggers work only if they are listed here.
    struct TutorialManagerData {
        Ref<AssetValidator> validator;
        std::vector<TutorialLevelMapping> levelMapping;
        std::vector<Ref<TutorialDefinition>> tutorials;
        std::vector<Ref<BaseTutorialPlacement>> placements;
        std::vector<Ref<BaseTutorialTrigger>> triggers;
        static void Describe(TypeDescription<TutorialManagerData> type);
    };

    BaseTutorialManager();

    void Reset(bool clearQueue) override;
    bool EnqueueTutorials(const BaseTutorialPlacement *placement, const std::string &context, bool reset) override;
    void ExecuteStep(bool nextStep) override;
    void ShowTutorial(TutorialDefinition *definition) override;
    void ShowNextTutorial() override;
    void ForceCompleteRunningTutorials() override;

    void AddComponent(AbstractTutorialComponent &component) override;
    void RemoveComponent(AbstractTutorialComponent &component) override;
    AbstractTutorialComponent *GetComponent(const std::string &id) const override;

    bool IsRunning() const override { return enabled && currentTutorial; }
    TutorialDefinition *CurrentTutorial() const override { return currentTutorial.Get(); }
    TutorialDefinition *PeekNextTutorial() const override;
    std::string GetLevelMapping(const std::string &level) const override;

    bool Enabled() const override { return enabled; }
    void SetEnabled(bool value) override { enabled = value; }
    bool Refreshing() const override { return refreshing; }
    void SetRefreshing(bool value) override { refreshing = value; }
    bool ExecutingStep() const override { return executingStep; }
    void SetExecutingStep(bool value) override { executingStep = value; }
    void SetRefreshLock(bool addLock) override { refreshLock += addLock ? 1 : -1; }

protected:
    // Chooses the set of tutorials, unless it is chosen already. newData must stay in memory.
    void SetData(const TutorialManagerData &newData);
    // Null until SetData is called.
    const TutorialManagerData *Data() const { return data; }
    // -1 before the first step.
    int32_t CurrentStep() const { return currentStep; }

    // Whether tutorials are shown at all. Checked when a set is chosen.
    virtual bool IsEnabled() const = 0;
    // Whether nothing else is speaking to the player, such as a banner. Until then, a tutorial that has been started
    // waits with its first step.
    virtual bool MayBegin() const { return true; }
    virtual void MarkCompleted(const std::string &tutorialId) = 0;
    // Called when a step begins, and once more after the last step.
    virtual void DoStepAnalytics() = 0;

private:
    const TutorialStep *Step() const;
    void Start(TutorialDefinition &definition);
    Routine BeginLater();
    // Enables this trigger, and disables all others. Null disables all.
    void EnableTrigger(const BaseTutorialTrigger *wanted) const;

    void ExecuteNextCommand();
    void ExecuteCommand(BaseTutorialCommand &command);
    // Wraps the action so that it does nothing if another command has begun, or if the commands were dropped.
    Action WhileCommandIsDue(Action action);
    void DropCommands();
    void FinishStep();
    void FinishTutorial();
    Routine HandOver();

    void OnOrientationChange();
    void OnResolutionChange(ScreenResolutionChangeEvent &event);
    void StartRefresh();
    void StopRefresh();
    Routine Refresh();

    const ServiceRef<EventService> eventService{};
    const ServiceRef<AsyncService> asyncService{};

    const TutorialManagerData *data = nullptr;
    std::map<std::string, std::string> levelMapping;
    std::map<std::string, std::vector<Ref<TutorialDefinition>>> tutorialsByPlacement;
    std::map<std::string, Ref<AbstractTutorialComponent>> components;
    bool enabled = false;

    std::deque<Ref<TutorialDefinition>> tutorialQueue;
    Ref<TutorialDefinition> currentTutorial;
    int32_t currentStep = -1;
    Routine nextTutorialRoutine;

    std::deque<Ref<BaseTutorialCommand>> commandQueue;
    uint32_t commandNumber = 0;
    bool executingStep = false;

    Vector2Int currentResolution;
    Routine refreshRoutine;
    int32_t refreshLock = 0;
    bool refreshing = false;
};

}
