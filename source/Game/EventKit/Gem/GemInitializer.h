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
    // Pays one item of a claimed reward. Throws an Error if the event has no model; the reward then stays unclaimed.
    static void DefaultRewardApplier(const std::string &itemId, int32_t value,
                                     const std::shared_ptr<Kelvane::GemSdk::GemUserEvent> &evt,
                                     const std::string &rewardId);
};

}
