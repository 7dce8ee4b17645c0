#pragma once

#include "Game/UI/DebugTools/DebugForm.h"

namespace Tarrowby {

// What a placement's adverts depend on, beside what the player has: a red line names the limit that holds them back.
struct AdsConfigInfoWidget {
    // Those that the tools offer.
    static const std::vector<std::string> &AdPlacements();

    static void AddTo(const DebugForm &box);

    // "{ steps: [ 1, 2 ], isShort: True }"
    static std::string FormatPropertyValue(const Value &value);
};

}
