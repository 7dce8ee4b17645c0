#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

namespace gs::quest {

// How long an occurrence lasts, as "years:months:days:hours:minutes:seconds". The first parts may be left out: "90" is
// ninety seconds, "2:0:0:0" two days. Any other text gives a duration of 0.
class Duration {
public:
    explicit Duration(std::string_view text);

    int32_t Year() const { return parts[0]; }
    int32_t Month() const { return parts[1]; }
    int32_t Day() const { return parts[2]; }
    int32_t Hour() const { return parts[3]; }
    int32_t Minute() const { return parts[4]; }
    int32_t Second() const { return parts[5]; }
    // Returns the text from which the duration was read, or nullopt if it was not valid.
    const std::optional<std::string> &ToString() const { return text; }

private:
    std::array<int32_t, 6> parts{};
    std::optional<std::string> text;
};

}
