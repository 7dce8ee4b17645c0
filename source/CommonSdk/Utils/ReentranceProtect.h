#pragma once

#include <concepts>
#include <utility>

namespace Kelvane::CommonSdk {

// Keeps a thread from entering a section again that it is in already, such as the writing of a log record that logs
// itself. It is no lock: several threads may be inside at once.
class ReentranceProtect {
public:
    // Whether this thread is inside.
    bool InSection() const {
        for (const Entry *entry = innermost; entry; entry = entry->outer) {
            if (entry->guard == this)
                return true;
        }
        return false;
    }

    // What the section answers, or the fallback when this thread is inside already: a value, or a function that gives
    // it.
    template <std::invocable Section, typename Fallback>
    auto Execute(Section &&section, Fallback &&fallback) -> decltype(section()) {
        if (!InSection()) {
            const Entry entry(*this);
            return section();
        }
        if constexpr (std::invocable<Fallback &>)
            return fallback();
        else
            return std::forward<Fallback>(fallback);
    }
    // Skips the section when this thread is inside already.
    template <std::invocable Section>
    void Execute(Section &&section) {
        Execute([&] { section(); }, [] {});
    }

private:
    // The sections that a thread is in, innermost first.
    struct Entry {
        explicit Entry(const ReentranceProtect &guard) : guard(&guard), outer(std::exchange(innermost, this)) {}
        ~Entry() { innermost = outer; }
        Entry(const Entry &) = delete;
        Entry &operator=(const Entry &) = delete;

        const ReentranceProtect *guard;
        const Entry *outer;
    };
    static inline thread_local const Entry *innermost = nullptr;
};

}
