#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Foundation {

// Functions that depend on language and region. The program runs in one culture, so that texts, orders and stored data
// are the same on every machine; only prices are written as in other regions.
inline constexpr std::string_view cultureName = "en-US";

// The order in which people expect words: "a_b" < "a1" < "ab" < "aB" < "b" < "B". Marks come before digits and digits
// before letters; case decides only between texts that are otherwise equal. Returns a negative number, 0 or a positive
// one. Texts that differ only in invisible characters compare as equal.
int CompareCulture(std::string_view left, std::string_view right);
int CompareCultureIgnoringCase(std::string_view left, std::string_view right);
// The order of CompareCulture for sorted containers. Different texts never count as one key.
struct CultureLess {
    using is_transparent = void;
    bool operator()(std::string_view left, std::string_view right) const;
};

enum class TextComparison { Culture, CultureIgnoringCase, Ordinal, OrdinalIgnoringCase };
int Compare(std::string_view left, std::string_view right, TextComparison comparison);
// Every text contains an empty part.
bool Contains(std::string_view text, std::string_view part, TextComparison comparison);

// Lower case, with the first letter of each word in upper case.
std::string ToTitleCase(std::string_view text);
// Converts a whole text by the rules of a language, which may change its length. For texts that players read.
std::string ToUpper(std::string_view text, std::string_view culture);
std::string ToLower(std::string_view text, std::string_view culture);

// An amount as the culture writes prices, with the symbol, separators and decimals of its region: "$1,234.50".
std::string CurrencyText(double amount, std::string_view culture = cultureName);
// The ISO code of the money used in a culture's region, such as "USD"; empty when the culture has no region.
std::string CurrencyCode(std::string_view culture = cultureName);

// Whether a name such as "en-US" or "de" is known.
bool IsKnownCulture(std::string_view culture);
// The main culture of a region given by its two-letter code in any letter case: "us" gives "en-US".
std::optional<std::string> CultureOfRegion(std::string_view regionCode);
// The English name of a region: "DE" gives "Germany"; nullopt for an unknown code.
std::optional<std::string> RegionName(std::string_view regionCode);
// The two-letter codes of all regions that have a culture, in alphabetical order.
std::vector<std::string> Regions();

}

using namespace Foundation;
