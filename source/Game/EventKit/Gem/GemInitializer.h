#pragma once

#include <memory>
#include <string>

namespace Kelvane::GemSdk {
class GemUserEvent;
}

namespace Tarrowby {

// Starts the client of the live events, and pays what is claimed of them.
struct GemInitializer {
    static void Initialize();
    // Once for each item of each reward. The source is the event's model; a claim for an event without one pays
    // nothing, and is logged.
    static void DefaultRewardApplier(const std::string &itemId, int32_t value,
                                     const std::shared_ptr<Kelvane::GemSdk::GemUserEvent> &evt,
                                     const std::string &rewardId);
};

}
