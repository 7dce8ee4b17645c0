#pragma once

#include <cstdint>
#include <cstdlib>
#include <new>

// Counts the allocations of this thread. This file replaces operator new, so only one source file of a program may
// include it; others declare the counter.
thread_local int64_t allocations = 0;

[[gnu::noinline]] void *operator new(size_t size) {
    ++allocations;
    if (void *memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void *operator new(size_t size, const std::nothrow_t &) noexcept {
    ++allocations;
    return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void *memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void *memory, size_t) noexcept { std::free(memory); }
