/*
 * Describes the analytics events to the type system and registers each under a full name. Events
 * built directly on AnalyticsEvent inherit their description from it, so only the others have one
 * here. The file also lists the standard names that events can be reported under, as constants of
 * StandardEventIdentifiers.
 */
#include "Engine/Analytics/StandardEvents.h"

#include "Engine/Analytics/TutorialAnalyticsEvents.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/AppIdentifier.h"

namespace Norvex {

// ContextualDataSource reads this for its bundle_id field, so a session event reports the app's
// identifier there.
std::string SessionDataEvent::BundleID() const { return std::string(AppIdentifier::Current); }

// Needs its own description, since the inherited one takes a TypeDescription of SessionDataEvent.
void AndroidSessionDataEvent::Describe(TypeDescription<AndroidSessionDataEvent> type) { type.Interface<IGameEvent>(); }
void SocialClickEvent::Describe(TypeDescription<SocialClickEvent> type) { type.Interface<IGameEvent>(); }
void Events::GameTutorialStepEvent::Describe(TypeDescription<GameTutorialStepEvent> type) {
    type.Interface<IGameEvent>();
}
// Declared again for the same reason: the base's function describes only GameTutorialStepEvent.
void GameTutorialSkipEvent::Describe(TypeDescription<GameTutorialSkipEvent> type) { type.Interface<IGameEvent>(); }

DESCRIBED_TYPE(ABGroupEvent, "Norvex.ABGroupEvent")
DESCRIBED_TYPE(SessionDataEvent, "Norvex.SessionDataEvent")
DESCRIBED_TYPE(AndroidSessionDataEvent, "Norvex.AndroidSessionDataEvent")
DESCRIBED_TYPE(AnalyticsReadyEvent, "Norvex.AnalyticsReadyEvent")
DESCRIBED_TYPE(AppInitStartEvent, "Norvex.AppInitStartEvent")
DESCRIBED_TYPE(SocialClickEvent, "Norvex.SocialClickEvent")
DESCRIBED_TYPE(Events::GameTutorialStepEvent, "Norvex.Events.GameTutorialStepEvent")
DESCRIBED_TYPE(GameTutorialSkipEvent, "Norvex.GameTutorialSkipEvent")

void StandardEventIdentifiers::Describe(TypeDescription<StandardEventIdentifiers> type) {
    type.Interface<IEventIDConstantSource>();
    // Each constant's value equals its name: SESSION_DATA holds "SESSION_DATA". The value is made
    // a std::string, so that the text and not a pointer is stored.
    for (const char *const id : {"SESSION_DATA",      "APP_INIT_START",   "APP_INIT_END",       "APP_CONFIG",
                                 "APP_ERROR",         "ABTEST_GROUP",     "APP_ITEMLOAD_START", "APP_ITEMLOAD_END",
                                 "APP_ITEM_SHOWED",   "APP_ITEM_CLICKED", "APP_TIMESPAN",       "GAME_TUTORIALSTEP",
                                 "GAME_TUTORIALSKIP", "GAME_ITEMBUY",     "GAME_STOREBUY",      "GAME_BONUS",
                                 "LEVEL_UP",          "ROUND_START",      "ROUND_END",          "GAME_POWERUP",
                                 "GAME_BALANCE",      "GAME_ITEMUNLOCK",  "SOCIAL_CLICK",       "SOCIAL_CONNECT_START",
                                 "SOCIAL_CONNECT",    "SOCIAL_DISCONNECT"})
        type.Constant(id, std::string(id));
}
DESCRIBED_TYPE(StandardEventIdentifiers, "Norvex.StandardEventIdentifiers")

}
