/*
 * Compiles the text of a filter into nested functions that are then run on each record, and sorts
 * records by columns. The Reader holds one token ahead and descends from OR through AND and NOT to
 * single comparisons, each level returning a Condition built from those below. Errors in the text
 * therefore appear while the filter is constructed, not when records are tested. A Condition
 * yields true, false or unknown, and unknown passes through all levels until Admits takes it as
 * false. Filters and sorting share the same comparison of cells and the same mapping of columns to
 * members.
 */
#include "StandIns/Backend/Administration/ResourceFilter.h"

#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace StandIns {

namespace {

using Truth = std::optional<bool>;
using Order = std::optional<std::partial_ordering>;

// Returns nullopt if the two values can't be compared. A text that is compared with a number is read as a number.
Order CompareCells(const Value &left, const Value &right) {
    if (left.IsNull() || right.IsNull() || left.IsList() || right.IsList() || left.IsDictionary() ||
        right.IsDictionary())
        return std::nullopt;
    // Two texts are compared as texts even if both look like numbers, so "10" is less than "9".
    if (left.IsText() && right.IsText())
        return left.AsText() <=> right.AsText();
    // Integers aren't compared as doubles, which can't tell all values above 2^53 apart.
    if (left.IsInteger() && right.IsInteger())
        return Convert<int64_t>(left) <=> Convert<int64_t>(right);
    // With one text and one number, "12" is greater than 9, while "abc" can't be compared with 9.
    const std::optional<double> first = TryConvert<double>(left), second = TryConvert<double>(right);
    return first && second ? Order(*first <=> *second) : std::nullopt;
}

// The character is used only by the kind Character.
struct PatternPart {
    enum Kind { Character, Any, Many } kind;
    char32_t character = 0;
};

std::vector<PatternPart> PatternOf(std::string_view text, bool ignoresCase) {
    std::vector<PatternPart> parts;
    while (!text.empty()) {
        char32_t character = TakeCharacter(text);
        // Tested before the backslash is handled, so an escaped sign never gets here. The pattern
        // 50\%% becomes the characters 5, 0 and %, followed by Many.
        if (character == '%' || character == '_') {
            parts.push_back({character == '%' ? PatternPart::Many : PatternPart::Any});
            continue;
        }
        // A backslash at the very end has nothing to escape and stands for itself.
        if (character == '\\' && !text.empty())
            character = TakeCharacter(text);
        parts.push_back({PatternPart::Character, ignoresCase ? ToLower(character) : character});
    }
    return parts;
}

// Whether the text fits the pattern of an SQL LIKE. The search goes back no further than to the last "%", so the number
// of steps is at most the product of the two lengths.
bool IsLike(std::string_view text, const std::vector<PatternPart> &pattern, bool ignoresCase) {
    // Works on whole characters instead of bytes, so that "_" also fits a letter that takes
    // several bytes in UTF-8.
    const std::u32string characters = ToUtf32(ignoresCase ? ToLower(text) : std::string(text));
    size_t at = 0, part = 0, manyAt = 0;
    std::optional<size_t> many;
    while (at < characters.size()) {
        // The "%" first stands for nothing. Its place is noted for a later retry.
        if (part < pattern.size() && pattern[part].kind == PatternPart::Many) {
            many = part++;
            manyAt = at;
        } else if (part < pattern.size() &&
                   (pattern[part].kind == PatternPart::Any || pattern[part].character == characters[at])) {
            ++part;
            ++at;
        } else if (many) {
            // On a mismatch, the last "%" swallows one more character and the rest of the pattern
            // starts anew. For "%ab" on "aab", the first try fails at the second "a"; the next
            // begins there and fits.
            part = *many + 1;
            at = ++manyAt;
        } else {
            return false;
        }
    }
    // The text is used up, so what is left of the pattern must be able to stand for nothing: "ab"
    // fits "ab%" but not "ab_".
    return std::all_of(pattern.begin() + ptrdiff_t(part), pattern.end(),
                       [](const PatternPart &rest) { return rest.kind == PatternPart::Many; });
}

// Returns the member of a column: "updated_by" is "updatedBy".
std::string MemberOf(std::string_view column, const ResourceFilter::IsMember &isMember) {
    std::string name;
    for (const char letter : column) {
        // The underscore is replaced once the next letter arrives, so one at the end of the column
        // remains.
        if (!name.empty() && name.back() == '_')
            name.back() = char(std::toupper(letter));
        else
            name += letter;
    }
    // A mistyped column is refused here, since it would otherwise read as null in every record and
    // silently match nothing.
    if (!isMember(name))
        throw FormatError(Format("There is no column {0}", column));
    return name;
}

// The cast is needed because isalnum is undefined for negative values, which bytes beyond ASCII
// can have as char.
bool IsWordLetter(char letter) { return std::isalnum(uint8_t(letter)) || letter == '_'; }

}

// Turns the text of a filter into a Condition, in one pass from left to right.
class ResourceFilter::Reader {
public:
    // Reads the first token, since every other method expects the current one to be in place.
    Reader(std::string_view text, const IsMember &isMember) : rest(text), isMember(isMember) { Next(); }

    Condition ReadAll() {
        const Condition all = token.empty() ? [](const Dictionary &) { return Truth(true); } : ReadOr();
        // Whatever follows a complete condition is an error, such as a surplus ")".
        if (!token.empty())
            Fail();
        return all;
    }

private:
    using Operand = std::function<Value(const Dictionary &record)>;

    [[noreturn]] void Fail() const {
        throw FormatError(token.empty() ? "The filter ends too early"
                                        : Format("The filter has a wrong \"{0}\"", token));
    }

    void SkipBlanks() {
        while (!rest.empty()) {
            if (std::isspace(uint8_t(rest[0])))
                rest.remove_prefix(1);
            else if (rest.starts_with("%20"))
                rest.remove_prefix(3);
            else
                return;
        }
    }

    // Reads a word, a number, a sign, or a text with its quotes. At the end of the filter, the token is empty.
    void Next() {
        SkipBlanks();
        // One character is the default, which covers signs such as "(" and ",". It is 0 at the
        // end, which leaves the token empty.
        size_t length = std::min<size_t>(rest.size(), 1);
        if (rest.empty()) {
        } else if (rest[0] == '\'') {
            // A doubled quote is stepped over as a pair, so it doesn't end the text. In 'it''s',
            // the search passes the pair in the middle and stops at the last quote.
            while (length < rest.size() && (rest[length] != '\'' || rest.substr(length, 2) == "''"))
                length += rest[length] == '\'' ? 2 : 1;
            if (length == rest.size())
                throw FormatError("A text in the filter has no end");
            // Includes the closing quote. The token keeps its quotes, so the text 'AND' can't be
            // mistaken for the keyword.
            ++length;
        } else if (IsWordLetter(rest[0]) || rest[0] == '-') {
            // A minus, digits and a point form one token, such as -1.5. The "%" of a "%20" isn't a
            // word letter and so ends the word.
            while (length < rest.size() && (IsWordLetter(rest[length]) || rest[length] == '.'))
                ++length;
        } else if (rest.size() > 1 && (rest[1] == '=' || rest.starts_with("<>"))) {
            length = 2;
        }
        token = rest.substr(0, length);
        rest.remove_prefix(length);
    }

    // Moves on only if the token fits, so callers can try one keyword after another.
    bool Take(std::string_view wanted) {
        if (!EqualsIgnoringCase(token, wanted))
            return false;
        Next();
        return true;
    }
    void Expect(std::string_view wanted) {
        if (!Take(wanted))
            Fail();
    }

    // OR joins groups of AND, which is what makes AND bind tighter.
    Condition ReadOr() { return ReadJoined("OR", &Reader::ReadAnd, true); }
    Condition ReadAnd() { return ReadJoined("AND", &Reader::ReadNot, false); }
    // Reads conditions that are joined by AND or OR. The first one that is `decisive`, true for OR and false for AND,
    // is the result. As in SQL, an unknown condition doesn't decide.
    Condition ReadJoined(std::string_view joiner, Condition (Reader::*readPart)(), bool decisive) {
        std::vector<Condition> parts;
        do
            parts.push_back((this->*readPart)());
        while (Take(joiner));
        // A single part needs no joining, so it is returned without another layer.
        if (parts.size() == 1)
            return parts.front();
        return [parts = std::move(parts), decisive](const Dictionary &record) {
            Truth joined = !decisive;
            for (const Condition &part : parts) {
                const Truth truth = part(record);
                // An unknown truth equals neither true nor false, so it never ends the loop. It is
                // only remembered, and a later decisive part overrides it: unknown OR true is
                // true, but unknown AND true stays unknown.
                if (truth == decisive)
                    return truth;
                if (!truth)
                    joined = truth;
            }
            return joined;
        };
    }

    Condition ReadNot() {
        constexpr int mostNesting = 100;
        // Each NOT and each parenthesis leads back here, so this bounds the recursion and protects
        // the stack. The count falls again after each part, so a long row of conditions joined by
        // AND isn't limited.
        if (++nesting > mostNesting)
            throw FormatError("The filter is nested too deeply");
        // NOT takes just the next part: in "NOT a = 1 AND b = 2", only the first comparison is
        // negated.
        Condition condition = Take("NOT") ? Negated(ReadNot()) : Take("(") ? ReadGroup() : ReadComparison();
        --nesting;
        return condition;
    }
    Condition ReadGroup() {
        Condition condition = ReadOr();
        Expect(")");
        return condition;
    }
    static Condition Negated(Condition condition) {
        return [condition = std::move(condition)](const Dictionary &record) {
            const Truth truth = condition(record);
            // Unknown stays unknown, so a comparison with null doesn't start to hold when it is
            // negated.
            return truth ? Truth(!*truth) : truth;
        };
    }

    Condition ReadComparison() {
        const Operand left = ReadOperand();
        // This is the NOT within "name NOT IN (...)" or "name NOT LIKE ...". One that precedes the
        // whole comparison is taken by ReadNot.
        if (Take("NOT"))
            return Negated(ReadMembership(left));
        for (const auto &[sign, fits] : signs) {
            if (!Take(sign))
                continue;
            if (Take("ANY"))
                return ReadAny(left, fits);
            // The right operand is read now, while the capture is set up. Only the resulting
            // function runs for each record.
            return [left, right = ReadOperand(), fits](const Dictionary &record) {
                const Order order = CompareCells(left(record), right(record));
                return order ? Truth(fits(*order)) : Truth();
            };
        }
        return ReadMembership(left);
    }

    Condition ReadAny(const Operand &left, bool (*fits)(std::partial_ordering)) {
        Expect("(");
        // The member has to be taken before Next replaces the token.
        const std::string member = MemberOf(token, isMember);
        Next();
        Expect(")");
        return [left, member, fits](const Dictionary &record) {
            const Value list = ValueAt(record, member), wanted = left(record);
            // The left value stays on the left: 5 < ANY(levels) holds if some level is greater
            // than 5. Items that can't be compared are passed over.
            return Truth(list.IsList() && std::ranges::any_of(list.AsList().Items(), [&](const Value &item) {
                             const Order order = CompareCells(wanted, item);
                             return order && fits(*order);
                         }));
        };
    }

    Condition ReadMembership(const Operand &left) {
        if (Take("IN")) {
            Expect("(");
            List choices;
            do
                choices.Add(ReadLiteral());
            while (Take(","));
            Expect(")");
            return [left, choices](const Dictionary &record) {
                const Value cell = left(record);
                // A null cell is unknown, so it fits neither IN nor NOT IN. A choice that can't be
                // compared with the cell simply doesn't match.
                return cell.IsNull() ? Truth() : std::ranges::any_of(choices.Items(), [&](const Value &choice) {
                    return CompareCells(cell, choice) == std::partial_ordering::equivalent;
                });
            };
        }
        // Noted before Next moves past the keyword. Any token other than IN, LIKE or ILIKE is an
        // error at this point.
        const bool ignoresCase = EqualsIgnoringCase(token, "ILIKE");
        if (!ignoresCase && !EqualsIgnoringCase(token, "LIKE"))
            Fail();
        Next();
        const Value pattern = ReadLiteral();
        if (!pattern.IsText())
            throw FormatError("LIKE needs a text");
        // The pattern is split once here, not again for every record. Cells that aren't texts are
        // unknown, as numbers aren't converted for LIKE.
        return [left, parts = PatternOf(pattern.AsText(), ignoresCase), ignoresCase](const Dictionary &record) {
            const Value cell = left(record);
            return cell.IsText() ? Truth(IsLike(cell.AsText(), parts, ignoresCase)) : Truth();
        };
    }

    // TRUE and FALSE count as literals, so they can't name columns.
    bool IsAtLiteral() const {
        return token.starts_with('\'') || token.starts_with('-') ||
               (!token.empty() && std::isdigit(uint8_t(token[0]))) || EqualsIgnoringCase(token, "TRUE") ||
               EqualsIgnoringCase(token, "FALSE");
    }

    Value ReadLiteral() {
        if (!IsAtLiteral())
            Fail();
        Value literal;
        if (token[0] == '\'')
            literal = Replace(token.substr(1, token.size() - 2), "''", "'");
        else if (std::isalpha(uint8_t(token[0])))
            literal = EqualsIgnoringCase(token, "TRUE");
        else if (const std::optional<int64_t> integer = TryParse<int64_t>(token))
            literal = *integer;
        else
            literal = Parse<double>(token);
        Next();
        return literal;
    }

    Operand ReadOperand() {
        if (IsAtLiteral())
            return [literal = ReadLiteral()](const Dictionary &) { return literal; };
        if (token.empty() || !IsWordLetter(token[0]))
            Fail();
        const std::string member = MemberOf(token, isMember);
        Next();
        // The function keeps its own copy of the name, since the Reader and the filter's text may
        // be gone when records are tested.
        return [member](const Dictionary &record) { return ValueAt(record, member); };
    }

    using Sign = std::pair<std::string_view, bool (*)(std::partial_ordering)>;
    // Tokens are matched whole, so "<" doesn't take the start of "<=" and the order of the signs
    // is free. is_neq would also be true for unordered values, which is why cells that can't be
    // compared never reach these functions.
    static constexpr Sign signs[] = {{"=", std::is_eq}, {"<>", std::is_neq},  {"!=", std::is_neq}, {"<", std::is_lt},
                                     {">", std::is_gt}, {"<=", std::is_lteq}, {">=", std::is_gteq}};

    std::string_view rest;
    std::string_view token;
    // Only a reference, which suffices because the Reader lives no longer than the constructor of
    // the filter.
    const IsMember &isMember;
    int nesting = 0;
};

ResourceFilter::ResourceFilter(std::string_view text, const IsMember &isMember)
    : condition(Reader(text, isMember).ReadAll()) {}

void SortResources(std::vector<Dictionary> &records, std::string_view order, const ResourceFilter::IsMember &isMember) {
    std::vector<std::string> columns = SplitNonEmpty(order, ",");
    // Sorts by the last column first, since each further sorting keeps the order of equal records.
    for (const std::string &column : columns | std::views::reverse) {
        const std::vector<std::string> words = SplitNonEmpty(column, " ");
        const bool isDescending = words.size() == 2 && EqualsIgnoringCase(words[1], "DESC");
        if (words.empty() || words.size() > 2 ||
            (words.size() == 2 && !isDescending && !EqualsIgnoringCase(words[1], "ASC")))
            throw FormatError(Format("\"{0}\" is no order", column));
        const std::string member = MemberOf(words[0], isMember);
        // Descending order swaps the two sides instead of reversing the result, so equal records
        // keep their order. It also puts null last, while ascending order puts it first.
        std::ranges::stable_sort(records, [&](const Dictionary &left, const Dictionary &right) {
            const Value first = ValueAt(isDescending ? right : left, member);
            const Value second = ValueAt(isDescending ? left : right, member);
            // Null is less than everything but another null. Values that can't be compared count
            // as equal.
            return first.IsNull() ? !second.IsNull() : CompareCells(first, second) == std::partial_ordering::less;
        });
    }
}

}
