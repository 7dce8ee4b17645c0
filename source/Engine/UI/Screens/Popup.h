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

// What a popup is opened with. Each kind of popup has its own, which says its type:
//
//     struct WinLevelPopupConfig : PopupConfig {
//         WinLevelPopupConfig() { type = CanvasViewType::WIN_LEVEL; }
//         int32_t stars = 0;
//     };
struct PopupConfig : CanvasViewConfig {
    ~PopupConfig() override;

    // Asked before it is shown.
    virtual bool Valid() const { return true; }
    // After it has closed.
    virtual void Cleanup() {}
    // What the log says behind the name of its class.
    virtual std::string LogDetails() const { return {}; }
    // The game's flow opens popups by the names of their configurations.
    static void Describe(TypeDescription<PopupConfig> type);

    // The popup is kept for the next time.
    bool usePooling = true;
    // What runs when it has closed: the second list after the answer yes, the first one after any other. One that
    // captures this configuration keeps it for ever.
    std::vector<Action> closeActions;
    std::vector<Action> affirmativeActions;
    // What analytics call the popup, if not by the name of its object, and what led to it.
    std::string AnalyticsName;
    std::string AnalyticsSource;
    // For a service that queues popups; the game's does not.
    PopupPriority Priority = PopupPriority::Normal;
    std::shared_ptr<PopupConfig> Next;
};

// The texts are keys of the translation.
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

// The base of all popups: a view that is opened with a configuration, and closes with one of two answers.
//
// The popup service drives it: Setup, Display, then it is pushed on the stack of views. It closes itself, and tells
// that by a PopupClosedEvent.
class AbstractPopup : public CanvasView {
public:
    ~AbstractPopup() override;

    const std::shared_ptr<PopupConfig> &Config() const { return config; }
    std::shared_ptr<PopupConfig> NextPopup() const { return config ? config->Next : nullptr; }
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
    // Before each Setup, for bases: a popup's own class needs to call nothing of theirs.
    virtual void OnOpening() {}
    // Fills the popup with what its configuration says.
    virtual bool Setup() { return true; }
    void SetComponentsEnabledState(bool isEnabled) override;

    virtual void DispatchPopupDisplayedEvent();
    // Goes with the events of its display and its clicks.
    virtual AnalyticsData GetAnalyticsData() const { return {}; }

private:
    void OnClosed();

    Ref<SoundDefinition> onDisplaySoundDefinition;
    EventList onSetup;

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

// Beside a popup: reports clicks on controls other than buttons, which designers wire to it.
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
    // As it was when the event began. A popup that has closed may be open with another one before all have heard of it.
    std::shared_ptr<Norvex::PopupConfig> PopupConfig;
};

// What analytics are told of a popup.
struct TrackedPopupEvent : BasePopupEvent,
                           Tells<TrackedPopupEvent, ICategoryAndStateProvider, ISourceEvent, IDataEvent> {
    using BasePopupEvent::BasePopupEvent;
    // The source stays.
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
    // With the source that the popup's configuration names.
    PopupClickEvent(AbstractPopup &popup, std::string_view identifier);
    void Reset() override;
    static void Describe(TypeDescription<PopupClickEvent> type);

    std::string Identifier;
};
struct StoreClickEvent : PopupClickEvent {
    using PopupClickEvent::PopupClickEvent;
    static void Describe(TypeDescription<StoreClickEvent> type);
};

// Its actions have run.
struct PopupClosedEvent : BasePopupEvent {
    using BasePopupEvent::BasePopupEvent;
};

// What the popup service tells.
struct BasePopupConfigEvent : IGameEvent {
    explicit BasePopupConfigEvent(std::shared_ptr<Norvex::PopupConfig> config = nullptr)
        : PopupConfig(std::move(config)) {}
    void Reset() override { PopupConfig = nullptr; }

    std::shared_ptr<Norvex::PopupConfig> PopupConfig;
};
// It waits for the present popup to close.
struct PopupEnqueuedEvent : BasePopupConfigEvent {
    using BasePopupConfigEvent::BasePopupConfigEvent;
};
// No PopupClosedEvent will come for this request, and none of its actions runs. See PopupWatch.
struct PopupSkippedEvent : PopupEnqueuedEvent {
    using PopupEnqueuedEvent::PopupEnqueuedEvent;
};
struct PopupQueueClearedEvent : ContextlessEvent {};
struct PopupPreWarmCompleteEvent : ContextlessEvent {};

}
