#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Types.h"

// What the trees of powers tell everybody, with the action that sends an event by its name.
namespace BoardPowers {

template <typename Self>
class PowerEvent : public Norvex::ContextlessEvent {
public:
    static void Describe(TypeDescription<Self> type) { type.template Interface<IGameEvent>(); }
};

// A power begins to act.
class PowerActivatedEvent : public PowerEvent<PowerActivatedEvent> {};
// It is charged.
class PowerReadyEvent : public PowerEvent<PowerReadyEvent> {};
// It has acted.
class PowerFinishedEvent : public PowerEvent<PowerFinishedEvent> {};
// The player has paid for a charge.
class PurchaseRechargeSuccess : public PowerEvent<PurchaseRechargeSuccess> {};

}
