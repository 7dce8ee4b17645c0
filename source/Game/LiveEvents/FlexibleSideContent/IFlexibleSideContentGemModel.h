#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IFlexibleSideContentGemModel : public virtual Norvex::IEventModel {};

}
