#pragma once

namespace gs::util {

// Must be called in a forked copy of the process, which lacks the timers' threads. Starts them again. This only works
// if no thread was using a timer at the time of the fork.
void BeginTimersAfterFork();

}
