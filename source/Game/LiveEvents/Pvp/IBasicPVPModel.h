#pragma once

#include "Engine/LiveEvents/IEventModel.h"

#include <memory>

namespace Tarrowby {

class BasePVPState;

// A competition that keeps something in the player's state.
class IBasicPVPModel : public virtual Norvex::IEventModel {
public:
    // Of its own kind, under its id. Never none.
    virtual std::unique_ptr<BasePVPState> CreatePVPState(const Dictionary &pvp) const = 0;
};

}
