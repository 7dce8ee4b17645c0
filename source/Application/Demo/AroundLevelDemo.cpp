/*
 * Sets up sample events for the views around a level. OnCreated() binds the events and links their
 * components to them, and OnStart() then gives the reminder a component of the first event. After
 * that, two methods switch the banners between their states.
 */
#include "Application/Demo/SampleEvent.h"

#include "Foundation/Describe.h"
#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/EventKit/Level/DesperateBuyPopupsBannerManager.h"
#include "Game/EventKit/Level/LossAversionView.h"

namespace Tarrowby {
namespace {

// Shows what events can have around a level: banners, the timer, and the reminder of what a loss would cost.
class AroundLevelDemo final : public Component {
public:
    void ShowOffer() { banners->SetupPopupStateOfBanner(DesperateBuyPopupState::OutOfMoves); }
    void AskAgain() { banners->SetupPopupStateOfBanner(DesperateBuyPopupState::AreYouSure); }

    static void Describe(TypeDescription<AroundLevelDemo> type) {
        type.Base<Component>()
            .Fields<&AroundLevelDemo::events, &AroundLevelDemo::banners, &AroundLevelDemo::reminder>()
            .Methods<&AroundLevelDemo::ShowOffer, &AroundLevelDemo::AskAgain>();
    }

private:
    void OnCreated() override {
        SampleEvent::BindAll(events);
        // Only components that hold an event model are given their event; for others the cast
        // gives null.
        for (const Ref<SampleEvent> &event : events)
            for (const Owned<DataAsset> &component : event->Components())
                if (auto *holder = dynamic_cast<Norvex::IEventModelHolder *>(component.get()))
                    holder->SetEventModel(event.Get());
    }
    void OnStart() override {
        // `events` must not be empty, and only its first event feeds the reminder, so their order
        // matters.
        reminder->Initialize({events.front()->GetComponent<AbstractLossAversionEventComponent>(), {}});
    }

    std::vector<Ref<SampleEvent>> events;
    Ref<DesperateBuyPopupsBannerManager> banners;
    Ref<LossAversionView> reminder;
};

}

DESCRIBED_TYPE(AroundLevelDemo, "Tarrowby.AroundLevelDemo")

}
