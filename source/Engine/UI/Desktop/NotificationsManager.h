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

// A short message that is shown above everything for a while. A click hides it.
class DesktopNotification final : public Component, public IPointerClickHandler {
public:
    // Raised when the notification disappears, by itself or after a call of Hide.
    Signal<DesktopNotification> OnHide;

    const std::string &Message() const { return message; }
    // In seconds; 0 means that it stays until it is hidden.
    float HideDelay() const { return hideDelay; }
    // The seconds until the next waiting notification appears.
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
    // A mark in the colour of the message's kind.
    Ref<Graphic> mark;
    Ref<CanvasGroup> group;

    std::string message;
    float hideDelay = 0;
    float sequenceDelay = 0;
    bool isHiding = false;
};

// Shows notifications, and also writes them to the log.
class NotificationsManager final : public Component {
public:
    using InfoType = Norvex::InfoType;
    using NotifySequence = Norvex::NotifySequence;

    // Shows a notification at once. With First or Last, it is put at the front or the end of a queue instead, whose
    // notifications appear one after another.
    DesktopNotification *ShowNotifyAutohide(std::string_view message, float hideDelay = 3,
                                            NotifySequence sequenceType = NotifySequence::None,
                                            InfoType logType = InfoType::None);
    // Shows a notification that stays until it is hidden.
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
