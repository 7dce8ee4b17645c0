#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// The base of what the parts of the game tell each other. The game's flow, which designers write, can send each of them
// by its name ("Tarrowby.PlayLevel"): list new ones in their topic's source file too.
template <typename Self>
struct FlowEvent : Norvex::GameEvent<Self> {
    static void Describe(TypeDescription<Self> type) { type.template Interface<Norvex::IGameEvent>(); }
};

}
