#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Priority.h"
#include "Foundation/Describe.h"
#include "Game/LiveEvents/Badges/SharedEventBadge.h"
#include "Game/LiveEvents/EventComponentConfigs.h"
#include "Game/LiveEvents/IEventTraits.h"
#include "Game/Map/Badges/BadgeManager.h"
#include "Game/Map/Badges/BadgeSliderManager.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// An event that is in one state for ever, as designers set it.
class SampleEvent final : public AssetComponentHolder,
                          public virtual IEventModel,
                          public IEventWithProgress,
                          public IStandardizedEventLayer,
                          public IFeaturedEvent,
                          public IPriority {
public:
    std::string Id() const override { return Name(); }
    bool IsActive() const override { return true; }
    int64_t TimeLeft() const override { return int64_t(minutes * 60'000) - int64_t(FrameTime::SinceStart() * 1000); }
    FeaturedEventType IsFeatured() const override { return FeaturedEventType::Badge; }

    PlayerFacingStates CurrentState() const override { return state; }
    void StartEvent() override {}
    bool MustPopOnActivate() const override { return false; }
    bool MustPopOnDeactivate() const override { return false; }
    bool IsOnLowTime() const override { return minutes < 15; }
    void TerminateEvent() override {}
    bool HasTerminationBlockers() const override { return false; }

    float Progress() const override { return progress; }

    int32_t Priority() const override { return 0; }
    int32_t MapBadgePriority() const override { return 0; }
    int32_t PopupPriority() const override { return 0; }
    int32_t WelcomeScreenPriority() const override { return 0; }

    void Gain() { progress = std::min(progress + 0.2f, 1.f); }

    static void Describe(TypeDescription<SampleEvent> type) {
        type.Base<AssetComponentHolder>()
            .Field<&SampleEvent::state>("state")
            .Field<&SampleEvent::minutes>("minutes")
            .Field<&SampleEvent::progress>("progress");
    }

private:
    PlayerFacingStates state = PlayerFacingStates::PROGRESS;
    float minutes = 60;
    float progress = 0;
};

// Shows the badges that events share, as the map does.
class BadgesDemo final : public Component {
public:
    void TellNews() {
        badges->SliderManager().DebugResetCooldownsAndLimits();
        badges->SliderManager().PlaySliders({});
    }
    void Gain() {
        for (const Ref<SampleEvent> &event : events)
            event->Gain();
        badges->PlayMapAnimations();
    }

    static void Describe(TypeDescription<BadgesDemo> type) {
        type.Base<Component>()
            .Field<&BadgesDemo::events>("events")
            .Field<&BadgesDemo::badges>("badges")
            .Method<&BadgesDemo::TellNews>("TellNews")
            .Method<&BadgesDemo::Gain>("Gain");
    }

private:
    struct SampleEvents final : IEventModelManager {
        explicit SampleEvents(const std::vector<Ref<SampleEvent>> &events) : events(events) {}
        Events AllEvents() const override {
            Events models;
            for (const Ref<SampleEvent> &event : events)
                models.push_back(event.Get());
            return models;
        }
        const std::vector<Ref<SampleEvent>> events;
    };

    void OnCreated() override {
        Services::Container().BindInstance<IEventModelManager>(std::make_shared<SampleEvents>(events));
    }

    std::vector<Ref<SampleEvent>> events;
    Ref<BadgeManager> badges;
};

}

DESCRIBED_TYPE(SampleEvent, "Tarrowby.SampleEvent")
DESCRIBED_TYPE(BadgesDemo, "Tarrowby.BadgesDemo")

}
