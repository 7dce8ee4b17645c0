#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Foundation/Types.h"

// Game events about powers. The trees of powers send them by name.
namespace BoardPowers {

template <typename Self>
class PowerEvent : public Norvex::ContextlessEvent {
public:
    static void Describe(TypeDescription<Self> type) { type.template Interface<IGameEvent>(); }
};

// Sent when a power begins to act.
class PowerActivatedEvent : public PowerEvent<PowerActivatedEvent> {};
// Sent when a power is fully charged.
class PowerReadyEvent : public PowerEvent<PowerReadyEvent> {};
// Sent when a power has acted.
class PowerFinishedEvent : public PowerEvent<PowerFinishedEvent> {};
// Sent when the player has paid for a charge.
class PurchaseRechargeSuccess : public PowerEvent<PurchaseRechargeSuccess> {};

}
