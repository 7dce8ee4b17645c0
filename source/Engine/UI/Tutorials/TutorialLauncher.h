#pragma once

#include "Hostside/Scene/SceneObject.h"

namespace Hostside {
class Button;
class Label;
}

// What shows the tutorials of the TutorialManager, and what their templates are made of.
namespace Norvex {

struct ShowTutorialEvent;

// On the root of a template that takes a text.
class IConfigurableTutorialAsset {
public:
    virtual ~IConfigurableTutorialAsset() = default;
    virtual void SetText(const std::string &text) = 0;
};

// Loads the template of each, and puts a copy below itself.
class TutorialLauncher final : public Component {
public:
    static void Describe(TypeDescription<TutorialLauncher> type);

private:
    void OnStart() override;
    void OnShowTutorial(ShowTutorialEvent &event);
    void Launch(const SceneObject *model, const std::string &text);
    void ShowOverlay(bool isShown) const;

    // Seen while a template is loaded.
    Ref<SceneObject> overlay;
};

// The plainest template: the text, which is a key, and a button that completes it.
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

// Tells everybody that a tutorial is on the screen, and when it has gone.
class DispatchTutorialActiveEvent final : public Component {
public:
    static void Describe(TypeDescription<DispatchTutorialActiveEvent> type);

private:
    void OnEnabled() override { Dispatch(true); }
    void OnDestroyed() override { Dispatch(false); }
    static void Dispatch(bool active);
};

// Reports the first step by itself; buttons and animations are wired to report the others.
class DispatchTutorialAnalyticsEvents final : public Component {
public:
    void DispatchStep();
    // At the step that was reported last.
    void DispatchSkip();

    static void Describe(TypeDescription<DispatchTutorialAnalyticsEvents> type);

private:
    void OnStart() override { DispatchStep(); }

    int32_t currentStep = 0;
};

}
