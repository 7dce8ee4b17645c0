/*
 * Turns a counting score into a label's text and describes the popup's component types with their
 * bases.
 */
#include "Game/EventKit/Pvp/PVPComponents.h"

#include "Engine/UI/Text/TextWidgets.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

std::string PVPProgressUpdater::BuildString(Norvex::Observable &observable) const {
    // The reference cast throws std::bad_cast for an observable that is not a TweenedValueModel,
    // so bind this updater only to one.
    return ToText(dynamic_cast<Norvex::TweenedValueModel &>(observable).GetUIValue());
}

void PVPComponentDriver::Describe(TypeDescription<PVPComponentDriver> type) {
    type.Base<AbstractCanvasComponentDriver>();
}
void PVPComponent::Describe(TypeDescription<PVPComponent> type) { type.Base<AbstractBindableComponent>(); }
void PVPPopupComponent::Describe(TypeDescription<PVPPopupComponent> type) { type.Base<PVPComponent>(); }
void PVPProgressUpdater::Describe(TypeDescription<PVPProgressUpdater> type) { type.Base<LabelTextUpdater>(); }
DESCRIBED_TYPE(PVPComponentDriver, "Tarrowby.PVPComponentDriver")
DESCRIBED_TYPE(PVPProgressUpdater, "Tarrowby.PVPProgressUpdater")

}
