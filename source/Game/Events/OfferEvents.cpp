/*
 * Describes the events that tell analytics about offers. Shown, clicked and scrolled offers share
 * the fields of OfferEvent; OutOfCoinsClickedEvent stands apart with its own.
 */
#include "Game/Events/OfferEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(OfferEvent, "Tarrowby.OfferEvent")
DESCRIBED_TYPE(OfferShownEvent, "Tarrowby.OfferShownEvent")
DESCRIBED_TYPE(OfferClickedEvent, "Tarrowby.OfferClickedEvent")
DESCRIBED_TYPE(OfferScrolledEvent, "Tarrowby.OfferScrolledEvent")
DESCRIBED_TYPE(OutOfCoinsClickedEvent, "Tarrowby.OutOfCoinsClickedEvent")

}
