#include "Game/LiveEvents/DadavUvori/DadavUvoriPopupConfigs.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(DadavUvoriOptInPopupConfig, "Tarrowby.DadavUvoriOptInPopupConfig")
DESCRIBED_TYPE(DadavUvoriEndPopupConfig, "Tarrowby.DadavUvoriEndPopupConfig")
DESCRIBED_TYPE(ScriptableDadavUvoriOptInPopupConfig, "Tarrowby.ScriptableDadavUvoriOptInPopupConfig")
DESCRIBED_TYPE(ScriptableDadavUvoriEndPopupConfig, "Tarrowby.ScriptableDadavUvoriEndPopupConfig")

}
