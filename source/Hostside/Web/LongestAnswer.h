#pragma once

#include "Foundation/Time.h"

namespace Hostside {

// The time that the game's servers may need for an answer on a slow line. With a shorter limit, a request fails on such
// a line however often it is repeated. The player need not wait so long: the game can go on with the data on the
// device, and use the answer when it comes.
constexpr int32_t LongestAnswerMilliseconds = 15'000;
constexpr auto LongestAnswer = TimeSpan::FromTicks(LongestAnswerMilliseconds * TimeSpan::TicksPerMillisecond);

}

using namespace Hostside;
