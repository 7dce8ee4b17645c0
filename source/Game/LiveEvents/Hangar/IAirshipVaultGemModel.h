#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The sale of one airship for a while, as its badge knows it.
class IAirshipVaultGemModel : public virtual Norvex::IEventModel {};

}
