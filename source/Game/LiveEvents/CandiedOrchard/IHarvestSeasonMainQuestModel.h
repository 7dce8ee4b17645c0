#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

class IHarvestSeasonMainQuestModel : public virtual Norvex::IEventModel {
public:
    enum class TaskState : int32_t { PlayLevel, Ripening, CanHarvest };

    virtual TaskState CurrentTaskState() const = 0;
    // True once the player has been told how the event works.
    virtual bool HasShownQuestFtue() const = 0;
    // Whether the level that was played last has watered the tree.
    virtual bool HasProgressedThisLevel() const = 0;
    virtual bool IsInCorrectLevel() const = 0;
    // The key of the picture behind the event's levels; empty for the island's own.
    virtual std::string BackgroundSpriteKey() const = 0;
};

}
