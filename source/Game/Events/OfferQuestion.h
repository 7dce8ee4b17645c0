#pragma once

#include "Game/Events/FlowEvent.h"

namespace Tarrowby {

// Asked before a film or a campaign's letter is offered between two levels.
struct OfferQuestion : FlowEvent<OfferQuestion> {
    // Sends the question. False if something more important has yet to come.
    static bool MayOffer();

    // Set by whoever has something more important, such as the rules of an event in which a win brings points.
    bool MustWait = false;
};

}
