#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Foundation {

// Remembers what was made of the texts in files, for as long as they stay the same: tests and tours start the game
// hundreds of times. Who starts it once needs no memory for that, so it begins when the first start has ended.
//
//     static auto &parts = *new RememberedTexts<Part>;
//     if (const Part *known = parts.Find(file, text))
//         return *known;
//
// What is remembered must not be changed. All of this belongs to the main thread.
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
    // None for another text than the last one of this name.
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
