/*
 * Event model interface that adds one query: whether force claim is active.
 */
#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IAirshipChaseGemPvpModel : public virtual Norvex::IEventModel {
public:
    virtual bool IsForceClaimActive() const = 0;
};

}
