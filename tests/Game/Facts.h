#pragma once

#include "Foundation/Text.h"

#include <map>
#include <string>

namespace Tarrowby {

// What fakes answer in a table of cases. A text such as "HasWon State=2" has the answers by the names of the functions.
// A name without a number stands for 1, a missing name for 0, and of two equal names the later counts.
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

// Overrides a getter of an interface, which returns the fact with its name.
#define FACT(Type, Name)                                                                                               \
    Type Name() const override { return static_cast<Type>(Facts::Of(#Name)); }
#define QUESTION(Name, ...)                                                                                            \
    bool Name(__VA_ARGS__) override { return Facts::Of(#Name) != 0; }
// Overrides a function of an interface. The fact with the function's name counts its calls.
#define DEED(Name, ...)                                                                                                \
    void Name(__VA_ARGS__) override { ++Facts::Of(#Name); }
