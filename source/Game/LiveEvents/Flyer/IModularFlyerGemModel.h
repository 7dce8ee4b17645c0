#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IModularFlyerGemModel : public virtual Norvex::IEventModel {
public:
    // How often it may come by itself, negative for no limit, and how often it has.
    virtual int32_t MaxAutoPopup() const = 0;
    virtual int32_t NumAutoPopup() const = 0;
    // The start of the app in which it last did, or -1, and how many have to pass in between.
    virtual int32_t PreviousAutoPopupSession() const = 0;
    virtual int32_t CooldownSessions() const = 0;
};

}
