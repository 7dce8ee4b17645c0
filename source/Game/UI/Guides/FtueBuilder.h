#pragma once

#include "Game/UI/Guides/SimpleSpotlightBinder.h"

#include <deque>

// The short guides with which a screen introduces itself: it is dimmed, a few of its parts stay lit, and a tap leads to
// the next step. The steps of a FtueBuilder are code, those of a SimpleFtueBuilder data.
namespace Tarrowby {

// What both have: a spotlight binder of their own, made when it is first needed.
class SpotlightGuide : public Component {
public:
    // The names of sorting layers.
    enum class SortingLayer : int32_t { Popup_Main, Popup_Tutorials };

    // Ends what is running at once, without calling back.
    void ResetFtue();
    // The same, and the binder goes too.
    void Cleanup();

    static void Describe(TypeDescription<SpotlightGuide> type);

protected:
    SimpleSpotlightBinder &Binder();
    void SortBinder();
    // Forgets the guide, and undoes what its steps have set up.
    virtual void ResetSteps() = 0;
    // The binder outlives scenes: it would dim the screen for ever.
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
    // One that is asked for while another runs waits for that one's callback.
    void PlayFtue(Action onFtueComplete, std::string ftueId);

    static void Describe(TypeDescription<FtueBuilder> type);

protected:
    // Whether a tap anywhere ends the step.
    enum class TapToSkipOption : int32_t { Enabled, Disabled, Forced };

    virtual int32_t FtueStepCount() const = 0;
    // The scrim has faded in.
    virtual void OnFtueDisplayed() {}
    // Lights what the step is about.
    virtual void SetupFtueStep(const std::string &ftueId, int32_t stepIndex) = 0;
    virtual void CleanupFtueStep(const std::string &ftueId, int32_t stepIndex) {}

    bool IsFtueActive() const { return !currentFtueId.empty(); }
    const std::string &CurrentFtueId() const { return currentFtueId; }
    // -1 after the last one.
    int32_t CurrentStepIndex() const { return currentStepIndex; }

    void AddSpotlight(SceneObject *element, int32_t sortingOffset = 0, bool createBoundingScrim = false,
                      float boundingScrimScale = SimpleSpotlightBinder::usualBoundingScrimScale);
    void AddClickableSpotlight(Button *button, Action extraOnClick = {}, int32_t sortingOffset = 0);
    // It ends the step, and a tap elsewhere no longer does, unless that is forced.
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
        // For designers.
        std::string name;
        // Lit; lit, and seen only in this step; lit on a darker patch.
        std::vector<Ref<SceneObject>> elements;
        std::vector<Ref<SceneObject>> activatedElements;
        std::vector<Ref<SceneObject>> scrimBoundedElements;
        // Lit, and they can be pressed. Without one that continues, a tap anywhere does.
        std::vector<Ref<Button>> buttons;
        std::vector<Ref<Button>> continueButtons;
        // From the back to the front; all others lie behind these.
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
    // None while the scrim fades out, and afterwards.
    std::optional<size_t> currentStep;
};

}
