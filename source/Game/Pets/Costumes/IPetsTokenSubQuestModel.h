#pragma once

#include "Game/EventKit/IEventTraits.h"
#include "Game/EventKit/Quests/IQuestForPieces.h"

namespace Tarrowby {

// The quest for one kind of the pets' tokens. It starts again whenever it has paid its reward.
class IPetsTokenSubQuestModel : public virtual IQuestForPieces, public virtual IProgressEvent {
public:
    // The progress that the player has last seen, from 0 to 1.
    virtual float LastProgress() const = 0;
    // The name for analytics, such as "Pets_common".
    virtual std::string TrackingKey() const = 0;
};

}
