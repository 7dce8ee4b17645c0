#pragma once

#include "Foundation/Signal.h"

#include <cstdint>

namespace Hostside {

// The working memory of the machine.
class SystemMemory {
public:
    static SystemMemory &Current();

    // All of it, whether it is free or not. 0 when it cannot be told.
    static int32_t SizeInMegabytes();
    // Gives the system what this program has freed but still holds.
    static void ReturnFree();

    // The system asks programs to give back what they can. Phones do; a desktop never does.
    Signal<SystemMemory> OnLowMemory;
    void AnnounceLowMemory() { OnLowMemory.Raise(); }
};

}

using namespace Hostside;
