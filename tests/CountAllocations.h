#pragma once

#include <cstdint>
#include <cstdlib>
#include <new>

// Counts how often this thread asks for memory. It takes the place of the usual functions, so only one file of a
// program may include it; the others declare the counter.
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
