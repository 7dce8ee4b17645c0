#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Engine/Services/IGameEvent.h"
#include "Foundation/Types.h"

// Events that the analytics code itself sends.
namespace Norvex {

// Base class of analytics' own events. Designers use their full names ("Norvex.ABGroupEvent").
template <typename Self>
struct AnalyticsEvent : GameEvent<Self> {
    static void Describe(TypeDescription<Self> type) { type.template Interface<IGameEvent>(); }
};

// The player is in this group of an experiment. The group is empty if the configuration doesn't name one.
struct ABGroupEvent : AnalyticsEvent<ABGroupEvent> {
    std::string TestID;
    std::string GroupID;
};

// Tells who plays and on which device. Sent when the backend knows the player, and again when the device can get push
// notifications.
struct SessionDataEvent : AnalyticsEvent<SessionDataEvent>, IBundleIDEvent {
    // The identifier of the app, not of a bundle in the store.
    std::string BundleID() const override;
};
struct AndroidSessionDataEvent : SessionDataEvent {
    static void Describe(TypeDescription<AndroidSessionDataEvent> type);
};

// Events are reported from now on. AppInitStartEvent follows at once.
struct AnalyticsReadyEvent : AnalyticsEvent<AnalyticsReadyEvent> {};
struct AppInitStartEvent : AnalyticsEvent<AppInitStartEvent> {};

// Marks a class whose constants are names that events can be reported under.
class IEventIDConstantSource {
public:
    virtual ~IEventIDConstantSource() = default;
};
class StandardEventIdentifiers final : public IEventIDConstantSource {
public:
    static void Describe(TypeDescription<StandardEventIdentifiers> type);
};

}
