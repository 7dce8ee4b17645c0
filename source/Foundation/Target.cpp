#include "Foundation/Target.h"

#include <mutex>

namespace Foundation {

namespace {

// Free memory blocks of one Life each, the one freed last in front.
struct FreeLives {
    Life *first = nullptr;
    Life *last = nullptr;
    int count = 0;

    void Push(Life *life) {
        life->nextFree = first;
        if (!first)
            last = life;
        first = life;
        ++count;
    }
    Life *Pop() {
        Life *life = first;
        first = life->nextFree;
        --count;
        return life;
    }
    void TakeAll(FreeLives &others) {
        if (!others.first)
            return;
        others.last->nextFree = first;
        if (!first)
            last = others.last;
        first = others.first;
        count += others.count;
        others = {};
    }
};

// Chunks are never freed, since old references may read the blocks for as long as the process runs.
struct Chunk {
    Chunk *next;
    Life lives[1000];
};

constinit std::mutex poolMutex;
constinit Chunk *chunks = nullptr;
constinit FreeLives sharedLives;

// This thread's free blocks. The list has no destructor, so it still serves objects that are destroyed late in the
// thread's end.
thread_local constinit FreeLives localLives;
constexpr int maxLocalLives = 4000;

void HandBack() {
    std::lock_guard lock(poolMutex);
    sharedLives.TakeAll(localLives);
}

void HandBackAtThreadEnd() {
    struct AtThreadEnd {
        ~AtThreadEnd() { HandBack(); }
    };
    thread_local AtThreadEnd atThreadEnd;
    static_cast<void>(atThreadEnd);
}

void Refill() {
    HandBackAtThreadEnd();
    std::lock_guard lock(poolMutex);
    localLives.TakeAll(sharedLives);
    if (localLives.first)
        return;
    chunks = new Chunk{chunks, {}};
    for (Life &life : chunks->lives)
        localLives.Push(&life);
}

}

Life *Life::Begin(const Target &target) {
    if (!localLives.first)
        Refill();
    Life *life = localLives.Pop();
    life->target = &target;
    return life;
}

void Life::End(Life *life) noexcept {
    const uint32_t next = life->number.load(std::memory_order_relaxed) + 1;
    life->number.store(next, std::memory_order_relaxed);
    // If the number has wrapped around to 0, the Life isn't reused: references to its first targets would seem valid
    // again.
    if (next == 0)
        return;
    if (!localLives.first)
        HandBackAtThreadEnd();
    localLives.Push(life);
    // If this thread has too many free Lives, lets all threads use them. They pile up in a thread that ends Lives which
    // other threads have begun.
    if (localLives.count > maxLocalLives)
        HandBack();
}

Target::~Target() { EndLife(); }

void Detail::ThrowMissingReference() { throw MissingReferenceError("The object has been destroyed or was never set"); }

}
