#pragma once

#include "Hostside/Scene/SceneObject.h"

namespace Hostside {
class Button;
class Label;
}

// Components that show the TutorialManager's tutorials, and report their progress.
namespace Norvex {

struct ShowTutorialEvent;

// Receives the tutorial's text. Implemented by a component on the template's root.
class IConfigurableTutorialAsset {
public:
    virtual ~IConfigurableTutorialAsset() = default;
    virtual void SetText(const std::string &text) = 0;
};

// Loads each tutorial's template, and adds a copy of it as a child.
class TutorialLauncher final : public Component {
public:
    static void Describe(TypeDescription<TutorialLauncher> type);

private:
    void OnStart() override;
    void OnShowTutorial(ShowTutorialEvent &event);
    void Launch(const SceneObject *model, const std::string &text);
    void ShowOverlay(bool isShown) const;

    // Visible while a template is loading.
    Ref<SceneObject> overlay;
};

// The simplest template: a text, given as a translation key, and a button that completes the tutorial.
class TutorialCard final : public Component, public IConfigurableTutorialAsset {
public:
    void SetText(const std::string &text) override;
    void Complete();

    static void Describe(TypeDescription<TutorialCard> type);

private:
    void OnCreated() override;

    Ref<Label> label;
    Ref<Button> closeButton;
};

// Sends an event when a tutorial appears on the screen, and when it has gone.
class DispatchTutorialActiveEvent final : public Component {
public:
    static void Describe(TypeDescription<DispatchTutorialActiveEvent> type);

private:
    void OnEnabled() override { Dispatch(true); }
    void OnDestroyed() override { Dispatch(false); }
    static void Dispatch(bool active);
};

// Reports the steps of a tutorial: the first one when the component starts, the others when a button or animation that
// designers wire calls DispatchStep.
class DispatchTutorialAnalyticsEvents final : public Component {
public:
    void DispatchStep();
    // Reports a skip at the last reported step.
    void DispatchSkip();

    static void Describe(TypeDescription<DispatchTutorialAnalyticsEvents> type);

private:
    void OnStart() override { DispatchStep(); }

    int32_t currentStep = 0;
};

}
