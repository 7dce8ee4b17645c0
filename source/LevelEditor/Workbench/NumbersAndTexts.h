#pragma once

#include "Foundation/Time.h"

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Small help for tools that show and read numbers, times and names.
namespace LevelEditor::PexlarUtils {

// Whether the text is a whole number of 32 bits.
bool IsNumeric(std::string_view text);
int32_t GenerateRandomSeed();

constexpr bool IsEven(int32_t number) { return number % 2 == 0; }
// Maps a number from one range to the other. Numbers outside are treated as the nearer end of the range.
constexpr float Interpolate(float val, float fromMin, float fromMax, float toMin, float toMax) {
    const float part = std::clamp((val - fromMin) / (fromMax - fromMin), 0.0f, 1.0f);
    return toMin + (toMax - toMin) * part;
}
// Takes whole turns off the angle: 370 becomes 10, and -370 becomes -10, not 350. A turn goes from start to end.
constexpr int32_t NormalizeAngleInt(int32_t angle, int32_t start = 0, int32_t end = 360) {
    return start == end ? angle : start + (angle - start) % (end - start);
}

// Returns a text such as "2026/07/04 09:05:00" for the time; for nullopt, the current time is taken.
std::string GetRecurrenceDateStr(const std::optional<DateTime> &time = {});
// Returns a text such as "2026-07-04 09:05:00", or "N/A" for numbers below 1.
std::string FormatEpochMilliseconds(int64_t milliseconds);
// Returns a text such as "1,234.5000", with this number of decimal places.
std::string FormatDecimalString(float number, int places = 4);

int32_t CountChars(std::string_view text, char character);
// Returns the last parts of the web addresses in the text, each once. Lines that begin with "-" are left out.
std::vector<std::string> ExtractTavroResourceIds(std::string_view urls, bool allowFileExtensions = false);
// Compares two names by their first numbers, so that "lv9" stands before "lv10". The result is below 0 if name1 comes
// first.
int LevelNameComparer(std::string_view name1, std::string_view name2);

}
