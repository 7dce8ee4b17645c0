#pragma once

#include "Foundation/Signal.h"

#include <limits>
#include <map>
#include <string>
#include <string_view>

namespace StandIns {

// Delays the answers of the phone's services, such as its store, a sign-in or an advert. Tests and tours set the
// delays; otherwise each service answers at once.
struct SlowAnswers {
    // The services that can have a delay. That of "store-sheet" is the time until the store opens its sheet.
    static constexpr std::string_view Services[] = {"adverts",       "age",      "checkout",   "consent", "network",
                                                    "notifications", "platform", "review",     "rewards", "sharing",
                                                    "sign-in",       "store",    "store-sheet"};
    static constexpr float Never = std::numeric_limits<float>::infinity();

    static SlowAnswers &Current();

    // Sets the delay of this service. An empty name sets it for all services that have no delay of their own.
    void SetDelay(std::string_view service, float seconds);

    static void Send(std::string_view service, Action answer);
    // Answers in the next frame at the earliest, not within the call.
    static void SendLater(std::string_view service, const Action &answer);

private:
    float DelayOf(std::string_view service) const;

    std::map<std::string, float, std::less<>> delays;
};

}
