#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// By day the first win of each level counts, by night every win.
enum class AirshipChaseRunType : int32_t { Day, Night };

// The race of the airships, be it a competition or a user event.
class IAirshipChase : public virtual Norvex::IEventModel {
public:
    virtual AirshipChaseRunType RunType() const = 0;
};

}
