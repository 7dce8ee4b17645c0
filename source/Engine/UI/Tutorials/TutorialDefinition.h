#pragma once

#include "Engine/Services/Services.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Frames/Routine.h"
#include "Hostside/Window/Screen.h"

// A tutorial, and the three kinds of assets that it is put together from.
namespace Norvex {

// Decides when the tutorials that name it are looked for, and starts them.
class BaseTutorialPlacement : public DataAsset {
public:
    // Whenever a set of tutorials that lists it is chosen. Who overrides this calls it first.
    virtual void Register(ITutorialManager &manager) { tutorialManager = &manager; }
    // Asked every frame after one of its tutorials has ended.
    virtual bool ReadyForNextTutorial() const { return true; }

    static void Describe(TypeDescription<BaseTutorialPlacement> type);

protected:
    Ref<ITutorialManager> tutorialManager;
    const ServiceRef<EventService> eventService{};
};

// Waits for the player to do something, and then lets the tutorial go on. It listens all the time, and counts only
// while it is that of the present step.
class BaseTutorialTrigger : public DataAsset {
public:
    // Whenever a set of tutorials that lists it is chosen. Who overrides this calls it first.
    virtual void Register(ITutorialManager &manager);

    bool Enabled() const { return enabled; }
    // Switching it off also forgets that it has fired.
    void SetEnabled(bool value);
    // As soon as the commands of the step have run; once, however often it is called until then.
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

// One thing that a step does.
class BaseTutorialCommand : public DataAsset {
public:
    // Calls back once, now or later. False where it could not run at all.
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

    // It calls back, or hands the callback on with an event.
    virtual void Run(const Call &call) = 0;
};

struct TutorialStep {
    std::vector<Ref<BaseTutorialCommand>> commands;
    // Without one the next step follows the last command.
    Ref<BaseTutorialTrigger> nextTrigger;

    static void Describe(TypeDescription<TutorialStep> type);
};

// The player's record knows it by its name. It shows every time, unless a CompletedTutorialValidator says otherwise.
class TutorialDefinition final : public DataAsset {
public:
    const std::string &TrackingType() const { return Name(); }
    // It has steps, and all its validators hold.
    bool ShouldShow() const;

    // Its number in the set of tutorials that was chosen.
    int32_t trackingId = -1;
    Ref<BaseTutorialPlacement> placement;
    // What the placement tells its occasions apart by: the class of a popup, the name of a block.
    std::string context;
    std::vector<Ref<AssetValidator>> validators;
    std::vector<TutorialStep> steps;

    static void Describe(TypeDescription<TutorialDefinition> type);
};

}
