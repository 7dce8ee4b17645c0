#pragma once

#include "Game/UI/DebugTools/DebugForm.h"

namespace Tarrowby {

// Shows the limits of a placement's adverts beside the player's own values. A red line marks a limit that holds the
// adverts back.
struct AdsConfigInfoWidget {
    // The placements that the tools offer.
    static const std::vector<std::string> &AdPlacements();

    static void AddTo(const DebugForm &box);

    // Such as "{ steps: [ 1, 2 ], isShort: True }".
    static std::string FormatPropertyValue(const Value &value);
};

}
