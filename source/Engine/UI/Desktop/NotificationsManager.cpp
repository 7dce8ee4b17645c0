/*
 * Shows short messages by cloning a template for each of them. A clone either starts at once or
 * waits in a queue, from which OnUpdate starts one after another. Once started, a notification
 * runs by itself: Play fades it in, waits and calls Hide, and Collapse shrinks it and destroys its
 * object. Times are unscaled, so a paused or slowed game doesn't hold them up.
 */
#include "Engine/UI/Desktop/NotificationsManager.h"

#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Desktop/DesktopStyle.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Norvex {

// --- Notification ---

void DesktopNotification::Describe(TypeDescription<DesktopNotification> type) {
    type.Base<Component>()
        .Fields<&DesktopNotification::label, &DesktopNotification::mark, &DesktopNotification::group>()
        .Methods<&DesktopNotification::Hide>();
}
DESCRIBED_TYPE(DesktopNotification, "Norvex.DesktopNotification")

void DesktopNotification::Hide() {
    // A click and the end of the delay may both call this; only the first call counts, so OnHide
    // is raised once.
    if (std::exchange(isHiding, true))
        return;
    // Raised before the object is destroyed, so that listeners can still read the notification.
    OnHide.Raise();
    // An inactive notification, such as one that still waits, can't run a routine and is destroyed
    // without the animation.
    if (IsActiveAndEnabled())
        StartRoutine(Collapse());
    else
        Destroy(Host());
}

Routine DesktopNotification::Play() {
    static constexpr float fade = 0.12f;
    for (float time = 0; time < fade; time += FrameTime::UnscaledDelta()) {
        group->SetAlpha(time / fade);
        co_await NextFrame();
    }
    group->SetAlpha(1);
    // Without a delay, the routine ends here and the notification stays until Hide is called.
    if (hideDelay <= 0)
        co_return;
    co_await WaitForSecondsRealtime(hideDelay);
    Hide();
}

// Shrinks the notification, so that the others move up.
Routine DesktopNotification::Collapse() {
    static constexpr float duration = 0.18f;
    auto *element = Host()->GetOrAddComponent<LayoutElement>();
    // Measured before the loop, as the height changes once the element shrinks.
    const float height = RequireRect(*Host()).Height();
    element->SetLayoutPriority(2);
    for (float time = 0; time < duration; time += FrameTime::UnscaledDelta()) {
        // Falls from 1 to 0: after 0.09 of 0.18 seconds it is 0.5, so a notification 40 high then
        // takes up 20.
        const float left = 1 - time / duration;
        group->SetAlpha(left);
        element->SetLength(RectTransform::Axis::Vertical, {height * left, height * left, -1});
        co_await NextFrame();
    }
    Destroy(Host());
}

// --- Manager ---

void NotificationsManager::Describe(TypeDescription<NotificationsManager> type) {
    type.Base<Component>().Fields<&NotificationsManager::notifyTemplate>();
}
DESCRIBED_TYPE(NotificationsManager, "Norvex.NotificationsManager")

static void WriteDown(std::string_view message, InfoType type) {
    // Success and None match no branch and aren't logged. The message is passed as an argument, so
    // braces in it aren't read as placeholders.
    auto &logger = Services::GetLogger<NotificationsManager>();
    if (type == InfoType::Error)
        logger.Error("{0}", message);
    else if (type == InfoType::Warning)
        logger.Warn("{0}", message);
    else if (type == InfoType::Normal)
        logger.Info("{0}", message);
}

static Color MarkOf(InfoType type) {
    const DesktopStyle::Colors &colors = DesktopStyle::Current().colors;
    switch (type) {
    case InfoType::Error:
        return colors.error;
    case InfoType::Warning:
        return colors.warning;
    case InfoType::Success:
        return colors.success;
    // Normal and None.
    default:
        return colors.accent;
    }
}

DesktopNotification *NotificationsManager::ShowNotifyAutohide(std::string_view message, float hideDelay,
                                                              NotifySequence sequenceType, InfoType logType) {
    static constexpr float usualDelay = 0.3f;
    GetTransform()->SetAsLastSibling();
    DesktopNotification *notification = Instantiate(notifyTemplate, GetTransform());
    notification->Host()->SetName("Notification");
    notification->message = message;
    notification->hideDelay = hideDelay;
    // A queued notification holds back the next one for its own delay. With 0, it holds back
    // nothing, and the next one starts in the same frame.
    notification->sequenceDelay = sequenceType == NotifySequence::None ? usualDelay : hideDelay;
    notification->label->SetText(message);
    notification->mark->SetColor(MarkOf(logType));
    WriteDown(message, logType);
    // Each First goes before those already waiting: if A and then B are added this way, B appears
    // before A.
    if (sequenceType == NotifySequence::None)
        Start(*notification);
    else if (sequenceType == NotifySequence::First)
        waiting.emplace_front(notification);
    else
        waiting.emplace_back(notification);
    return notification;
}

void NotificationsManager::Start(DesktopNotification &notification) {
    // Must come before StartRoutine, as routines need an active object.
    notification.Host()->SetActive(true);
    notification.GetTransform()->SetAsLastSibling();
    notification.StartRoutine(notification.Play());
}

void NotificationsManager::OnUpdate() {
    // Counts down even while the queue is empty, so a notification added soon after another still
    // waits for the rest of the delay.
    if (untilNext > 0)
        untilNext -= FrameTime::UnscaledDelta();
    while (untilNext <= 0 && !waiting.empty()) {
        // A copy, as pop_front destroys the queue's own entry.
        const Ref<DesktopNotification> next = waiting.front();
        waiting.pop_front();
        // Those hidden or destroyed while they waited are skipped and cost no delay.
        if (!next || next->isHiding)
            continue;
        Start(*next);
        untilNext = next->sequenceDelay;
    }
}

}
