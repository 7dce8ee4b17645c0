#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// The event that sells one airship for a while. This interface is for its badge.
class IAirshipVaultGemModel : public virtual Norvex::IEventModel {};

}
