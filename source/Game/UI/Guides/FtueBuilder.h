#pragma once

#include "Game/UI/Guides/SimpleSpotlightBinder.h"

#include <deque>

// Short guides to a new screen: the screen is dimmed, a few of its elements stay lit, and a tap leads to the next step.
// The steps are code in a FtueBuilder and data in a SimpleFtueBuilder.
namespace Tarrowby {

// The base of FtueBuilder and SimpleFtueBuilder. Each object creates its own SimpleSpotlightBinder when it first needs
// one.
class SpotlightGuide : public Component {
public:
    // The members have the names of sorting layers.
    enum class SortingLayer : int32_t { Popup_Main, Popup_Tutorials };

    // Ends a running guide at once, without calling its callback.
    void ResetFtue();
    // Ends a running guide like ResetFtue, and destroys the spotlight binder.
    void Cleanup();

    static void Describe(TypeDescription<SpotlightGuide> type);

protected:
    SimpleSpotlightBinder &Binder();
    void SortBinder();
    // Clears the state of the guide, and cleans up after its steps.
    virtual void ResetSteps() = 0;
    // Destroys the binder, which would otherwise survive the scene and keep the screen dimmed.
    void OnDestroyed() override { DestroyBinder(); }

private:
    void DestroyBinder();

    SortingLayer sortingLayer = SortingLayer::Popup_Main;
    int32_t sortingOrder = 0;
    Ref<SimpleSpotlightBinder> spotlightBinderTemplate;

    Ref<SimpleSpotlightBinder> binderInstance;
};

class FtueBuilder : public SpotlightGuide {
public:
    // Starts a guide, or queues it if another one is running.
    void PlayFtue(Action onFtueComplete, std::string ftueId);
    // Skips the rest of the fade after the last step. Call it when a popup opens over the lit elements. Does nothing
    // during a step.
    void EndFade();

    static void Describe(TypeDescription<FtueBuilder> type);

protected:
    // Whether a tap anywhere ends the step. A continue button turns Enabled into Disabled, but leaves Forced.
    enum class TapToSkipOption : int32_t { Enabled, Disabled, Forced };

    virtual int32_t FtueStepCount() const = 0;
    // Called when the scrim has faded in.
    virtual void OnFtueDisplayed() {}
    // Adds the spotlights of the step.
    virtual void SetupFtueStep(const std::string &ftueId, int32_t stepIndex) = 0;
    virtual void CleanupFtueStep(const std::string &ftueId, int32_t stepIndex) {}

    bool IsFtueActive() const { return !currentFtueId.empty(); }
    const std::string &CurrentFtueId() const { return currentFtueId; }
    // -1 after the last step.
    int32_t CurrentStepIndex() const { return currentStepIndex; }

    void AddSpotlight(SceneObject *element, int32_t sortingOffset = 0, bool createBoundingScrim = false,
                      float boundingScrimScale = SimpleSpotlightBinder::usualBoundingScrimScale);
    void AddClickableSpotlight(Button *button, Action extraOnClick = {}, int32_t sortingOffset = 0);
    // Adds a spotlight on a button that ends the step. A tap elsewhere then no longer ends the step, unless
    // ForceTapToSkip is called.
    void AddContinueButton(Button *button, int32_t sortingOffset = 0);
    void ForceTapToSkip() { tapToSkipOption = TapToSkipOption::Forced; }
    void SetTapToContinueTextEnabled(bool enabled) { Binder().SetTapToContinueTextEnabled(enabled); }
    void SetSpriteRendererSpotlightsEnabled(bool enabled) { Binder().SetSpriteRendererSpotlightsEnabled(enabled); }

private:
    struct SavedFTUEStep {
        Action onFtueComplete;
        std::string ftueId;
    };

    void ResetSteps() final;
    void StartStep(int32_t stepIndex);
    void EndStep();
    void Finish();

    Action onComplete;
    std::string currentFtueId;
    int32_t currentStepIndex = -1;
    TapToSkipOption tapToSkipOption = TapToSkipOption::Enabled;
    std::deque<SavedFTUEStep> ftueStepQueue;
};

class SimpleFtueBuilder final : public SpotlightGuide {
public:
    struct FtueStep {
        // Only for designers, to recognise the step.
        std::string name;
        // The elements that are lit. The activatedElements are only visible during this step; the scrimBoundedElements
        // stand on a darker patch.
        std::vector<Ref<SceneObject>> elements;
        std::vector<Ref<SceneObject>> activatedElements;
        std::vector<Ref<SceneObject>> scrimBoundedElements;
        // Lit buttons that can be pressed. Without any continueButtons, a tap anywhere ends the step.
        std::vector<Ref<Button>> buttons;
        std::vector<Ref<Button>> continueButtons;
        // The drawing order of lit elements, from back to front. Elements that aren't listed are drawn behind these.
        std::vector<Ref<SceneObject>> elementSorting;

        int32_t SortingOffsetOf(const SceneObject *element) const;
        void SetElementsActive(bool active) const;
        static void Describe(TypeDescription<FtueStep> type);
    };

    void PlayFtue(Action onFtueComplete = {});

    static void Describe(TypeDescription<SimpleFtueBuilder> type);

private:
    void ResetSteps() override;
    void StartStep(size_t index);
    void Light(const FtueStep &step);
    void EndStep();
    void PlayWired() { PlayFtue(); }

    std::vector<FtueStep> steps;

    Action onComplete;
    // nullopt from the moment when the scrim fades out after the last step.
    std::optional<size_t> currentStep;
};

}
