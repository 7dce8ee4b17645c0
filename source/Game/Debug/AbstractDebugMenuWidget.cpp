/*
 * Registers the base type of the menu's tools as an abstract kind of data asset.
 */
#include "Game/Debug/AbstractDebugMenuWidget.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void AbstractDebugMenuWidget::Describe(TypeDescription<AbstractDebugMenuWidget> type) {
    type.Base<DataAsset>().Abstract();
}
DESCRIBED_TYPE(AbstractDebugMenuWidget, "Tarrowby.AbstractDebugMenuWidget")

}
