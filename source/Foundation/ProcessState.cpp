#include "Foundation/ProcessState.h"

#include <mutex>
#include <utility>

namespace Foundation {

// Recursive, because making one object may use others for the first time.
static constinit std::recursive_mutex creation;
static constinit ProcessWideSlot *youngest = nullptr;

void ProcessWideSlot::CreateOnce() {
    const std::lock_guard lock(creation);
    if (Exists())
        return;
    Create();
    createdBefore = std::exchange(youngest, this);
}

void ResetProcessState() {
    const auto takeYoungest = [] {
        const std::lock_guard lock(creation);
        ProcessWideSlot *slot = youngest;
        if (slot)
            youngest = slot->createdBefore;
        return slot;
    };
    // Destructors run without the lock, since they may wait for other threads. If they make objects again, the loop
    // destroys these, too.
    while (ProcessWideSlot *slot = takeYoungest())
        slot->Destroy();
}

}
