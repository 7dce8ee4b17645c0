#include "CommonSdk/Utils/SemVer/Range.h"

#include "CommonSdk/Utils/SemVer/Scanner.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"

#include <algorithm>
#include <functional>
#include <iterator>

namespace Kelvane::CommonSdk::SemVer {

namespace {

constexpr std::string_view operatorTexts[] = {"=", "<", "<=", ">", ">="};

bool IsVersionCharacter(char c) { return Scanner::IsTag(c) || c == '+' || c == '*'; }

}

// A version whose parts may be missing or wildcards.
struct Range::PartialVersion {
    explicit PartialVersion(std::string_view text) {
        Scanner scanner{text};
        scanner.TakeWhile([](char c) { return c == 'v' || c == '=' || Scanner::IsBlank(c); });
        bool isValid = TakePart(scanner, major);
        if (isValid && scanner.Take('.')) {
            isValid = TakePart(scanner, minor);
            if (isValid && scanner.Take('.')) {
                isValid = TakePart(scanner, patch);
                std::string_view tag = scanner.TakeWhile(Scanner::IsTag);
                if (tag.size() > 1 && tag.starts_with('-'))
                    tag.remove_prefix(1);
                preRelease = tag;
                if (scanner.Take('+'))
                    isValid &= !scanner.TakeWhile(Scanner::IsTag).empty();
            }
        }
        if (!isValid || !scanner.rest.empty())
            throw ArgumentError("Invalid version string: \"" + std::string(text) + "\"");
    }

    bool IsFull() const { return major && minor && patch; }
    Version ToZeroVersion() const { return {major.value_or(0), minor.value_or(0), patch.value_or(0), preRelease}; }
    // The first version after all those that begin like this one.
    Version Next() const { return minor ? Version(*major, *minor + 1, 0) : Version(*major + 1, 0, 0); }

    std::optional<int32_t> major;
    std::optional<int32_t> minor;
    std::optional<int32_t> patch;
    std::string preRelease;

private:
    static bool TakePart(Scanner &scanner, std::optional<int32_t> &part) {
        if (scanner.Take('x') || scanner.Take('X') || scanner.Take('*'))
            return true;
        const std::string_view digits = scanner.TakeWhile(Scanner::IsDigit);
        if (!digits.empty())
            part = Parse<int32_t>(digits, NumberStyle::Digits);
        return !digits.empty();
    }
};

// Reads one alternative of a range. Each Take function tries to read one kind of condition at the current position, and
// consumes its text if it fits.
class Range::Reader {
public:
    static ComparatorSet Read(const std::string &alternative) {
        const std::string text = alternative.empty() ? "*" : alternative;
        Reader reader{{text}, {}};
        while (!reader.scanner.rest.empty()) {
            const size_t before = reader.scanner.rest.size();
            reader.TakeHyphenRange();
            reader.TakeBound('~', TildeEnd);
            reader.TakeBound('^', CaretEnd);
            reader.TakeWildcard();
            reader.TakeComparator();
            if (reader.scanner.rest.size() == before)
                throw ArgumentError("Invalid range specification: \"" + text + "\"");
        }
        return std::move(reader.set);
    }

private:
    Reader(Scanner scanner, ComparatorSet set) : scanner(scanner), set(std::move(set)) {}

    // Consumes the next version and the blanks around it. Returns an empty text if something else follows.
    static std::string_view TakeVersion(Scanner &scanner) {
        scanner.SkipBlanks();
        const std::string_view version = scanner.TakeWhile(IsVersionCharacter);
        scanner.SkipBlanks();
        return version;
    }
    static std::optional<PartialVersion> TryRead(std::string_view version) {
        try {
            return version.empty() ? std::nullopt : std::optional(PartialVersion(version));
        } catch (const ArgumentError &) {
            return std::nullopt;
        }
    }

    void Add(Operator comparatorType, Version version) { set.push_back({comparatorType, std::move(version)}); }

    // Reads a condition such as "1.2 - 2.3".
    void TakeHyphenRange() {
        Scanner ahead = scanner;
        const std::optional<PartialVersion> first = TryRead(TakeVersion(ahead));
        // Without blanks on both sides the dash belongs to a pre-release.
        if (!first || !ahead.Take('-') || !ahead.SkipBlanks())
            return;
        const std::optional<PartialVersion> last = TryRead(TakeVersion(ahead));
        if (!last)
            return;
        scanner = ahead;
        Add(Operator::GreaterThanOrEqual, first->ToZeroVersion());
        if (last->IsFull())
            Add(Operator::LessThanOrEqual, last->ToZeroVersion());
        else if (last->major)
            Add(Operator::LessThan, last->Next());
    }

    static Version TildeEnd(const PartialVersion &start) { return start.Next(); }
    // Returns the end of a "^" range, in which the first number that is not 0 stays the same.
    static Version CaretEnd(const PartialVersion &start) {
        if (*start.major > 0 || !start.minor)
            return {*start.major + 1, 0, 0};
        if (*start.minor > 0 || !start.patch)
            return {0, *start.minor + 1, 0};
        return {0, 0, *start.patch + 1};
    }
    // Reads a condition such as "~1.2" or "^1.2".
    void TakeBound(char mark, Version (*endOf)(const PartialVersion &start)) {
        Scanner ahead = scanner;
        ahead.SkipBlanks();
        if (!ahead.Take(mark))
            return;
        const std::string_view version = TakeVersion(ahead);
        if (version.empty())
            return;
        const PartialVersion start(version);
        if (!start.major)
            throw InvalidOperationError("A range with " + std::string(1, mark) + " needs a major version");
        scanner = ahead;
        Add(Operator::GreaterThanOrEqual, start.ToZeroVersion());
        Add(Operator::LessThan, endOf(start));
    }

    // Reads a condition such as "1.x", "=1" or "*".
    void TakeWildcard() {
        Scanner ahead = scanner;
        ahead.SkipBlanks();
        ahead.Take('=');
        const std::optional<PartialVersion> start = TryRead(TakeVersion(ahead));
        if (!start || start->IsFull())
            return;
        scanner = ahead;
        if (!start->major)
            return Add(Operator::GreaterThanOrEqual, {0, 0, 0});
        Add(Operator::GreaterThanOrEqual, start->ToZeroVersion());
        Add(Operator::LessThan, start->Next());
    }

    // Reads a condition such as ">=1.2.3".
    void TakeComparator() {
        Scanner ahead = scanner;
        ahead.SkipBlanks();
        const std::string_view operatorText = ahead.TakeWhile([](char c) { return c == '=' || c == '<' || c == '>'; });
        const std::string_view versionText = TakeVersion(ahead);
        if (versionText.empty())
            return;
        const auto known = std::ranges::find(operatorTexts, operatorText.empty() ? "=" : operatorText);
        if (known == std::end(operatorTexts))
            throw ArgumentError("Invalid comparator type: " + std::string(operatorText));
        const auto comparatorType = Operator(known - operatorTexts);
        const PartialVersion version(versionText);
        scanner = ahead;

        const bool endsBehind = comparatorType == Operator::GreaterThan || comparatorType == Operator::LessThanOrEqual;
        if (version.IsFull() || !endsBehind)
            return Add(comparatorType, version.ToZeroVersion());
        // An incomplete version stands for all versions that begin like it: ">1.2" means ">=1.3.0".
        const bool isAbove = comparatorType == Operator::GreaterThan;
        if (version.major)
            Add(isAbove ? Operator::GreaterThanOrEqual : Operator::LessThan, version.Next());
        else
            Add(isAbove ? Operator::LessThan : Operator::GreaterThanOrEqual, {0, 0, 0});
    }

    Scanner scanner;
    ComparatorSet set;
};

bool Range::Comparator::IsSatisfied(const Version &candidate) const {
    const std::weak_ordering order = candidate <=> version;
    switch (comparatorType) {
    case Operator::Equal:
        return order == 0;
    case Operator::LessThan:
        return order < 0;
    case Operator::LessThanOrEqual:
        return order <= 0;
    case Operator::GreaterThan:
        return order > 0;
    case Operator::GreaterThanOrEqual:
        return order >= 0;
    }
    throw InvalidOperationError("Comparator type not recognised.");
}

std::string Range::Comparator::ToString() const {
    return std::string(operatorTexts[int(comparatorType)]) + version.ToString();
}

Range::Range(std::string_view text) : text(text) {
    for (const std::string &alternative : Split(text, "||"))
        sets.push_back(Reader::Read(Trim(alternative)));
}

Range::Range(std::vector<ComparatorSet> sets) : sets(std::move(sets)) {
    std::vector<std::string> alternatives;
    for (const ComparatorSet &set : this->sets) {
        std::vector<std::string> comparators;
        for (const Comparator &comparator : set)
            comparators.push_back(comparator.ToString());
        alternatives.push_back(Join(" ", comparators));
    }
    text = Join(" || ", alternatives);
}

bool Range::IsSatisfied(const Version &version) const {
    const auto holds = [&](const Comparator &comparator) { return comparator.IsSatisfied(version); };
    const auto namesPreRelease = [&](const Comparator &comparator) {
        return !comparator.version.PreRelease().empty() && comparator.version.BaseVersion() == version.BaseVersion();
    };
    return std::ranges::any_of(sets, [&](const ComparatorSet &set) {
        return std::ranges::all_of(set, holds) &&
               (version.PreRelease().empty() || std::ranges::any_of(set, namesPreRelease));
    });
}

static std::optional<Version> TryParseVersion(std::string_view text, bool loose) {
    try {
        return Version(text, loose);
    } catch (const ArgumentError &) {
        return std::nullopt;
    }
}

bool Range::IsSatisfied(std::string_view version, bool loose) const {
    const std::optional<Version> parsed = TryParseVersion(version, loose);
    return parsed && IsSatisfied(*parsed);
}

std::vector<Version> Range::Satisfying(const std::vector<Version> &versions) const {
    std::vector<Version> satisfying;
    std::ranges::copy_if(versions, std::back_inserter(satisfying),
                         [&](const Version &version) { return IsSatisfied(version); });
    return satisfying;
}

std::vector<std::string> Range::Satisfying(const std::vector<std::string> &versions, bool loose) const {
    std::vector<std::string> satisfying;
    std::ranges::copy_if(versions, std::back_inserter(satisfying),
                         [&](const std::string &version) { return IsSatisfied(version, loose); });
    return satisfying;
}

std::optional<Version> Range::MaxSatisfying(const std::vector<Version> &versions) const {
    const std::vector<Version> satisfying = Satisfying(versions);
    const auto greatest = std::ranges::max_element(satisfying);
    return greatest == satisfying.end() ? std::nullopt : std::optional(*greatest);
}

std::optional<std::string> Range::MaxSatisfying(const std::vector<std::string> &versions, bool loose) const {
    std::vector<Version> parsed;
    for (const std::string &version : Satisfying(versions, loose))
        parsed.emplace_back(version, loose);
    const std::optional<Version> greatest = MaxSatisfying(parsed);
    return greatest ? std::optional(greatest->ToString()) : std::nullopt;
}

Range::ComparatorSet Range::Intersect(const ComparatorSet &first, const ComparatorSet &second) {
    const Comparator *lower = nullptr;
    const Comparator *upper = nullptr;
    const Comparator *equal = nullptr;
    for (const ComparatorSet *set : {&first, &second}) {
        for (const Comparator &comparator : *set) {
            // Of two bounds at the same version, the strict one is the narrower.
            const bool isStrict = !comparator.IsSatisfied(comparator.version);
            if (comparator.IsLower()) {
                if (!lower || comparator.version > lower->version || (comparator.version == lower->version && isStrict))
                    lower = &comparator;
            } else if (comparator.IsUpper()) {
                if (!upper || comparator.version < upper->version || (comparator.version == upper->version && isStrict))
                    upper = &comparator;
            } else if (equal && equal->version != comparator.version)
                return {};
            else
                equal = &comparator;
        }
    }
    if (equal) {
        const bool isWithin =
            (!lower || lower->IsSatisfied(equal->version)) && (!upper || upper->IsSatisfied(equal->version));
        return isWithin ? ComparatorSet{*equal} : ComparatorSet();
    }
    if (lower && upper && !(lower->IsSatisfied(upper->version) && upper->IsSatisfied(lower->version)))
        return {};
    ComparatorSet bounds;
    for (const Comparator *bound : {lower, upper}) {
        if (bound)
            bounds.push_back(*bound);
    }
    return bounds;
}

Range Range::Intersect(const Range &other) const {
    std::vector<ComparatorSet> common;
    for (const ComparatorSet &mine : sets) {
        for (const ComparatorSet &theirs : other.sets) {
            if (ComparatorSet both = Intersect(mine, theirs); !both.empty())
                common.push_back(std::move(both));
        }
    }
    return common.empty() ? Range("<0.0.0") : Range(std::move(common));
}

// Whether both lists have the same elements, in any order.
template <typename T, typename Equal>
static bool HoldSame(const std::vector<T> &left, const std::vector<T> &right, Equal equal) {
    const auto isIn = [&](const std::vector<T> &list) {
        return [&](const T &item) {
            return std::ranges::any_of(list, [&](const T &other) { return equal(item, other); });
        };
    };
    return std::ranges::all_of(left, isIn(right)) && std::ranges::all_of(right, isIn(left));
}

bool Range::operator==(const Range &other) const {
    return HoldSame(sets, other.sets, [](const ComparatorSet &left, const ComparatorSet &right) {
        return HoldSame(left, right, std::equal_to<>());
    });
}

}
