/*
 * Times loadings from a start to an end signal and dispatches the results as TimeSpanEvents. The
 * signals come as LoadingEvents or from other game events, such as the play button or the first
 * round, and all of them lead to LoadingStart and LoadingEnd. The state they share is
 * activeLoadTimes: a start writes an entry and Stop removes it, so a start is measured at most
 * once. When the app has finished its start, the handler also sends the balance event and the
 * player's settings.
 */
#include "Game/Analytics/Sources/LoadingAnalyticsEventsHandler.h"

#include "Game/Events/EconomyEvents.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/Events/MapEvents.h"
#include "Game/Events/MeasurementEvents.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Notifications/INotificationSettings.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Text/TextWidgets.h"
#include "Foundation/Describe.h"
#include "Foundation/Time.h"
#include "Hostside/Device/Platform.h"

#include <algorithm>

namespace Tarrowby {

using namespace Norvex;

void LoadingAnalyticsEventsHandler::Initialize() {
    AbstractAnalyticsEventsHandler::Initialize();
    using Self = LoadingAnalyticsEventsHandler;
    eventService->OnNextDispatch<TitlePlayButtonClicked>(this, &Self::PlayButtonClicked);
    eventService->AddEventHandler<LoadingEvent>(this, &Self::OnLoadingEvent);
    eventService->AddEventHandler<LoadWorld>(this, &Self::OnLoadWorld);
    eventService->AddEventHandler<AppInitEndEvent>(this, &Self::OnAppInitEnd);
    eventService->OnNextDispatch<RoundStartEvent>(this, &Self::OnFirstRoundStart);
}

void LoadingAnalyticsEventsHandler::LoadingStart(const std::string &name) {
    // A second start under the same name replaces the first, and the time then runs from the later
    // one.
    activeLoadTimes[name] = DateTime::UtcNow().UnixMilliseconds();
}

void LoadingAnalyticsEventsHandler::LoadingEnd(const std::string &name) {
    // Stopping a pair's first loading removes it. With a pair of HitPlay and MapScene, the end of
    // MapScene reports "HitPlay_MapScene"; a later end of HitPlay, or another pair that begins
    // with it, then finds nothing to report.
    for (const LoadTimePair &pair : trackedTimeSpans) {
        if (pair.endingLoadName == name)
            Tell(pair.ToString(), Stop(pair.startingLoadName));
    }
    Tell(name, Stop(name));
}

std::optional<int64_t> LoadingAnalyticsEventsHandler::Stop(std::string_view name) {
    const auto running = activeLoadTimes.find(name);
    if (running == activeLoadTimes.end())
        return std::nullopt;
    // Read before the erase, which makes the iterator invalid.
    const int64_t start = running->second;
    activeLoadTimes.erase(running);
    return DateTime::UtcNow().UnixMilliseconds() - start;
}

void LoadingAnalyticsEventsHandler::Tell(const std::string &what, std::optional<int64_t> milliseconds) const {
    // An end without a start is an ordinary case, since LoadingEnd tries every pair with this
    // ending, whether or not its first loading is running.
    if (!milliseconds)
        return;
    TimeSpanEvent event;
    event.ItemID = what;
    event.TimeSpan = *milliseconds;
    eventService->Dispatch(event);
}

void LoadingAnalyticsEventsHandler::OnLoadingEvent(LoadingEvent &event) {
    if (event.LoadingEventName.empty()) {
        TypedLoggerService->Error("LoadTimeName should always be specified");
    } else if (event.IsEnd) {
        LoadingEnd(event.LoadingEventName);
    } else {
        LoadingStart(event.LoadingEventName);
    }
}

void LoadingAnalyticsEventsHandler::OnLoadWorld() {
    // While one of these is being timed, the world is loaded as a part of it. Starting again would
    // also reset the time of a running MapScene or SideContent.
    if (IsRunning("HitPlay") || IsRunning("GameScene") || IsRunning("MapScene") || IsRunning("SideContent"))
        return;
    const ServiceRef<ILevelProgressionManager> progression;
    // Without a progression manager the load counts as MapScene.
    LoadingStart(progression && progression->Type() != WorldType::DEFAULT ? "SideContent" : "MapScene");
}

void LoadingAnalyticsEventsHandler::OnAppInitEnd() {
    LoadingEnd("FirstScene");
    LoadingStart("FirstScene");
    eventService->Dispatch<GameBalanceEvent>();
    const SoundSettings &settings = Services::Sound()->Settings();
    DispatchAppConfigEvent("music", settings.MusicOn());
    DispatchAppConfigEvent("sfx", settings.SfxOn());
    // Other platforms don't report vibration and notifications at all, so a missing setting there
    // doesn't mean that it is off.
    if constexpr (Platform::IsMobile) {
        DispatchAppConfigEvent("vibration", settings.VibrationOn());
        if (const ServiceRef<INotificationSettings> notifications; notifications)
            DispatchAppConfigEvent("notifications", notifications->Enabled());
    }
}

void LoadingAnalyticsEventsHandler::DispatchAppConfigEvent(const std::string &name, bool isOn) const {
    AppConfigEvent event;
    event.configID = name;
    // The event carries a number: 100 for on, 0 for off.
    event.configValue = isOn ? 100 : 0;
    eventService->Dispatch(event);
}

// Uses Stop directly, so unlike LoadingEnd it sends no event. The result is also 0 if no
// connection was begun.
int64_t LoadingAnalyticsEventsHandler::GetSocialConnectTime() { return Stop("SocialConnect").value_or(0); }

void LoadingAnalyticsEventsHandler::LoadTimePair::Describe(TypeDescription<LoadTimePair> type) {
    type.Fields<&LoadTimePair::startingLoadName, &LoadTimePair::endingLoadName>();
}
void LoadingAnalyticsEventsHandler::Describe(TypeDescription<LoadingAnalyticsEventsHandler> type) {
    // Nothing in this class adds to trackedTimeSpans; it is described as a field here, and while
    // it is empty, only single loadings are reported.
    type.Base<AbstractAnalyticsEventsHandler>().Fields<&LoadingAnalyticsEventsHandler::trackedTimeSpans>();
}
DESCRIBED_TYPE(LoadingAnalyticsEventsHandler, "Tarrowby.LoadingAnalyticsEventsHandler")

}
