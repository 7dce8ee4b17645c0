#pragma once

#include "Foundation/Time.h"

namespace Hostside {

// What the game's servers may need for an answer on a slow line. A request that ends before never gets one there,
// however often it is sent. Nobody has to wait so long: who wants to go on does so with what the device has, and takes
// the answer when it comes.
constexpr int32_t LongestAnswerMilliseconds = 15'000;
constexpr auto LongestAnswer = TimeSpan::FromTicks(LongestAnswerMilliseconds * TimeSpan::TicksPerMillisecond);

}

using namespace Hostside;
