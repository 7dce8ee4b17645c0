/*
 * Answers an event's interfaces with constants and with three described fields: state, minutes and
 * progress. Starting or terminating the event changes nothing, so the state stays as it was
 * loaded. Only Gain() changes the progress, and the time left falls with the time since the start.
 */
#pragma once

#include "Game/EventKit/Badges/SharedEventBadge.h"
#include "Game/EventKit/Components/EventComponentConfigs.h"
#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Utilities/Priority.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

// An event for demos, whose file says which state it is in.
class SampleEvent final : public Norvex::AssetComponentHolder,
                          public virtual Norvex::IEventModel,
                          public IEventWithProgress,
                          public Norvex::IStandardizedEventLayer,
                          public IFeaturedEvent,
                          public Norvex::IPriority {
public:
    // Makes the given events the only ones of the game.
    static void BindAll(const std::vector<Ref<SampleEvent>> &events);

    std::string Id() const override { return Name(); }
    bool IsActive() const override { return true; }
    // In milliseconds: 60 minutes are 3,600,000, and 90 seconds after the start 3,510,000 are
    // left. The result isn't clamped, so it turns negative once the minutes are over.
    int64_t TimeLeft() const override { return int64_t(minutes * 60'000) - int64_t(FrameTime::SinceStart() * 1000); }
    FeaturedEventType IsFeatured() const override { return FeaturedEventType::Badge; }

    Norvex::PlayerFacingStates CurrentState() const override { return state; }
    void StartEvent() override {}
    bool MustPopOnActivate() const override { return false; }
    bool MustPopOnDeactivate() const override { return false; }
    // Depends on the field alone, not on TimeLeft(): 60 gives false and 10 gives true, however
    // long the demo has run.
    bool IsOnLowTime() const override { return minutes < 15; }
    void TerminateEvent() override {}
    bool HasTerminationBlockers() const override { return false; }

    float Progress() const override { return progress; }

    int32_t Priority() const override { return 0; }
    int32_t MapBadgePriority() const override { return 0; }
    int32_t PopupPriority() const override { return 0; }
    int32_t WelcomeScreenPriority() const override { return 0; }

    // Adds a fifth and stops at 1, so 0.9 becomes 1 rather than 1.1.
    void Gain() { progress = std::min(progress + 0.2f, 1.f); }

    static void Describe(TypeDescription<SampleEvent> type);

private:
    Norvex::PlayerFacingStates state = Norvex::PlayerFacingStates::PROGRESS;
    float minutes = 60;
    float progress = 0;
};

}
