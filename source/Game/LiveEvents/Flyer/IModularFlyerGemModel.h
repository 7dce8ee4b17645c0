#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IModularFlyerGemModel : public virtual Norvex::IEventModel {
public:
    // How often the popup may open by itself (negative for no limit), and how often it has done so.
    virtual int32_t MaxAutoPopup() const = 0;
    virtual int32_t NumAutoPopup() const = 0;
    // The app start in which the popup last opened by itself, or -1, and how many starts must pass in between.
    virtual int32_t PreviousAutoPopupSession() const = 0;
    virtual int32_t CooldownSessions() const = 0;
};

}
