/*
 * Turns numbers and times into texts for display, and picks numbers and names out of texts. The
 * two longer jobs are the extraction of ids from pasted addresses, and the order of level names,
 * which rests on FirstNumber.
 */
#include "LevelEditor/Workbench/NumbersAndTexts.h"

#include "Foundation/Format.h"
#include "Foundation/Random.h"
#include "Foundation/Text.h"

namespace LevelEditor::PexlarUtils {

bool IsNumeric(std::string_view text) { return TryParse<int32_t>(text).has_value(); }

int32_t GenerateRandomSeed() { return int32_t(SharedRandom().NextWord()); }

std::string GetRecurrenceDateStr(const std::optional<DateTime> &time) {
    const DateTime date = time.value_or(DateTime::Now());
    return Format("{0}/{1:00}/{2:00} {3:00}:{4:00}:{5:00}", date.Year(), date.Month(), date.Day(), date.Hour(),
                  date.Minute(), date.Second());
}

std::string FormatEpochMilliseconds(int64_t milliseconds) {
    return milliseconds < 1 ? "N/A" : ToText(DateTime::FromUnixMilliseconds(milliseconds), "yyyy-MM-dd HH:mm:ss");
}

// 4 places give the format "n4".
std::string FormatDecimalString(float number, int places) { return ToText(number, "n" + ToText(places)); }

int32_t CountChars(std::string_view text, char character) { return int32_t(std::ranges::count(text, character)); }

std::vector<std::string> ExtractTavroResourceIds(std::string_view urls, bool allowFileExtensions) {
    std::vector<std::string> ids;
    // A line break of "\r\n" turns into two commas, and the empty part between them is dropped.
    for (const std::string &line : SplitNonEmpty(Replace(Replace(urls, "\r", ","), "\n", ","), ",")) {
        std::string id = Trim(line);
        if (id.empty() || id.starts_with('-'))
            continue;
        // The user may have pasted a whole row of a table: its last web address counts, not the cells after it.
        if (const size_t address = id.rfind("://"); address != std::string::npos)
            id = id.substr(address, id.find_first_of(" \t", address) - address);
        // Without a slash, rfind gives npos, and npos + 1 is 0, so the whole text stays.
        id = id.substr(id.rfind('/') + 1);
        // Cuts at the last dot only: "a.b.png" becomes "a.b".
        if (!allowFileExtensions)
            id = id.substr(0, id.rfind('.'));
        // Compared after the cut, so "x/7.png" and "y/7.jpg" give one "7" unless extensions are
        // kept.
        if (std::ranges::find(ids, id) == ids.end())
            ids.push_back(id);
    }
    return ids;
}

// The first number in the name; -1 if there is none, nullopt if it is too long.
static std::optional<int32_t> FirstNumber(std::string_view name) {
    constexpr std::string_view digits = "0123456789";
    const size_t begin = name.find_first_of(digits);
    if (begin == std::string_view::npos)
        return -1;
    // In "lv10" the digits reach the end, so npos is cut down to the size 4; begin is 2, and "10"
    // is read.
    const size_t end = std::min(name.find_first_not_of(digits, begin), name.size());
    return TryParse<int32_t>(name.substr(begin, end - begin));
}

int LevelNameComparer(std::string_view name1, std::string_view name2) {
    const std::optional<int32_t> first = FirstNumber(name1), second = FirstNumber(name2);
    if (!first || !second)
        return 1;
    // A name without a number counts as -1 and comes before "lv0"; with equal numbers, the texts
    // decide.
    return *first != *second ? (*first < *second ? -1 : 1) : name1.compare(name2);
}

}
