#pragma once

#include <sys/types.h>

namespace Hostside {

// Closes the device that decodes sounds, and waits until no other thread is at work. An InvalidOperationError where one
// doesn't end.
void AwaitOtherThreads();

// Splits the process in two, as fork() does, which costs far less than starting the program: 0 in the copy, and the
// copy's number in the original. Other threads would be missing there, so they are awaited. The copy doesn't outlive
// the original.
pid_t CopyProcess();

}

using namespace Hostside;
