/*
 * Ties the Keno popup configs, which are mere aliases of shared templates, to the type names given
 * here.
 */
#include "Game/LiveEvents/Keno/KenoPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(KenoDrawingPopupConfig, "Tarrowby.KenoDrawingPopupConfig")
DESCRIBED_TYPE(KenoEventResultsPopupConfig, "Tarrowby.KenoEventResultsPopupConfig")
DESCRIBED_TYPE(ScriptableKenoEventResultsPopupConfig, "Tarrowby.ScriptableKenoEventResultsPopupConfig")

}
