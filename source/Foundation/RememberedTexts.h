#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Foundation {

// Remembers objects that were made from the texts of files, until the texts change. This serves tests and tours, which
// start the game hundreds of times. Remembering begins only after the game's first run, so it costs players no memory.
//
//     static auto &parts = *new RememberedTexts<Part>;
//     if (const Part *known = parts.Find(file, text))
//         return *known;
//
// The remembered objects must not be changed. All of this belongs to the main thread.
class TextMemory {
public:
    static void Begin() { hasBegun = true; }
    static bool HasBegun() { return hasBegun; }

protected:
    static inline constinit bool hasBegun = false;
};

template <typename T>
class RememberedTexts : TextMemory {
public:
    // Null if the text isn't the last one that was added under this name.
    const T *Find(std::string_view name, std::string_view text) const {
        const auto known = all.find(name);
        return known != all.end() && known->second.text == text ? &known->second.made : nullptr;
    }
    void Add(std::string_view name, std::string_view text, T made) {
        if (hasBegun)
            all.insert_or_assign(std::string(name), Known{std::string(text), std::move(made)});
    }

private:
    struct Known {
        std::string text;
        T made;
    };

    std::map<std::string, Known, std::less<>> all;
};

}

using namespace Foundation;
