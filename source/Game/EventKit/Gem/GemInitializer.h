#pragma once

#include <memory>
#include <string>

namespace Kelvane::GemSdk {
class GemUserEvent;
}

namespace Tarrowby {

// Starts the live-event client, and pays the rewards that are claimed from events.
struct GemInitializer {
    static void Initialize();
    // Called once for each item of each reward. The source is the event's model; a claim for an event without a model
    // pays nothing, and is logged.
    static void DefaultRewardApplier(const std::string &itemId, int32_t value,
                                     const std::shared_ptr<Kelvane::GemSdk::GemUserEvent> &evt,
                                     const std::string &rewardId);
};

}
