/*
 * Binds sample events so that their shared badges have something to show, and plays the badges'
 * sliders or gains on demand.
 */
#include "Application/Demo/SampleEvent.h"

#include "Foundation/Describe.h"
#include "Game/Map/Badges/BadgeManager.h"
#include "Game/Map/Badges/BadgeSliderManager.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// Shows the badges that events share, as the map does.
class BadgesDemo final : public Component {
public:
    void TellNews() {
        // Without this, the cooldowns and limits of an earlier call could hold the sliders back.
        badges->SliderManager().DebugResetCooldownsAndLimits();
        badges->SliderManager().PlaySliders({});
    }
    void Gain() {
        for (const Ref<SampleEvent> &event : events)
            event->Gain();
        // Comes after the loop, so that each event has had its gain before the badges animate.
        badges->PlayMapAnimations();
    }

    static void Describe(TypeDescription<BadgesDemo> type) {
        type.Base<Component>()
            .Fields<&BadgesDemo::events, &BadgesDemo::badges>()
            .Methods<&BadgesDemo::TellNews, &BadgesDemo::Gain>();
    }

private:
    void OnCreated() override { SampleEvent::BindAll(events); }

    std::vector<Ref<SampleEvent>> events;
    Ref<BadgeManager> badges;
};

}

DESCRIBED_TYPE(BadgesDemo, "Tarrowby.BadgesDemo")

}
