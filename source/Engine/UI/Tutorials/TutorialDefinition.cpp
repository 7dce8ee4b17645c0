/*
 * Holds the logic that carries a tutorial from step to step. Execute runs a command and passes on
 * a callback for its completion. When an enabled trigger fires, it starts a routine that waits
 * until the manager has finished the step's commands and then asks it for the next step. A trigger
 * must be registered before it is enabled, since the routine uses the manager.
 */
#include "Engine/UI/Tutorials/TutorialDefinition.h"

#include "Engine/Services/AsyncService.h"
#include "Foundation/Describe.h"

namespace Norvex {

void BaseTutorialTrigger::Register(ITutorialManager &manager) {
    tutorialManager = &manager;
    // Also stops an advance that is still pending from an earlier registration.
    SetEnabled(false);
}

void BaseTutorialTrigger::SetEnabled(bool value) {
    enabled = value;
    // Stops the routine only if the trigger has fired and not yet finished advancing.
    if (!enabled && std::exchange(waitingToTrigger, false))
        advancing.Stop();
}

void BaseTutorialTrigger::TriggerNextStep() {
    // A disabled trigger returns before the flag is set, so firing too early doesn't block it once
    // it is enabled.
    if (!enabled || std::exchange(waitingToTrigger, true))
        return;
    advancing = Advance();
    Services::Async()->StartRoutine(Routine(advancing));
}

Routine BaseTutorialTrigger::Advance() {
    // The player may act while commands still run. Without the wait, the next step would begin in
    // the middle of this one.
    co_await WaitWhile([this] { return tutorialManager->ExecutingStep(); });
    tutorialManager->ExecuteStep(true);
    waitingToTrigger = false;
}

bool BaseTutorialCommand::Execute(ITutorialManager *tutorialManager, EventService *eventService,
                                  ScreenOrientation orientation, const Action &onComplete) {
    // Still reports completion, so whoever waits for the callback isn't stuck. A caller that gets
    // false must not call it again.
    if (!tutorialManager || !eventService) {
        onComplete();
        return false;
    }
    Run({*tutorialManager, *eventService, orientation, onComplete});
    return true;
}

bool TutorialDefinition::ShouldShow() const {
    // An empty validator entry counts as failed and hides the tutorial, while an empty list
    // passes.
    const auto holds = [](const Ref<AssetValidator> &validator) { return validator && validator->IsValid(); };
    return !steps.empty() && std::ranges::all_of(validators, holds);
}

void BaseTutorialPlacement::Describe(TypeDescription<BaseTutorialPlacement> type) { type.Base<DataAsset>(); }
void BaseTutorialTrigger::Describe(TypeDescription<BaseTutorialTrigger> type) { type.Base<DataAsset>(); }
void BaseTutorialCommand::Describe(TypeDescription<BaseTutorialCommand> type) { type.Base<DataAsset>(); }
void TutorialStep::Describe(TypeDescription<TutorialStep> type) {
    type.Fields<&TutorialStep::commands, &TutorialStep::nextTrigger>();
}
void TutorialDefinition::Describe(TypeDescription<TutorialDefinition> type) {
    type.Base<DataAsset>()
        .State<&TutorialDefinition::trackingId>("trackingId")
        .Fields<&TutorialDefinition::placement, &TutorialDefinition::context, &TutorialDefinition::validators,
                &TutorialDefinition::steps>();
}
DESCRIBED_TYPE(BaseTutorialPlacement, "Norvex.BaseTutorialPlacement")
DESCRIBED_TYPE(BaseTutorialTrigger, "Norvex.BaseTutorialTrigger")
DESCRIBED_TYPE(BaseTutorialCommand, "Norvex.BaseTutorialCommand")
DESCRIBED_TYPE(TutorialDefinition, "Norvex.TutorialDefinition")

}
