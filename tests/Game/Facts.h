#pragma once

#include "Foundation/Text.h"

#include <map>
#include <string>

namespace Tarrowby {

// What a test's fakes answer. After Are("HasWon State=2"), HasWon returns 1, State returns 2, and all other functions
// return 0. If a name comes twice, the later one counts.
struct Facts {
    static void Are(std::string_view text) {
        values.clear();
        for (const auto &fact : Split(text, ' ')) {
            const size_t sign = fact.find('=');
            values[std::string(fact.substr(0, sign))] =
                sign == fact.npos ? 1 : std::stoll(std::string(fact.substr(sign + 1)));
        }
    }
    static int64_t &Of(std::string_view name) { return values[std::string(name)]; }

private:
    static inline std::map<std::string, int64_t> values;
};

}

// Overrides a getter of an interface. It returns the fact with the getter's name.
#define FACT(Type, Name)                                                                                               \
    Type Name() const override { return static_cast<Type>(Facts::Of(#Name)); }
#define QUESTION(Name, ...)                                                                                            \
    bool Name(__VA_ARGS__) override { return Facts::Of(#Name) != 0; }
// Overrides a function of an interface. The fact with the function's name counts its calls.
#define DEED(Name, ...)                                                                                                \
    void Name(__VA_ARGS__) override { ++Facts::Of(#Name); }
