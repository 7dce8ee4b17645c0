#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <typeinfo>

// The linker has each dynamic_cast of the program call the second one (CMakeLists.txt); the first is the library's.
extern "C" void *__real___dynamic_cast(const void *, const std::type_info *, const std::type_info *, ptrdiff_t);
extern "C" void *__wrap___dynamic_cast(const void *, const std::type_info *, const std::type_info *, ptrdiff_t);

namespace {

// An object begins with its table of virtual functions, and each base in it that has some does so too. So that alone
// decides how far from there the target lies, if there is one.
struct Answer {
    std::atomic<const void *> table;
    const std::type_info *from;
    const std::type_info *to;
    ptrdiff_t distance;
};

constexpr ptrdiff_t isNone = PTRDIFF_MIN;
constexpr int mostTries = 16;
// All threads share them, and none ever changes. A week of play fills a quarter, all that there is half.
constinit std::array<Answer, 1 << 16> answers{};

size_t FirstPlace(const void *table, const std::type_info *to) {
    const uint64_t mixed = reinterpret_cast<uintptr_t>(table) * 31 + reinterpret_cast<uintptr_t>(to);
    return mixed * 0x9E3779B97F4A7C15 >> 32;
}

}

// The library looks through all bases of the object's class, and compares their names: that was a third of the longest
// frames. So it is asked but once for each class.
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
    // Until the answer is whole, its place only looks taken.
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
