/*
 * Registers the header's two popup configuration types under their names, with no further logic.
 */
#include "Game/Pets/PetsTokenRewardPopupConfig.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(PetsTokenRewardPopupConfig, "Tarrowby.PetsTokenRewardPopupConfig")
DESCRIBED_TYPE(ScriptablePetsTokenRewardPopupConfig, "Tarrowby.ScriptablePetsTokenRewardPopupConfig")

}
