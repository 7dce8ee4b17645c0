#pragma once

#include "Engine/UI/Screens/CanvasView.h"

#include <vector>

namespace Norvex {

// What a popup is opened with. Each kind of popup has its own, which says its type:
//
//     struct WinLevelPopupConfig : PopupConfig {
//         WinLevelPopupConfig() { type = CanvasViewType::WIN_LEVEL; }
//         int32_t stars = 0;
//     };
struct PopupConfig : CanvasViewConfig {
    // Asked before it is shown.
    virtual bool Valid() const { return true; }
    // After it has closed.
    virtual void Cleanup() {}
    // The game's flow opens popups by the names of their configurations.
    static void Describe(TypeDescription<PopupConfig> type);

    // The popup is kept for the next time.
    bool usePooling = true;
    // What runs when it has closed: the second list after the answer yes, the first one after any other.
    std::vector<Action> closeActions;
    std::vector<Action> affirmativeActions;
};

// The base of all popups: a view that is opened with a configuration, and closes with one of two answers.
//
// The popup service drives it: Setup, Display, then it is pushed on the stack of views. It closes itself, and tells
// that by a PopupClosedEvent.
class AbstractPopup : public CanvasView {
public:
    const std::shared_ptr<PopupConfig> &Config() const { return config; }
    // From Setup until it has closed.
    bool IsOpen() const { return isOpen; }
    bool Hiding() const { return TransitionState() == CanvasViewTransitionState::AnimatingOut; }

    // False where the popup refuses the configuration: then it is closed without being seen.
    bool Setup(std::shared_ptr<PopupConfig> newConfig);
    void Display() override;
    void Hide(Action onHideComplete = {}) override;

    // Closes with the answer yes.
    virtual void Affirmative();
    virtual void Close();
    // At once, without moving out.
    void ForceClose();

    static void Describe(TypeDescription<AbstractPopup> type);

protected:
    // Fills the popup with what its configuration says.
    virtual bool Setup() { return true; }
    void SetComponentsEnabledState(bool isEnabled) override;

private:
    void OnClosed();

    std::shared_ptr<PopupConfig> config;
    bool isOpen = false;
    bool affirmativeClick = false;
};

// A button that answers the popup it stands on.
class PopupAnswerButton final : public Component {
public:
    static void Describe(TypeDescription<PopupAnswerButton> type);

protected:
    void OnCreated() override;

private:
    void Answer();

    bool isAffirmative = false;
};

struct BasePopupEvent : IGameEvent {
    explicit BasePopupEvent(AbstractPopup *popup = nullptr) : Popup(popup) {}
    void Reset() override { Popup = nullptr; }

    AbstractPopup *Popup;
};
struct PopupDisplayedEvent : BasePopupEvent {
    using BasePopupEvent::BasePopupEvent;
};
// Its actions have run.
struct PopupClosedEvent : BasePopupEvent {
    using BasePopupEvent::BasePopupEvent;
};

}
