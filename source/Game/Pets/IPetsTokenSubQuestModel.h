#pragma once

#include "Game/LiveEvents/IQuestForPieces.h"

namespace Tarrowby {

// One kind of the tokens that are collected for a pet.
class IPetsTokenSubQuestModel : public virtual IQuestForPieces {
public:
    // What analytics call it: "Pets_common".
    virtual std::string TrackingKey() const = 0;
};

}
