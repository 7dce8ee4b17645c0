#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <typeinfo>
#include <utility>

namespace Foundation {

// What the cast makes of the object, or none, for who casts all the time. A dynamic_cast looks through all bases of the
// object's class, so it is asked but once for each class: that alone decides how far from the object's beginning the
// target lies, if there is one.
template <typename Base>
void *RememberedCast(Base *object, void *(*cast)(Base *)) {
    struct Answer {
        const std::type_info *type;
        void *(*cast)(Base *);
        bool fits;
        ptrdiff_t distance;
    };
    // A later answer takes the place of an earlier one, so nothing grows. Most threads never ask, and have none.
    using Answers = std::array<Answer, 4096>;
    thread_local Answers *answers = nullptr;
    struct AtThreadEnd {
        ~AtThreadEnd() { delete std::exchange(answers, nullptr); }
    };
    if (!answers) {
        answers = new Answers{};
        thread_local const AtThreadEnd end;
    }
    const std::type_info *const type = &typeid(*object);
    const size_t mixed = reinterpret_cast<uintptr_t>(type) / 8 * 31 + reinterpret_cast<uintptr_t>(cast) / 16;
    Answer &answer = (*answers)[(mixed ^ mixed >> 12) % answers->size()];
    char *const beginning = reinterpret_cast<char *>(object);
    if (answer.type != type || answer.cast != cast) {
        char *const found = static_cast<char *>(cast(object));
        answer = {type, cast, found != nullptr, found ? found - beginning : 0};
    }
    return answer.fits ? beginning + answer.distance : nullptr;
}

template <typename T, typename Base>
T *RememberedCast(Base *object) {
    void *(*const cast)(Base *) = [](Base *each) -> void * { return dynamic_cast<T *>(each); };
    return object ? static_cast<T *>(RememberedCast(object, cast)) : nullptr;
}

}

using namespace Foundation;
