#pragma once

#include "Engine/Services/Services.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Window/Screen.h"

// A tutorial, and the three kinds of assets that it consists of.
namespace Norvex {

// Decides when its tutorials are queued, and starts them.
class BaseTutorialPlacement : public DataAsset {
public:
    // Called whenever a set of tutorials that lists this placement is chosen. Overrides must call this first.
    virtual void Register(ITutorialManager &manager) { tutorialManager = &manager; }
    // Whether the next tutorial may begin. Checked in every frame after one of its tutorials has ended.
    virtual bool ReadyForNextTutorial() const { return true; }

    static void Describe(TypeDescription<BaseTutorialPlacement> type);

protected:
    Ref<ITutorialManager> tutorialManager;
    const ServiceRef<EventService> eventService{};
};

// Waits for the player to do something, then continues the tutorial. It always listens, but has an effect only while it
// is the current step's trigger.
class BaseTutorialTrigger : public DataAsset {
public:
    // Called whenever a set of tutorials that lists this trigger is chosen. Overrides must call this first.
    virtual void Register(ITutorialManager &manager);

    bool Enabled() const { return enabled; }
    // Disabling the trigger also forgets that it has fired.
    void SetEnabled(bool value);
    // Begins the next step once the current step's commands have run. Repeated calls until then have no effect.
    void TriggerNextStep();

    static void Describe(TypeDescription<BaseTutorialTrigger> type);

protected:
    Ref<ITutorialManager> tutorialManager;
    const ServiceRef<EventService> eventService{};

private:
    Routine Advance();

    bool enabled = false;
    bool waitingToTrigger = false;
    Routine advancing;
};

// An action within a tutorial step.
class BaseTutorialCommand : public DataAsset {
public:
    // Calls back once, now or later. Returns false if the command could not run at all.
    bool Execute(ITutorialManager *tutorialManager, EventService *eventService, ScreenOrientation orientation,
                 const Action &onComplete);

    static void Describe(TypeDescription<BaseTutorialCommand> type);

protected:
    struct Call {
        ITutorialManager &tutorialManager;
        EventService &eventService;
        ScreenOrientation orientation;
        const Action &onComplete;

        template <typename T>
        const T &Choose(const T &portrait, const T &landscape) const {
            const bool isWide =
                orientation == ScreenOrientation::LandscapeLeft || orientation == ScreenOrientation::LandscapeRight;
            return isWide ? landscape : portrait;
        }
    };

    // Runs the command. Must call onComplete, or pass it on with an event whose handler calls it.
    virtual void Run(const Call &call) = 0;
};

struct TutorialStep {
    std::vector<Ref<BaseTutorialCommand>> commands;
    // If null, the next step follows right after the last command.
    Ref<BaseTutorialTrigger> nextTrigger;

    static void Describe(TypeDescription<TutorialStep> type);
};

// A tutorial, which the player's record stores by its name. It is shown every time, unless a CompletedTutorialValidator
// prevents it.
class TutorialDefinition final : public DataAsset {
public:
    const std::string &TrackingType() const { return Name(); }
    // True if the tutorial has steps and all its validators hold.
    bool ShouldShow() const;

    // The tutorial's index in the chosen set of tutorials.
    int32_t trackingId = -1;
    Ref<BaseTutorialPlacement> placement;
    // The occasion for which the placement shows the tutorial, such as the class of a popup or the name of a block.
    std::string context;
    std::vector<Ref<AssetValidator>> validators;
    std::vector<TutorialStep> steps;

    static void Describe(TypeDescription<TutorialDefinition> type);
};

}
