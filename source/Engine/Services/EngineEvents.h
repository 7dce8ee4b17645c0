#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Hostside/Window/Screen.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// The events of the engine library that belong to no single service.
namespace Kelvane::NotificationsSdk {
class NotificationInfo;
}

namespace Norvex {

class IRewardSource;
struct RewardModel;

// The app goes to the background or comes back. Never sent twice in a row with the same value.
struct ApplicationPauseEvent : GameEvent<ApplicationPauseEvent> {
    bool paused = false;
};

struct DebugMenuOpen : ContextlessEvent {};
struct DebugMenuClose : ContextlessEvent {};

struct DeepLinkProcessedEvent : GameEvent<DeepLinkProcessedEvent> {
    // The whole link, as it was received.
    std::string Link;
};

struct LaunchedFromNotificationEvent : GameEvent<LaunchedFromNotificationEvent> {
    // The notifications that have opened the app, oldest first.
    std::vector<std::shared_ptr<Kelvane::NotificationsSdk::NotificationInfo>> openingNotifications;
};

struct OnButtonPressedEvent : GameEvent<OnButtonPressedEvent> {
    // The class of the widget whose start button was pressed.
    std::string Context;
};

// Sent when a competition has granted its final reward, so that its end can be shown.
struct PVPEventShowEndFlow : GameEvent<PVPEventShowEndFlow> {
    std::string EventId;
};

struct RewardGrantedEvent : GameEvent<RewardGrantedEvent> {
    std::shared_ptr<RewardModel> Reward;
    // May be null, and may be destroyed after the event.
    IRewardSource *Source = nullptr;
};

// Sent before each ScreenOrientationChangeEvent and ScreenResolutionChangeEvent.
struct ScreenChangeEvent : ContextlessEvent {};
struct ScreenOrientationChangeEvent : GameEvent<ScreenOrientationChangeEvent> {
    ScreenOrientation NewScreenOrientation = ScreenOrientation::Unknown;
};
struct ScreenResolutionChangeEvent : GameEvent<ScreenResolutionChangeEvent> {
    // In pixels.
    int32_t newScreenWidth = 0;
    int32_t newScreenHeight = 0;
};

struct RootCanvasViewChangedEvent : GameEvent<RootCanvasViewChangedEvent> {
    int32_t NewRootCanvasViewType = 0;
};

}
