#pragma once

#include "Foundation/Signal.h"

#include <cstdint>

namespace Hostside {

class SystemMemory {
public:
    static SystemMemory &Current();

    // The whole memory, whether it is free or not. 0 if it is unknown.
    static int32_t SizeInMegabytes();
    // Gives unused memory back to the system. Otherwise the program keeps what it has freed, for later use.
    static void ReturnFree();

    // Raised when the system asks programs to free memory. Phones do; a desktop never does.
    Signal<SystemMemory> OnLowMemory;
    void AnnounceLowMemory() { OnLowMemory.Raise(); }
};

}

using namespace Hostside;
