#pragma once

#include "Foundation/Errors.h"

#include <algorithm>
#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <new>
#include <span>

namespace MatchGame {

class BlockModel;

// Identifies a block for as long as it exists, in its board and in every clone of the board. Keep this, not a
// reference, from one turn to the next.
class BlockId {
public:
    constexpr BlockId() = default;

    constexpr explicit operator bool() const { return value != 0; }
    friend constexpr bool operator==(BlockId, BlockId) = default;

private:
    friend class BoardMemory;
    static constexpr int SlotBits = 14;

    constexpr BlockId(uint32_t slot, uint32_t generation) : value(generation << SlotBits | slot) {}
    constexpr uint32_t Slot() const { return value & ((1u << SlotBits) - 1); }

    // The block's slot, and in the higher bits a number that tells it from earlier blocks in the slot.
    uint32_t value = 0;
};

// Holds a board's blocks and tiles with all their lists. Blocks and tiles never move, and have no pointers into the
// memory, so copying the bytes in use clones them.
//
// Reserves all its address space at once, but takes memory only for what is used. Its start is aligned to its size, so
// that Of() finds it from any address inside.
class BoardMemory {
public:
    struct Free {
        void operator()(BoardMemory *memory) const;
    };
    using Owner = std::unique_ptr<BoardMemory, Free>;

    static Owner Create();
    static BoardMemory &Of(const void *inside) {
        return *reinterpret_cast<BoardMemory *>(reinterpret_cast<uintptr_t>(inside) & ~uintptr_t(Size - 1));
    }
    BoardMemory(const BoardMemory &) = delete;
    BoardMemory &operator=(const BoardMemory &) = delete;

    void CopyFrom(const BoardMemory &source);
    void Reset();

    // Creates a block without any content. References to blocks stay valid until the next turn starts.
    BlockModel &NewBlock();
    // Creates an independent copy of a block, also from another board, with its lists and contained blocks.
    BlockModel &CopyBlock(const BlockModel &source);
    // Returns null once the block has been freed.
    BlockModel *Find(BlockId id) const;
    // Frees every block that is not marked (see Mark), and clears the marks.
    void FreeUnmarkedBlocks();
    // Protects the block, and those that it contains, from the next FreeUnmarkedBlocks.
    void Mark(BlockModel &block);

    // Memory for lists. A place is an offset from the start of the memory; 0 means none.
    uint32_t AllocateRange(uint32_t bytes);
    void FreeRange(uint32_t place, uint32_t bytes);
    static constexpr uint32_t RoomFor(uint32_t bytes) { return std::max(16u, std::bit_ceil(bytes)); }

    // Memory for the lists of breaks and matches, taken from the end backwards. All of it is freed when a turn starts.
    void *AllocateForTurn(size_t bytes);
    void FreeTurn() { turnStart = Size; }

    // For a pointer to something in `source`, returns the pointer to its copy in this memory. Other pointers are
    // returned unchanged.
    template <typename T>
    T *Here(const BoardMemory &source, T *there) const {
        const ptrdiff_t place = reinterpret_cast<const char *>(there) - reinterpret_cast<const char *>(&source);
        const bool isInside = place >= 0 && place < ptrdiff_t(Size);
        return isInside ? reinterpret_cast<T *>(reinterpret_cast<uintptr_t>(this) + place) : there;
    }

private:
    static constexpr uint32_t Size = 8u << 20;
    static constexpr uint32_t MaxBlocks = 1u << BlockId::SlotBits;

    BoardMemory() { Reset(); }
    template <typename T>
    friend class FlatList;

    char *Bytes() const { return reinterpret_cast<char *>(const_cast<BoardMemory *>(this)); }
    BlockModel *Blocks() const;
    static uint32_t RangesStart();
    void FreeBlock(BlockModel &block);

    uint32_t blockCount;
    uint32_t lastGeneration;
    // The first free slot plus 1; 0 if there is none. Each free slot holds the number of the next one.
    uint32_t freeBlock;
    uint32_t rangesEnd;
    uint32_t turnStart;
    // The first free range of each size, by the logarithm of the size.
    uint32_t freeRanges[32];
};

// A short list of plain data inside a board's memory. It must be a member of an object that lies there, and can't be
// copied by itself. Its elements move when it grows.
template <typename T>
class FlatList {
public:
    FlatList() = default;
    FlatList(const FlatList &) = delete;
    FlatList &operator=(const FlatList &) = delete;

    T *begin() { return Elements(); }
    T *end() { return Elements() + count; }
    const T *begin() const { return Elements(); }
    const T *end() const { return Elements() + count; }
    uint32_t size() const { return count; }
    bool empty() const { return count == 0; }
    T &operator[](size_t index) { return Elements()[index]; }
    const T &operator[](size_t index) const { return Elements()[index]; }
    T &back() { return Elements()[count - 1]; }

    T &Add() {
        Reserve(count + 1u);
        return *new (Elements() + count++) T();
    }
    void push_back(const T &value)
        requires std::copy_constructible<T>
    {
        const T copy = value;
        Reserve(count + 1u);
        new (Elements() + count++) T(copy);
    }
    void erase(T *element) {
        std::memmove(static_cast<void *>(element), element + 1, (end() - element - 1) * sizeof(T));
        count--;
    }
    // Keeps the memory of the elements.
    void clear() { count = 0; }
    void Free() {
        if (capacity)
            BoardMemory::Of(this).FreeRange(place, capacity * sizeof(T));
        place = 0, count = 0, capacity = 0;
    }
    // Replaces the content by copies of these values. Only for plain elements without lists of their own.
    void Assign(std::span<const T> values)
        requires std::is_trivially_copyable_v<T>
    {
        Reserve(values.size());
        std::copy(values.begin(), values.end(), Elements());
        count = static_cast<uint16_t>(values.size());
    }

private:
    T *Elements() const { return place ? reinterpret_cast<T *>(BoardMemory::Of(this).Bytes() + place) : nullptr; }
    void Reserve(size_t wanted) {
        if (wanted <= capacity)
            return;
        if (wanted > UINT16_MAX)
            throw OverflowError("A list on the board is too long");
        BoardMemory &memory = BoardMemory::Of(this);
        const uint32_t room = BoardMemory::RoomFor(static_cast<uint32_t>(wanted * sizeof(T)));
        const uint32_t newPlace = memory.AllocateRange(room);
        if (count)
            std::memcpy(static_cast<void *>(memory.Bytes() + newPlace), Elements(), count * sizeof(T));
        if (capacity)
            memory.FreeRange(place, capacity * sizeof(T));
        place = newPlace;
        capacity = static_cast<uint16_t>(std::min<size_t>(room / sizeof(T), UINT16_MAX));
    }

    uint32_t place = 0;
    uint16_t count = 0;
    uint16_t capacity = 0;
};

// A short list that lasts until the next turn starts; Mechanic.h tells how to keep one longer. Copies share their
// elements, but adding to one copy doesn't change the others.
template <typename T>
class TurnList {
public:
    TurnList() = default;
    TurnList(const TurnList &other) : elements(other.elements), count(other.count), capacity(other.count) {}
    TurnList &operator=(const TurnList &other) {
        elements = other.elements;
        count = capacity = other.count;
        return *this;
    }
    TurnList(BoardMemory &memory, std::span<const T> values) {
        Reserve(memory, static_cast<uint32_t>(values.size()));
        std::copy(values.begin(), values.end(), elements);
        count = static_cast<uint32_t>(values.size());
    }
    TurnList(BoardMemory &memory, std::initializer_list<T> values)
        : TurnList(memory, std::span<const T>(values.begin(), values.size())) {}

    const T *begin() const { return elements; }
    const T *end() const { return elements + count; }
    uint32_t size() const { return count; }
    bool empty() const { return count == 0; }
    const T &operator[](size_t index) const { return elements[index]; }

    void Add(BoardMemory &memory, const T &value) {
        if (count == capacity)
            Reserve(memory, count * 2 + 2);
        elements[count++] = value;
    }
    void Clear() { *this = {}; }

    // Called after a board was cloned: makes the list use the elements in the clone's memory.
    void MoveTo(const BoardMemory &memory, const BoardMemory &source) { elements = memory.Here(source, elements); }

private:
    static_assert(std::is_trivially_destructible_v<T>);

    void Reserve(BoardMemory &memory, uint32_t wanted) {
        T *room = static_cast<T *>(memory.AllocateForTurn(wanted * sizeof(T)));
        std::uninitialized_copy(begin(), end(), room);
        elements = room;
        capacity = wanted;
    }

    T *elements = nullptr;
    uint32_t count = 0;
    uint32_t capacity = 0;
};

}
