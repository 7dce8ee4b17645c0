#pragma once

#include "Engine/UI/Desktop/LogOptions.h"
#include "Hostside/Canvas/PointerEvent.h"
#include "Hostside/Scene/SceneObject.h"

#include <deque>

namespace Hostside {
class CanvasGroup;
class Graphic;
class Label;
class LayoutElement;
}

namespace Norvex {

// A short message that lies over everything for a while. A click sends it away.
class DesktopNotification final : public Component, public IPointerClickHandler {
public:
    // It goes, by itself or because somebody wants it to.
    Signal<DesktopNotification> OnHide;

    const std::string &Message() const { return message; }
    // In seconds; 0 stays until it is sent away.
    float HideDelay() const { return hideDelay; }
    // Until the next one of the sequence comes.
    float SequenceDelay() const { return sequenceDelay; }
    bool IsShown() const { return Host()->IsActiveSelf() && !isHiding; }
    void Hide();

    void OnPointerClick(PointerEvent &) override { Hide(); }

    static void Describe(TypeDescription<DesktopNotification> type);

private:
    friend class NotificationsManager;

    Routine Play();
    Routine Collapse();

    Ref<Label> label;
    // Has the colour of its kind.
    Ref<Graphic> mark;
    Ref<CanvasGroup> group;

    std::string message;
    float hideDelay = 0;
    float sequenceDelay = 0;
    bool isHiding = false;
};

// Shows what has to be said in passing, and writes it down.
class NotificationsManager final : public Component {
public:
    using InfoType = Norvex::InfoType;
    using NotifySequence = Norvex::NotifySequence;

    // Those of a sequence come one after the other: the first one before all that still wait, the last one behind them.
    // Others come at once.
    DesktopNotification *ShowNotifyAutohide(std::string_view message, float hideDelay = 3,
                                            NotifySequence sequenceType = NotifySequence::None,
                                            InfoType logType = InfoType::None);
    // Stays until it is sent away.
    DesktopNotification *ShowNotifySticky(std::string_view message) { return ShowNotifyAutohide(message, 0); }

    static void Describe(TypeDescription<NotificationsManager> type);

private:
    void OnUpdate() override;
    static void Start(DesktopNotification &notification);

    Ref<DesktopNotification> notifyTemplate;

    std::deque<Ref<DesktopNotification>> waiting;
    float untilNext = 0;
};

}
