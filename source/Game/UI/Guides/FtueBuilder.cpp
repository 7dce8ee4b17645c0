/*
 * Plays guides step by step on a spotlight binder that the shared base creates, sorts and
 * destroys. In both builders PlayFtue starts step 0, and EndStep, called by a tap or a continue
 * button, clears the step and starts the next one. After the last step the scrim fades out, and
 * only then is the caller's callback run. FtueBuilder queues a guide that is requested while
 * another runs, whereas SimpleFtueBuilder drops the running one and starts afresh.
 */
#include "Game/UI/Guides/FtueBuilder.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

// --- Common to both builders ---

SimpleSpotlightBinder &SpotlightGuide::Binder() {
    // Also creates a new binder for the next guide after Cleanup has destroyed the old one.
    if (!binderInstance) {
        binderInstance = Instantiate(spotlightBinderTemplate);
        binderInstance->SetName(Name() + "_SpotlightBinder");
        binderInstance->Host()->SurviveSceneLoads();
    }
    return *binderInstance;
}

// Runs at the start of each guide, so changed sorting fields take effect with the next guide.
void SpotlightGuide::SortBinder() {
    Binder().SetSortingLayer(sortingLayer == SortingLayer::Popup_Main ? "Popup_Main" : "Popup_Tutorials", sortingOrder);
}

void SpotlightGuide::ResetFtue() {
    ResetSteps();
    // Tests the field instead of calling Binder(), which would create a binder just to hide it.
    if (!binderInstance)
        return;
    binderInstance->RemoveAllSpotlights(false);
    binderInstance->RemoveAllTapToContinueListeners();
    // Stops a running fade as well, so the end of that fade can't finish a guide that has been
    // reset.
    binderInstance->QuickHide();
}

void SpotlightGuide::Cleanup() {
    ResetFtue();
    if (binderInstance)
        binderInstance->Cleanup();
    DestroyBinder();
}

void SpotlightGuide::DestroyBinder() {
    // Empties the field first, so a second call, such as OnDestroyed after Cleanup, finds nothing
    // to destroy.
    if (const Ref<SimpleSpotlightBinder> binder = std::exchange(binderInstance, nullptr))
        Destroy(binder->Host());
}

// --- Guides whose steps are code ---

void FtueBuilder::PlayFtue(Action onFtueComplete, std::string ftueId) {
    // A guide counts as active while currentFtueId isn't empty, so ftueId must not be empty. That
    // includes the fade after the last step, so a guide requested then is queued too.
    if (IsFtueActive())
        return ftueStepQueue.push_back({std::move(onFtueComplete), std::move(ftueId)});
    if (FtueStepCount() < 1)
        return onFtueComplete();
    onComplete = std::move(onFtueComplete);
    currentFtueId = std::move(ftueId);
    SortBinder();
    StartStep(0);
}

void FtueBuilder::StartStep(int32_t stepIndex) {
    currentStepIndex = stepIndex;
    // Must be reset before SetupFtueStep, which can change it through AddContinueButton or
    // ForceTapToSkip. The result is read just after the setup.
    tapToSkipOption = TapToSkipOption::Enabled;
    SetupFtueStep(currentFtueId, stepIndex);
    if (tapToSkipOption != TapToSkipOption::Disabled)
        Binder().AddTapToContinueListener(Delegate(this, &FtueBuilder::EndStep));
    // Only the first step fades the scrim in; it stays visible between steps.
    if (stepIndex == 0)
        Binder().Show(Delegate(this, &FtueBuilder::OnFtueDisplayed));
}

void FtueBuilder::EndStep() {
    // Ignores the button of the last step, which can be pressed again while the scrim fades.
    if (currentStepIndex < 0)
        return;
    CleanupFtueStep(currentFtueId, currentStepIndex);
    Binder().RemoveAllTapToContinueListeners();
    if (currentStepIndex + 1 < FtueStepCount()) {
        Binder().RemoveAllSpotlights(false);
        return StartStep(currentStepIndex + 1);
    }
    // Together with an id that is still set, -1 marks the fade after the last step. With three
    // steps, ending step 2 comes here, since 2 + 1 is not below 3.
    currentStepIndex = -1;
    Binder().Hide(Delegate(this, &FtueBuilder::Finish));
}

void FtueBuilder::EndFade() {
    if (!IsFtueActive() || currentStepIndex >= 0)
        return;
    // Stops the fade without running its callback, so Finish runs once, from here.
    Binder().QuickHide();
    Finish();
}

void FtueBuilder::Finish() {
    Binder().Cleanup();
    // Cleared before the callback, so that the callback can start another guide directly. The
    // queued guide taken below then finds that one active and goes to the back of the queue.
    currentFtueId.clear();
    // Empties onComplete before the call, so a callback that PlayFtue stores in the meantime isn't
    // lost.
    std::exchange(onComplete, {})();
    if (ftueStepQueue.empty())
        return;
    SavedFTUEStep next = std::move(ftueStepQueue.front());
    ftueStepQueue.pop_front();
    PlayFtue(std::move(next.onFtueComplete), std::move(next.ftueId));
}

void FtueBuilder::ResetSteps() {
    onComplete = {};
    currentStepIndex = -1;
    tapToSkipOption = TapToSkipOption::Enabled;
    ftueStepQueue.clear();
    currentFtueId.clear();
    // Cleans up all steps, not just the current one, so CleanupFtueStep must cope with steps that
    // were never set up.
    for (int32_t step = 0; step < FtueStepCount(); ++step)
        CleanupFtueStep(currentFtueId, step);
}

void FtueBuilder::AddSpotlight(SceneObject *element, int32_t sortingOffset, bool createBoundingScrim,
                               float boundingScrimScale) {
    Binder().AddSpotlight(element, sortingOffset, createBoundingScrim, boundingScrimScale);
}

void FtueBuilder::AddClickableSpotlight(Button *button, Action extraOnClick, int32_t sortingOffset) {
    Binder().AddClickableSpotlight(button, std::move(extraOnClick), sortingOffset);
}

void FtueBuilder::AddContinueButton(Button *button, int32_t sortingOffset) {
    AddClickableSpotlight(button, Delegate(this, &FtueBuilder::EndStep), sortingOffset);
    // Without a button the option stays Enabled, so the step can still be ended by a tap.
    if (button && tapToSkipOption == TapToSkipOption::Enabled)
        tapToSkipOption = TapToSkipOption::Disabled;
}

// --- Guides whose steps are data ---

int32_t SimpleFtueBuilder::FtueStep::SortingOffsetOf(const SceneObject *element) const {
    // Counts the places of the existing elements from 1, and skips empty references. For the list
    // A, empty, B the offsets are 1 for A and 2 for B; an unlisted element gets 0. If an element
    // is listed twice, its last place counts.
    int32_t offset = 0;
    for (int32_t place = 0; const Ref<SceneObject> &sorted : elementSorting) {
        place += bool(sorted);
        if (sorted == element)
            offset = place;
    }
    return offset;
}

void SimpleFtueBuilder::FtueStep::SetElementsActive(bool active) const {
    for (const Ref<SceneObject> &element : activatedElements) {
        if (element)
            element->SetActive(active);
    }
}

void SimpleFtueBuilder::PlayFtue(Action onFtueComplete) {
    if (steps.empty())
        return onFtueComplete();
    // Must come before onComplete is set, because ResetSteps clears it. The callback of a guide
    // that was still running is dropped.
    ResetFtue();
    onComplete = std::move(onFtueComplete);
    SortBinder();
    StartStep(0);
}

void SimpleFtueBuilder::StartStep(size_t index) {
    currentStep = index;
    Light(steps[index]);
    if (index > 0)
        return steps[index].SetElementsActive(true);
    // The activated elements of the first step wait until the scrim has faded in. A tap can end
    // that step during the fade, in which case they must stay hidden; hence the check of
    // currentStep.
    Binder().Show(Action(this, [this] {
        if (currentStep == 0u)
            steps.front().SetElementsActive(true);
    }));
}

void SimpleFtueBuilder::Light(const FtueStep &step) {
    SimpleSpotlightBinder &binder = Binder();
    const Action endStep(this, &SimpleFtueBuilder::EndStep);
    const auto lightButtons = [&](const std::vector<Ref<Button>> &buttons, const Action &onClick) {
        for (const Ref<Button> &button : buttons) {
            if (button)
                binder.AddClickableSpotlight(button.Get(), onClick, step.SortingOffsetOf(button->Host()));
        }
    };
    const auto light = [&](const std::vector<Ref<SceneObject>> &elements, bool isBounded) {
        for (const Ref<SceneObject> &element : elements)
            binder.AddSpotlight(element.Get(), step.SortingOffsetOf(element.Get()), isBounded);
    };
    lightButtons(step.continueButtons, endStep);
    // Empty references don't count as continue buttons. Otherwise a step whose buttons are all
    // gone could not be ended.
    if (std::ranges::none_of(step.continueButtons, [](const Ref<Button> &button) { return bool(button); }))
        binder.AddTapToContinueListener(endStep);
    light(step.elements, false);
    light(step.activatedElements, false);
    light(step.scrimBoundedElements, true);
    // These get no action, so pressing them doesn't end the step.
    lightButtons(step.buttons, {});
}

void SimpleFtueBuilder::EndStep() {
    if (!currentStep)
        return;
    // Leaves currentStep empty; StartStep sets it again if there is another step. After the last
    // step it stays empty, so further presses during the fade are ignored.
    const size_t index = *std::exchange(currentStep, std::nullopt);
    Binder().RemoveAllTapToContinueListeners();
    if (index + 1 < steps.size()) {
        steps[index].SetElementsActive(false);
        Binder().RemoveAllSpotlights(false);
        return StartStep(index + 1);
    }
    // The activated elements of the last step stay visible until the scrim has faded out.
    Binder().Hide(Action(this, [this] {
        steps.back().SetElementsActive(false);
        Binder().Cleanup();
        std::exchange(onComplete, {})();
    }));
}

void SimpleFtueBuilder::ResetSteps() {
    onComplete = {};
    currentStep.reset();
    for (const FtueStep &step : steps)
        step.SetElementsActive(false);
}

// --- Descriptions ---

void SpotlightGuide::Describe(TypeDescription<SpotlightGuide> type) {
    type.Base<Component>()
        .Fields<&SpotlightGuide::sortingLayer, &SpotlightGuide::sortingOrder,
                &SpotlightGuide::spotlightBinderTemplate>()
        .Methods<&SpotlightGuide::ResetFtue, &SpotlightGuide::Cleanup>();
}
void FtueBuilder::Describe(TypeDescription<FtueBuilder> type) { type.Base<SpotlightGuide>(); }
void SimpleFtueBuilder::FtueStep::Describe(TypeDescription<FtueStep> type) {
    type.Fields<&FtueStep::name, &FtueStep::elements, &FtueStep::activatedElements, &FtueStep::scrimBoundedElements,
                &FtueStep::buttons, &FtueStep::continueButtons, &FtueStep::elementSorting>();
}
void SimpleFtueBuilder::Describe(TypeDescription<SimpleFtueBuilder> type) {
    // Registers the overload without parameters under the name "PlayFtue".
    type.Base<SpotlightGuide>().Fields<&SimpleFtueBuilder::steps>().Method<&SimpleFtueBuilder::PlayWired>("PlayFtue");
}
DESCRIBED_ENUM(SpotlightGuide::SortingLayer, "Tarrowby.FtueBuilder.SortingLayer",
               {"Popup_Main", SpotlightGuide::SortingLayer::Popup_Main},
               {"Popup_Tutorials", SpotlightGuide::SortingLayer::Popup_Tutorials})
DESCRIBED_TYPE(SpotlightGuide, "Tarrowby.SpotlightGuide")
DESCRIBED_TYPE(FtueBuilder, "Tarrowby.FtueBuilder")
DESCRIBED_TYPE(SimpleFtueBuilder, "Tarrowby.SimpleFtueBuilder")

}
