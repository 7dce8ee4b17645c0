#pragma once

#include "Foundation/Time.h"

namespace Hostside {

// How long to wait for an answer of the game's servers. With a shorter limit, every attempt would fail on a slow line.
// The player need not wait so long: the game can go on with the data on the device until the answer comes.
constexpr int32_t LongestAnswerMilliseconds = 15'000;
constexpr auto LongestAnswer = TimeSpan::FromTicks(LongestAnswerMilliseconds * TimeSpan::TicksPerMillisecond);

}

using namespace Hostside;
