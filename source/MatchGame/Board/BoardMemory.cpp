/*
 * Divides one fixed piece of memory per board: bookkeeping and block slots at the start, then list
 * ranges that grow upwards, and the turn's memory that grows down from the end towards them. Freed
 * slots and ranges form linked lists whose links lie in the freed memory itself. To clean up,
 * callers mark the blocks to keep and then call FreeUnmarkedBlocks, which frees the others with
 * their lists.
 */
#include "MatchGame/Board/BlockModel.h"

#include <array>
#include <cstdlib>
#include <sys/mman.h>

namespace MatchGame {

namespace {

// The memory of destroyed boards, kept for the next boards of the thread: threads that ask the system for new memory
// wait for each other. Plain data, since boards may be destroyed after all other objects of their thread.
struct SpareRooms {
    std::array<void *, 4> rooms;
    size_t count;
    bool isClosed;
};
thread_local SpareRooms spare;

// Frees the spare rooms when the thread ends. Boards destroyed after that find isClosed set and
// free their memory directly.
struct SpareRoomsEnd {
    ~SpareRoomsEnd() {
        spare.isClosed = true;
        while (spare.count > 0)
            std::free(spare.rooms[--spare.count]);
    }
};

}

BoardMemory::Owner BoardMemory::Create() {
    if (spare.count > 0)
        return Owner(new (spare.rooms[--spare.count]) BoardMemory);
    void *room = std::aligned_alloc(Size, Size);
    if (!room)
        throw std::bad_alloc();
    // Prevents huge pages, which would take far more memory than is used.
    madvise(room, Size, MADV_NOHUGEPAGE);
    return Owner(new (room) BoardMemory);
}

void BoardMemory::Free::operator()(BoardMemory *memory) const {
    // Made on a thread's first call, so that its destructor runs when that thread ends.
    static thread_local const SpareRoomsEnd end;
    if (spare.isClosed || spare.count == spare.rooms.size())
        std::free(memory);
    else
        spare.rooms[spare.count++] = memory;
}

void BoardMemory::Reset() {
    blockCount = 0;
    lastGeneration = 0;
    freeBlock = 0;
    rangesEnd = RangesStart();
    turnStart = Size;
    std::fill(std::begin(freeRanges), std::end(freeRanges), 0);
}

void BoardMemory::CopyFrom(const BoardMemory &source) {
    auto copy = [&](uint32_t from, uint32_t to) { std::memcpy(Bytes() + from, source.Bytes() + from, to - from); };
    copy(0, static_cast<uint32_t>(reinterpret_cast<char *>(source.Blocks() + source.blockCount) - source.Bytes()));
    copy(RangesStart(), source.rangesEnd);
    // TurnLists hold pointers, so after this copy they still point into the source until MoveTo is
    // called.
    copy(source.turnStart, Size);
}

BlockModel &BoardMemory::NewBlock() {
    uint32_t slot = blockCount;
    if (freeBlock) {
        slot = freeBlock - 1;
        // The link to the next free slot lies in key, and must be read before the constructor
        // below overwrites it.
        freeBlock = static_cast<uint32_t>(Blocks()[slot].key);
    } else if (blockCount == MaxBlocks)
        throw OverflowError("Too many blocks were created in one turn");
    else
        blockCount++;
    BlockModel &block = *new (Blocks() + slot) BlockModel();
    // Counts from 1 to 262143 and then starts at 1 again. It is never 0, so even an id for slot 0
    // counts as true.
    lastGeneration = lastGeneration % ((1u << (32 - BlockId::SlotBits)) - 1) + 1;
    block.id = BlockId(slot, lastGeneration);
    return block;
}

BlockModel &BoardMemory::CopyBlock(const BlockModel &source) {
    // Constructs a copied list anew: after the memcpy it still belongs to the source.
    auto begin = [](auto &list) { return new (&list) std::remove_reference_t<decltype(list)>(); };
    auto copyVariant = [&](Variant &copy, const Variant &original) {
        std::memcpy(static_cast<void *>(&copy), &original, sizeof(Variant));
        begin(copy.dataFields)->Assign({original.dataFields.begin(), original.dataFields.size()});
    };

    BlockModel &block = NewBlock();
    const BlockId id = block.id;
    std::memcpy(static_cast<void *>(&block), &source, sizeof(BlockModel));
    block.id = id;
    block.isMarked = false;
    begin(block.variants);
    for (const Variant &variant : source.variants)
        copyVariant(block.variants.Add(), variant);
    begin(block.modifiers);
    for (const ModifierVariant &modifier : source.modifiers) {
        ModifierVariant &copy = block.modifiers.Add();
        copy.name = modifier.name;
        copyVariant(copy.variant, modifier.variant);
    }
    begin(block.dataFields)->Assign({source.dataFields.begin(), source.dataFields.size()});
    begin(block.ownProperties)->Assign({source.ownProperties.begin(), source.ownProperties.size()});
    begin(block.containedBlocks);
    // Contained blocks are copied recursively and get ids of their own.
    for (const BlockModel &contained : source.GetContainedBlocks())
        block.containedBlocks.push_back(CopyBlock(contained).id);
    return block;
}

void BoardMemory::Mark(BlockModel &block) {
    if (block.isMarked)
        return;
    block.isMarked = true;
    for (BlockId contained : block.containedBlocks)
        Mark(*Find(contained));
}

// With slots 0 to 4 in use and 1 and 3 marked, slot 4 is cut off by lowering blockCount to 4, then
// slots 2 and 0 are linked. NewBlock then hands out 0, 2 and 4.
void BoardMemory::FreeUnmarkedBlocks() {
    // Goes through the slots backwards, so that the first ones are reused first and the memory in use stays small.
    freeBlock = 0;
    bool isLast = true;
    for (uint32_t slot = blockCount; slot-- > 0;) {
        BlockModel &block = Blocks()[slot];
        if (block.isMarked) {
            block.isMarked = false;
            isLast = false;
            continue;
        }
        if (block.id)
            FreeBlock(block);
        if (isLast) {
            blockCount = slot;
        } else {
            block.key = static_cast<int32_t>(freeBlock);
            freeBlock = slot + 1;
        }
    }
}

// Inner lists go first, because FreeRange writes a link into the range that holds them. Contained
// blocks stay, as their own marks decide.
void BoardMemory::FreeBlock(BlockModel &block) {
    for (Variant &variant : block.variants)
        variant.dataFields.Free();
    for (ModifierVariant &modifier : block.modifiers)
        modifier.variant.dataFields.Free();
    block.variants.Free();
    block.modifiers.Free();
    block.dataFields.Free();
    block.containedBlocks.Free();
    block.ownProperties.Free();
    block.id = {};
}

uint32_t BoardMemory::AllocateRange(uint32_t bytes) {
    // The size must be a power of two, as RoomFor gives it: 64 uses the list at index 6.
    uint32_t &free = freeRanges[std::countr_zero(bytes)];
    if (free) {
        const uint32_t place = free;
        std::memcpy(&free, Bytes() + place, sizeof free);
        return place;
    }
    if (rangesEnd + bytes > turnStart)
        throw OverflowError("The board has run out of memory");
    return std::exchange(rangesEnd, rangesEnd + bytes);
}

void BoardMemory::FreeRange(uint32_t place, uint32_t bytes) {
    // Rounds up to the size that was allocated: five elements of 12 bytes take 60 bytes of a
    // 64-byte range.
    uint32_t &free = freeRanges[std::countr_zero(RoomFor(bytes))];
    std::memcpy(Bytes() + place, &free, sizeof free);
    free = place;
}

void *BoardMemory::AllocateForTurn(size_t bytes) {
    // Rounds up to a multiple of 16, for example 20 to 32, which keeps every address aligned to
    // 16.
    const size_t rounded = (bytes + 15) / 16 * 16;
    if (rounded > turnStart - rangesEnd)
        throw OverflowError("The turn has run out of memory");
    turnStart -= static_cast<uint32_t>(rounded);
    return Bytes() + turnStart;
}

}
