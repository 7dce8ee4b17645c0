#pragma once

namespace gs::util {

// A copy of the process has none of the timers' threads: this begins them anew. Only a copy made at rest can go on.
void BeginTimersAfterFork();

}
