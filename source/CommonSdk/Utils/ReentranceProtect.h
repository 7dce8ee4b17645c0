#pragma once

#include <concepts>
#include <utility>

namespace Kelvane::CommonSdk {

// Keeps a thread from entering a section that it is already in, for example if the writing of a log record logs
// something itself. This is no lock: several threads may be inside at once.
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

    // Returns the section's result, or the fallback if this thread is already inside. The fallback is a value or a
    // function that returns one.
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
    // Skips the section if this thread is already inside.
    template <std::invocable Section>
    void Execute(Section &&section) {
        Execute([&] { section(); }, [] {});
    }

private:
    // A section that this thread is in, linked to the one around it.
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
