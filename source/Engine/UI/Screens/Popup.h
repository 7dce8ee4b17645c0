#pragma once

#include "Engine/UI/Screens/CanvasView.h"
#include "Hostside/Scene/EventList.h"

#include <vector>

namespace Hostside {
class Selectable;
}

namespace Norvex {

class SoundDefinition;

enum class PopupPriority : int32_t { Low = -10, Normal = 0, High = 10, ManagerEnforcedHighest = 20 };

// The data that a popup is opened with. Each kind of popup has a config of its own, which sets its type:
//
//     struct WinLevelPopupConfig : PopupConfig {
//         WinLevelPopupConfig() { type = CanvasViewType::WIN_LEVEL; }
//         int32_t stars = 0;
//     };
struct PopupConfig : CanvasViewConfig {
    ~PopupConfig() override;

    // If false, the popup isn't shown.
    virtual bool Valid() const { return true; }
    // Called after the popup has closed.
    virtual void Cleanup() {}
    // Logged after the config's class name.
    virtual std::string LogDetails() const { return {}; }
    // Described because the game's flow opens popups by their configs' class names.
    static void Describe(TypeDescription<PopupConfig> type);

    // Whether the closed popup is kept for its next use.
    bool usePooling = true;
    // Called after the popup has closed: affirmativeActions after the answer yes, closeActions after any other. An
    // action that captures this config keeps it in memory for ever.
    std::vector<Action> closeActions;
    std::vector<Action> affirmativeActions;
    // The popup's name in analytics (by default its object's name), and what opened it.
    std::string AnalyticsName;
    std::string AnalyticsSource;
    // Only used by services that queue popups, which the game's own doesn't.
    PopupPriority Priority = PopupPriority::Normal;
    std::shared_ptr<PopupConfig> Next;
};

// The config of a popup with a title, a text and a button. These texts are translation keys.
struct GenericPopupConfig : PopupConfig {
    static void Describe(TypeDescription<GenericPopupConfig> type);

    std::string title;
    std::string mainText;
    std::string affirmativeText;
};

struct NoConnectionPopupConfig : PopupConfig {
    NoConnectionPopupConfig();
    static void Describe(TypeDescription<NoConnectionPopupConfig> type);
};

// The base class of all popups: a view that is opened with a config, and closes with one of two answers.
//
// The popup service calls Setup and Display and pushes the popup on the stack of views. The popup closes itself, and
// then sends a PopupClosedEvent.
class AbstractPopup : public CanvasView {
public:
    ~AbstractPopup() override;

    const std::shared_ptr<PopupConfig> &Config() const { return config; }
    std::shared_ptr<PopupConfig> NextPopup() const { return config ? config->Next : nullptr; }
    // True from Setup until the popup has closed.
    bool IsOpen() const { return isOpen; }
    bool Hiding() const { return TransitionState() == CanvasViewTransitionState::AnimatingOut; }

    // Returns false if the popup refuses the config: then it closes without being seen.
    bool Setup(std::shared_ptr<PopupConfig> newConfig);
    void Display() override;
    void Hide(Action onHideComplete = {}) override;

    // Closes the popup with the answer yes.
    virtual void Affirmative();
    virtual void Close();
    // Closes the popup at once, without animation.
    void ForceClose();

    static void Describe(TypeDescription<AbstractPopup> type);

protected:
    // Called before each Setup. Base classes use this, so that subclasses need not call the base class's Setup.
    virtual void OnOpening() {}
    // Fills the popup with the data from its config.
    virtual bool Setup() { return true; }
    void SetComponentsEnabledState(bool isEnabled) override;

    virtual void DispatchPopupDisplayedEvent();
    // Added to the analytics events for the popup's display and clicks.
    virtual AnalyticsData GetAnalyticsData() const { return {}; }

private:
    void OnClosed();

    Ref<SoundDefinition> onDisplaySoundDefinition;
    EventList onSetup;

    std::shared_ptr<PopupConfig> config;
    bool isOpen = false;
    bool affirmativeClick = false;
};

// A button that closes its popup with an answer.
class PopupAnswerButton final : public Component {
public:
    static void Describe(TypeDescription<PopupAnswerButton> type);

protected:
    void OnCreated() override;

private:
    void Answer();

    bool isAffirmative = false;
};

// Reports clicks on controls other than buttons. Sits on the popup's object; designers wire the controls to it.
class PopupClickEventDispatcher : public Component {
public:
    void Dispatch(const Selectable &selectable);
    void Dispatch(std::string_view identifier);

    static void Describe(TypeDescription<PopupClickEventDispatcher> type);

protected:
    void OnStart() override { popup = GetComponent<AbstractPopup>(); }
    virtual void DispatchEvent(std::string_view identifier);

    Ref<AbstractPopup> popup;

private:
    void DispatchWired(const Value &controlOrIdentifier);
};

struct BasePopupEvent : BaseCanvasViewEvent {
    explicit BasePopupEvent(AbstractPopup *popup = nullptr)
        : BaseCanvasViewEvent(popup), Popup(popup), PopupConfig(popup ? popup->Config() : nullptr) {}
    void Reset() override;

    AbstractPopup *Popup;
    // The config when the event was created. The closed popup may be open again with another config before all handlers
    // have run.
    std::shared_ptr<Norvex::PopupConfig> PopupConfig;
};

// Popup events that are sent to analytics.
struct TrackedPopupEvent : BasePopupEvent,
                           Tells<TrackedPopupEvent, ICategoryAndStateProvider, ISourceEvent, IDataEvent> {
    using BasePopupEvent::BasePopupEvent;
    // Clears all fields but the source.
    void Reset() override;

    std::string Category;
    std::string State;
    std::string Source;
    AnalyticsData Data;
};
struct PopupDisplayedEvent : TrackedPopupEvent {
    using TrackedPopupEvent::TrackedPopupEvent;
    static void Describe(TypeDescription<PopupDisplayedEvent> type);
};
struct PopupClickEvent : TrackedPopupEvent {
    PopupClickEvent() = default;
    // Takes the source from the popup's config.
    PopupClickEvent(AbstractPopup &popup, std::string_view identifier);
    void Reset() override;
    static void Describe(TypeDescription<PopupClickEvent> type);

    std::string Identifier;
};
struct StoreClickEvent : PopupClickEvent {
    using PopupClickEvent::PopupClickEvent;
    static void Describe(TypeDescription<StoreClickEvent> type);
};

// Sent after the popup has closed and its actions have run.
struct PopupClosedEvent : BasePopupEvent {
    using BasePopupEvent::BasePopupEvent;
};

// Events from the popup service.
struct BasePopupConfigEvent : IGameEvent {
    explicit BasePopupConfigEvent(std::shared_ptr<Norvex::PopupConfig> config = nullptr)
        : PopupConfig(std::move(config)) {}
    void Reset() override { PopupConfig = nullptr; }

    std::shared_ptr<Norvex::PopupConfig> PopupConfig;
};
// The popup waits for the current one to close.
struct PopupEnqueuedEvent : BasePopupConfigEvent {
    using BasePopupConfigEvent::BasePopupConfigEvent;
};
// The request has ended without a popup: no PopupClosedEvent follows, and no action is called. Use a PopupWatch to wait
// for either event.
struct PopupSkippedEvent : PopupEnqueuedEvent {
    using PopupEnqueuedEvent::PopupEnqueuedEvent;
};
struct PopupQueueClearedEvent : ContextlessEvent {};
struct PopupPreWarmCompleteEvent : ContextlessEvent {};

}
