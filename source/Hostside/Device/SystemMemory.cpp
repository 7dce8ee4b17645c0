/*
 * Reads the size of the physical memory, trims the heap, and holds the one object whose signal
 * announces low memory.
 */
#include "Hostside/Device/SystemMemory.h"

#include "Foundation/ProcessState.h"

#include <malloc.h>
#include <unistd.h>

namespace Hostside {

static constinit ProcessWide<SystemMemory> theSystemMemory;

SystemMemory &SystemMemory::Current() { return theSystemMemory.Get(); }

int32_t SystemMemory::SizeInMegabytes() {
    const int64_t pages = sysconf(_SC_PHYS_PAGES);
    // sysconf returns -1 for an unknown value, which becomes 0.
    return pages > 0 ? int32_t(pages * sysconf(_SC_PAGESIZE) >> 20) : 0;
}

void SystemMemory::ReturnFree() { malloc_trim(0); }

}
