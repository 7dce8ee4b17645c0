#include "Game/Welcome/WelcomeEventItem.h"

#include "Game/Events/LaunchEvents.h"
#include "Game/LiveEvents/Flow/EventInfoUIFlows.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// In place of the welcome screen.
static void OpenFlow(IUIFlow *flow) {
    Services::Event()->Dispatch<StartWelcomeScreenUIFlow>();
    if (flow)
        flow->Begin([] { Services::Event()->Dispatch<CompleteWelcomeScreenUIFlow>(); });
    if (AbstractPopup *popup = Services::Popup()->CurrentPopup())
        popup->Close();
}

void WelcomeEventItem::Setup(IComponentHolder &model) { eventModel = dynamic_cast<IEventModel *>(&model); }

void WelcomeEventItem::BindBackgroundSprite() {
    if (backgroundImage)
        backgroundImage->Host()->SetActive(true);
}

void WelcomeEventItem::OnPointerClick(PointerEvent &) {
    if (eventModel)
        OpenFlow(eventModel->GetComponent<IDefaultPopupFlow>());
}

void WelcomeEventItem::OnInfoClick() {
    IUIFlow *flow = eventModel ? eventModel->GetComponent<DefaultEventStandaloneInfoUIFlow>() : nullptr;
    if (flow)
        return OpenFlow(flow);
    PointerEvent tap;
    OnPointerClick(tap);
}

void WelcomeEventItem::Describe(TypeDescription<WelcomeEventItem> type) {
    type.Base<AbstractBindableComponent>()
        .Field<&WelcomeEventItem::eventTitle>("eventTitle")
        .Field<&WelcomeEventItem::backgroundImage>("backgroundImage");
}
DESCRIBED_TYPE(WelcomeEventItem, "Tarrowby.WelcomeEventItem")

}
