/*
 * Puts the views of matching active powers under a given parent on the screen. Populate handles
 * the powers that are already active and listens for later activations, both by way of
 * AttachPowerView, and Dispose ends the listening. The component connects this to the service's
 * manager in Bind and lets go in Unbind.
 */
#include "Game/Powers/PowerViewPopulator.h"

#include "Game/Powers/IPowerManagerService.h"

#include "Engine/Services/EventBroker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Views/View.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void PowerViewPopulator::Populate(BoardPowers::IPowerManager &newPowerManager) {
    powerManager = &newPowerManager;
    powerManager->OnPowerActivated.Add(Delegate(this, &PowerViewPopulator::OnPowerActivated));
    for (BoardPowers::IActionablePower *power : powerManager->ActivePowers())
        AttachPowerView(*power);
}

void PowerViewPopulator::AttachPowerView(BoardPowers::IActionablePower &power) {
    // Stays null unless both ids are set, the power belongs to the group and it has an active
    // view. Without a view the layout element is left as it was.
    Norvex::View *view = viewId && powerGroup && power.IsGroup(*powerGroup) ? power.GetActiveView(*viewId) : nullptr;
    if (!view)
        return;
    if (layoutElement)
        layoutElement->SetIgnoresLayout(false);
    view->GetTransform()->SetParent(ViewParent.Get(), false);
    auto *broker = view->GetComponent<Norvex::EventBroker>();
    if (orientation && broker)
        broker->HandleEvent(*orientation);
}

void PowerViewPopulator::Dispose() {
    // Empties the reference before the old value is used, so a second Dispose finds no manager and
    // removes nothing.
    if (const auto manager = std::exchange(powerManager, {}))
        manager->OnPowerActivated.Remove(Delegate(this, &PowerViewPopulator::OnPowerActivated));
    if (layoutElement)
        layoutElement->SetIgnoresLayout(true);
}

void PowerViewPopulatorComponent::Bind() {
    const Norvex::ServiceRef<IPowerManagerService> powers;
    // Without the service or its manager nothing is populated, which Dispose allows for.
    if (BoardPowers::IPowerManager *manager = powers ? powers->Manager() : nullptr)
        populator.Populate(*manager);
}

void PowerViewPopulator::Describe(TypeDescription<PowerViewPopulator> type) {
    using Self = PowerViewPopulator;
    type.Fields<&Self::ViewParent, &Self::viewId, &Self::powerGroup, &Self::orientation, &Self::layoutElement>();
}
void PowerViewPopulatorComponent::Describe(TypeDescription<PowerViewPopulatorComponent> type) {
    type.Base<AbstractBindableComponent>().Fields<&PowerViewPopulatorComponent::populator>();
}
DESCRIBED_TYPE(PowerViewPopulatorComponent, "Tarrowby.PowerViewPopulatorComponent")

}
