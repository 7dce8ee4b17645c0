#pragma once

#include "Game/LiveEvents/IEventTraits.h"

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// One kind of the tokens that the pets' event collects. It begins anew whenever it has paid.
class IPetsTokenSubQuestModel : public virtual Norvex::IQuestModel, public virtual IProgressEvent {
public:
    // How many it takes.
    virtual int32_t Amount() const = 0;
    virtual std::string Variant() const = 0;
    // As the player has last seen it, from 0 to 1.
    virtual float LastProgress() const = 0;
};

}
