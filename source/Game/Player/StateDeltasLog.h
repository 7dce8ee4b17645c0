#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// How often each state delta of the configuration has been applied to this player.
class StateDeltasLog final : public StateComponent {
public:
    StateDeltasLog() : StateComponent("stateDeltasLog") {}

    int32_t operator[](std::string_view id) const { return ReadStored<int32_t>(dict, id, 0, IfMissing::WriteBack); }
    void SetCount(std::string_view id, int32_t count) const { Set(id, count); }
    // Forgets all deltas, and tells the backend.
    void Reset() const;
};

}
