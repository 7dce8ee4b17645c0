#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Engine/Services/IGameEvent.h"
#include "Foundation/Types.h"

// What analytics are told by analytics themselves.
namespace Norvex {

// Designers name each in full ("Norvex.ABGroupEvent").
template <typename Self>
struct AnalyticsEvent : GameEvent<Self> {
    static void Describe(TypeDescription<Self> type) { type.template Interface<IGameEvent>(); }
};

// The player is in this group of an experiment. A group that the experiment doesn't tell is empty.
struct ABGroupEvent : AnalyticsEvent<ABGroupEvent> {
    std::string TestID;
    std::string GroupID;
};

// Who plays, on what. Sent when the backend knows the player, and again when the phone can be sent notifications.
struct SessionDataEvent : AnalyticsEvent<SessionDataEvent>, IBundleIDEvent {
    // That of the app.
    std::string BundleID() const override;
};
struct AndroidSessionDataEvent : SessionDataEvent {
    static void Describe(TypeDescription<AndroidSessionDataEvent> type);
};

// From now on, events are reported. AppInitStartEvent follows at once.
struct AnalyticsReadyEvent : AnalyticsEvent<AnalyticsReadyEvent> {};
struct AppInitStartEvent : AnalyticsEvent<AppInitStartEvent> {};

// Marks a class whose constants are ids that a definition can report an event under.
class IEventIDConstantSource {
public:
    virtual ~IEventIDConstantSource() = default;
};
class StandardEventIdentifiers final : public IEventIDConstantSource {
public:
    static void Describe(TypeDescription<StandardEventIdentifiers> type);
};

}
