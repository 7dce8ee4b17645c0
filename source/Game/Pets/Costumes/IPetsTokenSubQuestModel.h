#pragma once

#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Quests/IQuestForPieces.h"

namespace Tarrowby {

// One kind of the tokens that the pets' event collects. It begins anew whenever it has paid.
class IPetsTokenSubQuestModel : public virtual IQuestForPieces, public virtual IProgressEvent {
public:
    // As the player has last seen it, from 0 to 1.
    virtual float LastProgress() const = 0;
    // What analytics call it: "Pets_common".
    virtual std::string TrackingKey() const = 0;
};

}
