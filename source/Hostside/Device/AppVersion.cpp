/*
 * Keeps the program's version for the whole process and compares versions number by number.
 */
#include "Hostside/Device/AppVersion.h"

#include "Foundation/Numbers.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"

namespace Hostside {

namespace {

struct Version {
    std::string text = "1.1";
};
constinit ProcessWide<Version> version;

// A part that is no number counts as 0.
std::vector<int32_t> NumbersOf(std::string_view version) {
    std::vector<int32_t> numbers;
    for (const std::string &part : Split(version, '.'))
        numbers.push_back(TryParse<int32_t>(part).value_or(0));
    return numbers;
}

}

const std::string &AppVersion::Current() { return version.Get().text; }

bool AppVersion::IsOlder(std::string_view version, std::string_view other) {
    // Vectors compare from the first number on: {2, 9, 5} is less than {2, 10} because 9 < 10. If
    // one is the start of the other, the shorter is less, so 1.1 is older than 1.1.0.
    return NumbersOf(version) < NumbersOf(other);
}

void AppVersion::Set(std::string newVersion) { version.Get().text = std::move(newVersion); }

}
