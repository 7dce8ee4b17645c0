#pragma once

#include "Engine/LiveEvents/IEventModel.h"

namespace Tarrowby {

// A quest of the game, with counters of its own in the player's state.
class IBaseQuestModel : public virtual Norvex::IEventModel {
public:
    virtual int64_t GetStateData(std::string_view key, int64_t defaultValue) const = 0;
    virtual void SetStateData(std::string_view key, int64_t value) = 0;
};

}
