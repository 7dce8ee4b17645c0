/*
 * Compares, searches, converts and formats UTF-8 texts with ICU's language data. Two shared
 * collations, one that sees case and one that doesn't, stand behind the cultural comparisons and
 * searches. A comparison is answered from a table of ranks while both texts are printable ASCII,
 * and goes to the ICU collator as soon as another character occurs; searches by culture use ICU
 * directly. The case conversions for a culture pass through UTF-16 and back. The region functions
 * rest on ICU's lists of countries and locales, with RegionName deciding which codes count.
 */
#include "Foundation/Culture.h"

#include "Foundation/Errors.h"
#include "Foundation/Text.h"

#include <algorithm>
#include <array>
#include <memory>
#include <set>
#include <span>
#include <unicode/brkiter.h>
#include <unicode/coll.h>
#include <unicode/numfmt.h>
#include <unicode/stsearch.h>
#include <unicode/tblcoll.h>
#include <unicode/ucurr.h>
#include <unicode/unistr.h>

namespace Foundation {

namespace {

// Only errors throw. ICU's warnings, such as the use of fallback data, don't count as failures.
void Check(UErrorCode status) {
    if (U_FAILURE(status))
        throw InvalidOperationError(std::string("The language data is not available: ") + u_errorName(status));
}

// Borrows the bytes, so the text must outlive the piece.
icu::StringPiece Piece(std::string_view text) { return {text.data(), int32_t(text.size())}; }

icu::UnicodeString Wide(std::string_view text) { return icu::UnicodeString::fromUTF8(Piece(text)); }

std::string Narrow(const icu::UnicodeString &text) {
    std::string bytes;
    return text.toUTF8String(bytes);
}

// ICU expects a terminated string, which a string_view doesn't promise, hence the copy.
icu::Locale LocaleOf(std::string_view culture) { return icu::Locale::createFromName(std::string(culture).c_str()); }

// Comparing with a collator changes nothing in it, so all threads share one.
class Collation {
public:
    explicit Collation(icu::Collator::ECollationStrength strength) {
        UErrorCode status = U_ZERO_ERROR;
        collator.reset(icu::Collator::createInstance(LocaleOf(cultureName), status));
        // Has to come before the collator is used, because the pointer is null after a failure.
        Check(status);
        collator->setStrength(strength);
        // The ranks are read off the collator, so its strength must already be set.
        RankAscii();
    }

    int Compare(std::string_view left, std::string_view right) const {
        if (const std::optional<int> order = CompareAscii(left, right))
            return *order;
        UErrorCode status = U_ZERO_ERROR;
        return collator->compareUTF8(Piece(left), Piece(right), status);
    }

    bool Contains(std::string_view text, std::string_view part) const {
        UErrorCode status = U_ZERO_ERROR;
        const icu::UnicodeString wide = Wide(text);
        // The search compares with the collator's strength: without case, "ABC" is found in
        // "xabcx". StringSearch only accepts a rule-based collator, hence the cast.
        icu::StringSearch search(Wide(part), wide, static_cast<icu::RuleBasedCollator *>(collator.get()), nullptr,
                                 status);
        Check(status);
        return search.first(status) != USEARCH_DONE;
    }

private:
    // How a printable ASCII character is sorted. `place` is the same for both cases of a letter; `later` is 1 for the
    // case that comes after the other.
    struct Rank {
        // 0 means that the character has no rank; RankAscii counts from 1.
        uint8_t place = 0;
        uint8_t later = 0;
    };

    // Ranks the printable ASCII characters in the collator's order. With these ranks, CompareAscii compares texts
    // without the collator: first regardless of case, then by length, and last by case.
    void RankAscii() {
        std::array<char, '~' - ' ' + 1> characters;
        for (size_t i = 0; i < characters.size(); ++i)
            characters[i] = char(' ' + i);
        const auto compare = [this](char left, char right) {
            UErrorCode status = U_ZERO_ERROR;
            return collator->compareUTF8(icu::StringPiece(&left, 1), icu::StringPiece(&right, 1), status);
        };
        // Puts both cases of a letter side by side, which the loop below relies on. Where the
        // collator ignores case, they compare as equal and stay in ASCII order.
        std::stable_sort(characters.begin(), characters.end(),
                         [&](char left, char right) { return compare(left, right) < 0; });
        uint8_t place = 1;
        char previous = characters[0];
        for (const char character : characters) {
            // The first character is compared with itself, so it keeps place 1.
            const bool sameLetter = ToLower(char32_t(character)) == ToLower(char32_t(previous));
            place += sameLetter ? 0 : 1;
            // With case, "a" and then "A" share a place and "A" gets a `later` of 1. Without case
            // they compare as equal, so both keep 0.
            ranks[uint8_t(character)] = {place, uint8_t(sameLetter && compare(previous, character) != 0)};
            previous = character;
        }
    }

    // Returns nullopt if either text has a character without a rank. "ab" and "aB" have the same
    // places and length, so case decides: 0 - 1 gives -1. For "B" and "ab", the places of the
    // first characters already decide, and the result is 1.
    std::optional<int> CompareAscii(std::string_view left, std::string_view right) const {
        int order = 0;
        int caseOrder = 0;
        const size_t common = std::min(left.size(), right.size());
        // Doesn't stop at the first difference, since a character without a rank further on must
        // still hand the whole comparison to the collator.
        for (size_t i = 0; i < common; ++i) {
            const Rank one = ranks[uint8_t(left[i])];
            const Rank other = ranks[uint8_t(right[i])];
            if (one.place == 0 || other.place == 0)
                return std::nullopt;
            if (order == 0)
                order = one.place - other.place;
            if (caseOrder == 0)
                caseOrder = one.later - other.later;
        }
        const std::string_view longer = left.size() > right.size() ? left : right;
        // The rest of the longer text needs ranks, too, even if the order is already clear.
        for (const char character : longer.substr(common))
            if (ranks[uint8_t(character)].place == 0)
                return std::nullopt;
        if (order == 0)
            order = left.size() == right.size() ? caseOrder : left.size() < right.size() ? -1 : 1;
        return order < 0 ? -1 : order > 0 ? 1 : 0;
    }

    std::unique_ptr<icu::Collator> collator;
    // Indexed by the unsigned byte. Control characters and all bytes of multi-byte UTF-8
    // characters keep place 0, which leads to the collator.
    std::array<Rank, 256> ranks;
};

// Built at the first call, which is safe from several threads. If the constructor throws, the next
// call tries again.
const Collation &WithCase() {
    static const Collation collation(icu::Collator::TERTIARY);
    return collation;
}

const Collation &WithoutCase() {
    // The secondary strength ignores case but still tells accents apart: "e" and "é" differ.
    static const Collation collation(icu::Collator::SECONDARY);
    return collation;
}

}

int CompareCulture(std::string_view left, std::string_view right) { return WithCase().Compare(left, right); }

int CompareCultureIgnoringCase(std::string_view left, std::string_view right) {
    return WithoutCase().Compare(left, right);
}

bool CultureLess::operator()(std::string_view left, std::string_view right) const {
    const int order = CompareCulture(left, right);
    // Texts that the collator holds equal are ordered by their bytes; otherwise a set would drop
    // one of them.
    return order != 0 ? order < 0 : left < right;
}

int Compare(std::string_view left, std::string_view right, TextComparison comparison) {
    switch (comparison) {
    case TextComparison::Culture:
        return CompareCulture(left, right);
    case TextComparison::CultureIgnoringCase:
        return CompareCultureIgnoringCase(left, right);
    case TextComparison::OrdinalIgnoringCase:
        return CompareIgnoringCase(left, right);
    case TextComparison::Ordinal:
        break;
    }
    // Compares bytes as unsigned values, which for UTF-8 is the order of the code points.
    return left.compare(right);
}

bool Contains(std::string_view text, std::string_view part, TextComparison comparison) {
    // Answered here because ICU's search refuses an empty pattern.
    if (part.empty())
        return true;
    switch (comparison) {
    case TextComparison::Culture:
        return WithCase().Contains(text, part);
    case TextComparison::CultureIgnoringCase:
        return WithoutCase().Contains(text, part);
    case TextComparison::OrdinalIgnoringCase:
        return ContainsIgnoringCase(text, part);
    case TextComparison::Ordinal:
        break;
    }
    return Contains(text, part);
}

// "DON'T stop" becomes "Don't Stop". An apostrophe only continues a word and can't begin one, so
// "'tis" becomes "'Tis".
std::string ToTitleCase(std::string_view text) {
    std::string title;
    bool insideWord = false;
    while (!text.empty()) {
        const char32_t character = TakeCharacter(text);
        AppendCharacter(title, insideWord ? ToLower(character) : ToUpper(character));
        // An apostrophe doesn't end a word: "don't" is one word.
        insideWord = IsLetter(character) || (insideWord && (character == '\'' || character == U'’'));
    }
    return title;
}

std::string ToUpper(std::string_view text, std::string_view culture) {
    // Converts the text as a whole, so that one letter can become two: "ß" gives "SS".
    return Narrow(Wide(text).toUpper(LocaleOf(culture)));
}

std::string ToLower(std::string_view text, std::string_view culture) {
    return Narrow(Wide(text).toLower(LocaleOf(culture)));
}

std::string CurrencyText(double amount, std::string_view culture) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::NumberFormat> format(
        icu::NumberFormat::createCurrencyInstance(LocaleOf(culture), status));
    Check(status);
    // ICU would round half to even by default. With two decimals, 0.125 is written as 0.13 instead
    // of 0.12.
    format->setRoundingMode(icu::NumberFormat::kRoundHalfUp);
    icu::UnicodeString text;
    return Narrow(format->format(amount, text));
}

std::string CurrencyCode(std::string_view culture) {
    UErrorCode status = U_ZERO_ERROR;
    // Three letters and the terminator.
    std::array<UChar, 4> code{};
    // The name belongs to the temporary locale, which lives only until the end of this statement.
    const int32_t length = ucurr_forLocale(LocaleOf(culture).getName(), code.data(), int32_t(code.size()), &status);
    return U_SUCCESS(status) ? ToUtf8(std::u16string_view(code.data(), size_t(length))) : std::string();
}

bool IsKnownCulture(std::string_view culture) {
    const icu::Locale wanted = LocaleOf(culture);
    int32_t count = 0;
    // The array belongs to ICU and must not be freed.
    const icu::Locale *known = icu::Locale::getAvailableLocales(count);
    return !culture.empty() && std::find(known, known + count, wanted) != known + count;
}

std::optional<std::string> CultureOfRegion(std::string_view regionCode) {
    // Rejects unknown codes before ICU is asked for a likely language.
    if (!RegionName(regionCode))
        return std::nullopt;
    UErrorCode status = U_ZERO_ERROR;
    // For "us", the locale "und_US" is completed to "en_Latn_US". The script is left out of the
    // result: "en-US".
    icu::Locale locale = LocaleOf("und_" + ToUpper(regionCode));
    locale.addLikelySubtags(status);
    if (U_FAILURE(status) || std::string_view(locale.getLanguage()) == "und")
        return std::nullopt;
    return std::string(locale.getLanguage()) + "-" + locale.getCountry();
}

std::optional<std::string> RegionName(std::string_view regionCode) {
    const std::string code = ToUpper(regionCode);
    const char *const *known = icu::Locale::getISOCountries();
    const auto isCode = [&code](const char *candidate) { return code == candidate; };
    // The list ends with a null pointer, so stopping there means that the code is unknown.
    for (; *known && !isCode(*known); ++known) {
    }
    if (!*known)
        return std::nullopt;
    icu::UnicodeString name;
    // The name is requested in the program's own culture, so it doesn't depend on the machine's
    // language.
    return Narrow(LocaleOf("und_" + code).getDisplayCountry(LocaleOf(cultureName), name));
}

std::vector<std::string> Regions() {
    // Several locales share a region, such as "en_US" and "es_US". The set keeps each code once
    // and sorts them.
    std::set<std::string> codes;
    int32_t count = 0;
    const icu::Locale *known = icu::Locale::getAvailableLocales(count);
    for (const icu::Locale &locale : std::span(known, size_t(count)))
        if (RegionName(locale.getCountry()))
            codes.insert(locale.getCountry());
    return {codes.begin(), codes.end()};
}

}
