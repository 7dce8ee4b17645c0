#pragma once

#include "Engine/Analytics/EventFields.h"
#include "Engine/Services/IGameEvent.h"
#include "Foundation/Types.h"

#include <utility>

namespace Tarrowby {

using Norvex::Tells;

// The base of the events that the parts of the game send each other. Each new event needs a DESCRIBED_TYPE line in its
// topic's .cpp file. This gives it the name, such as "Tarrowby.PlayLevel", by which the game's flow and the designers'
// definitions of analytics know it.
//
// An event may extend another one. Handlers go by the exact class, so those of the base don't hear it.
template <typename Self, typename Base = Norvex::IGameEvent>
struct FlowEvent : Base {
    void Reset() override { static_cast<Self &>(*this) = Self(); }

    static void Describe(TypeDescription<Self> type) { type.template Interface<Norvex::IGameEvent>(); }

protected:
    template <typename Kept>
    void ResetAllBut(Kept Self::*field) {
        Self fresh;
        fresh.*field = std::move(static_cast<Self &>(*this).*field);
        static_cast<Self &>(*this) = std::move(fresh);
    }
};

}
