#include "Application/Demo/SampleEvent.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Game/LiveEvents/EventPopupConfig.h"
#include "Game/LiveEvents/Popups/RewardTrackerPopup.h"

namespace Tarrowby {
namespace {

using namespace Norvex;

// Shows the popups that events share, for an event of its own.
class EventPopupsDemo final : public Component {
public:
    static void Describe(TypeDescription<EventPopupsDemo> type) {
        type.Base<Component>().Field<&EventPopupsDemo::event>("event");
    }

private:
    void OnCreated() override { SampleEvent::BindAll({event}); }

    Ref<SampleEvent> event;
};

// On a button of that demo.
class SampleEventPopupOpener final : public Component {
public:
    void Open() {
        const std::shared_ptr<PopupConfig> config = CopyOf(*popup)->Config();
        if (const auto ofEvent = std::dynamic_pointer_cast<EventPopupConfig>(config))
            ofEvent->ID = event->Id();
        config->usePooling = false;
        Services::Popup()->DisplayImmediate(config);
    }

    static void Describe(TypeDescription<SampleEventPopupOpener> type) {
        type.Base<Component>()
            .Field<&SampleEventPopupOpener::popup>("popup")
            .Field<&SampleEventPopupOpener::event>("event")
            .Method<&SampleEventPopupOpener::Open>("Open");
    }

private:
    Ref<ScriptablePopupConfig<>> popup;
    Ref<SampleEvent> event;
};

}

DESCRIBED_TYPE(EventPopupsDemo, "Tarrowby.EventPopupsDemo")
DESCRIBED_TYPE(SampleEventPopupOpener, "Tarrowby.SampleEventPopupOpener")
DESCRIBED_TYPE(ScriptablePopupConfig<RewardTrackerPopupConfig>, "Tarrowby.SampleRewardTrackerPopupConfig")

}
