#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// In a day run only wins at the first attempt count, in a night run all wins.
enum class AirshipChaseRunType : int32_t { Day, Night };

// The race of the airships, be it a competition or a user event.
class IAirshipChase : public virtual Norvex::IEventModel {
public:
    virtual AirshipChaseRunType RunType() const = 0;
};

}
