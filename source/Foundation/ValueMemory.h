#pragma once

#include <array>
#include <cstddef>
#include <new>

// The memory of trees of values: many small blocks that come and go together. Each thread reuses the blocks that it
// frees, which makes copying a tree nearly three times as fast.
namespace Foundation::Detail {

// With the address sanitizer no block is kept, since it only checks memory that has returned to the heap.
#ifdef __SANITIZE_ADDRESS__
constexpr size_t MostKept = 0;
#else
constexpr size_t MostKept = 8 << 20;
#endif

struct FreeBlock {
    FreeBlock *next;
};

// Freed blocks by size, in steps of 16 bytes. It has no destructor, so it still serves values that are destroyed late
// in the thread's end.
struct FreeBlocks {
    static constexpr size_t Step = 16;
    static constexpr size_t Largest = 512;

    static size_t RowOf(size_t size) { return (size + Step - 1) / Step; }

    std::array<FreeBlock *, Largest / Step + 1> rows{};
    // How many more bytes may be kept: 0 before the first block and after the thread's end.
    size_t room = 0;
    bool hasStarted = false;
};

inline constinit thread_local FreeBlocks freeBlocks;

// Gives the kept blocks back when the thread ends.
struct FreeBlocksEnd {
    FreeBlocksEnd() { freeBlocks.room = MostKept; }
    ~FreeBlocksEnd() {
        freeBlocks.room = 0;
        for (FreeBlock *&row : freeBlocks.rows)
            while (FreeBlock *block = row) {
                row = block->next;
                ::operator delete(block);
            }
    }
};

inline void *AllocateBlock(size_t size) {
    if (size > FreeBlocks::Largest)
        return ::operator new(size);
    size_t row = FreeBlocks::RowOf(size);
    FreeBlock *&first = freeBlocks.rows[row];
    if (!first)
        return ::operator new(row * FreeBlocks::Step);
    freeBlocks.room += row * FreeBlocks::Step;
    FreeBlock *block = first;
    first = block->next;
    return block;
}

// The size must be the one that the block was allocated with.
inline void ReleaseBlock(void *block, size_t size) noexcept {
    size_t row = FreeBlocks::RowOf(size);
    size_t rounded = row * FreeBlocks::Step;
    if (!freeBlocks.hasStarted) {
        freeBlocks.hasStarted = true;
        static thread_local FreeBlocksEnd end;
    }
    if (!block || size > FreeBlocks::Largest || rounded > freeBlocks.room) {
        ::operator delete(block);
        return;
    }
    freeBlocks.room -= rounded;
    freeBlocks.rows[row] = new (block) FreeBlock{freeBlocks.rows[row]};
}

}
