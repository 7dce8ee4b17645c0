#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <typeinfo>

// The linker makes each dynamic_cast of the program call __wrap___dynamic_cast (see CMakeLists.txt).
// __real___dynamic_cast is the library's function.
extern "C" void *__real___dynamic_cast(const void *, const std::type_info *, const std::type_info *, ptrdiff_t);
extern "C" void *__wrap___dynamic_cast(const void *, const std::type_info *, const std::type_info *, ptrdiff_t);

namespace {

// The remembered result of a cast. An object begins with a pointer to its table of virtual functions, and so does each
// of its bases with virtual functions. This pointer alone decides whether the cast succeeds, and how far from it the
// target lies.
struct Answer {
    std::atomic<const void *> table;
    const std::type_info *from;
    const std::type_info *to;
    ptrdiff_t distance;
};

constexpr ptrdiff_t isNone = PTRDIFF_MIN;
constexpr int mostTries = 16;
// The remembered answers, which all threads share. An answer never changes. A week of play fills a quarter of the
// entries, all casts of the program fill half.
constinit std::array<Answer, 1 << 16> answers{};

size_t FirstPlace(const void *table, const std::type_info *to) {
    const uint64_t mixed = reinterpret_cast<uintptr_t>(table) * 31 + reinterpret_cast<uintptr_t>(to);
    return mixed * 0x9E3779B97F4A7C15 >> 32;
}

}

// The library's cast looks through all bases of the object's class and compares their names, which took a third of the
// longest frames. So it is called only once for each class and target.
void *__wrap___dynamic_cast(const void *object, const std::type_info *from, const std::type_info *to, ptrdiff_t hint) {
    const void *const table = *static_cast<const void *const *>(object);
    const auto *const beginning = static_cast<const std::byte *>(object);
    const size_t first = FirstPlace(table, to);
    Answer *free = nullptr;
    for (size_t place = first; place < first + mostTries && !free; ++place) {
        Answer &answer = answers[place % answers.size()];
        const void *const known = answer.table.load(std::memory_order_acquire);
        if (!known)
            free = &answer;
        else if (known == table && answer.to == to && answer.from == from)
            return answer.distance == isNone ? nullptr : const_cast<std::byte *>(beginning + answer.distance);
    }

    void *const found = __real___dynamic_cast(object, from, to, hint);
    // The address of this constant marks an entry as taken until the answer is complete.
    static constexpr char isBeingWritten = 0;
    const void *expected = nullptr;
    if (free && free->table.compare_exchange_strong(expected, &isBeingWritten)) {
        free->from = from;
        free->to = to;
        free->distance = found ? static_cast<const std::byte *>(found) - beginning : isNone;
        free->table.store(table, std::memory_order_release);
    }
    return found;
}
