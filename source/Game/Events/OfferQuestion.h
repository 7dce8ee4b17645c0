#pragma once

#include "Game/Events/FlowEvent.h"

namespace Tarrowby {

// Sent before a video or a campaign's letter is offered between two levels.
struct OfferQuestion : FlowEvent<OfferQuestion> {
    // Sends the event. Returns false if something more important has to be shown first.
    static bool MayOffer();

    // Set by handlers that have something more important to show, such as the rules of an event in which a win brings
    // points.
    bool MustWait = false;
};

}
