#pragma once

#include "CommonSdk/Utils/SemVer/Version.h"

#include <optional>
#include <vector>

namespace Kelvane::CommonSdk::SemVer {

// A condition for versions. "||" separates alternatives; each alternative is a list of conditions that must all hold:
//     >=1.2.0 <2.0.0    =1.2.3    1.2.3            comparisons
//     1.x    1.2.*    *                            any version that begins so
//     ~1.2.3                                       >=1.2.3 <1.3.0
//     ^1.2.3    ^0.2.3                             >=1.2.3 <2.0.0    >=0.2.3 <0.3.0
//     1.2 - 2.3                                    >=1.2.0 <2.4.0
// A pre-release only fits if a condition names a pre-release of the same version.
class Range {
public:
    // Throws an ArgumentError if the text is no range, and an InvalidOperationError for "~*" and "^*".
    explicit Range(std::string_view text);

    bool IsSatisfied(const Version &version) const;
    // False if the text is no version.
    bool IsSatisfied(std::string_view version, bool loose = false) const;

    // Returns the versions that are in the range, in the given order.
    std::vector<Version> Satisfying(const std::vector<Version> &versions) const;
    std::vector<std::string> Satisfying(const std::vector<std::string> &versions, bool loose = false) const;
    // Returns the greatest version in the range; of equal versions the first.
    std::optional<Version> MaxSatisfying(const std::vector<Version> &versions) const;
    std::optional<std::string> MaxSatisfying(const std::vector<std::string> &versions, bool loose = false) const;

    // Returns the range of versions that are in both; "<0.0.0" if there are none.
    Range Intersect(const Range &other) const;

    const std::string &ToString() const { return text; }
    // Whether both ranges have the same conditions, in any order.
    bool operator==(const Range &other) const;

private:
    enum class Operator { Equal, LessThan, LessThanOrEqual, GreaterThan, GreaterThanOrEqual };
    struct Comparator {
        Operator comparatorType;
        Version version;

        bool IsSatisfied(const Version &candidate) const;
        // Whether this is a lower bound, such as ">=1.2.0", or an upper one.
        bool IsLower() const { return comparatorType >= Operator::GreaterThan; }
        bool IsUpper() const {
            return comparatorType == Operator::LessThan || comparatorType == Operator::LessThanOrEqual;
        }
        std::string ToString() const;
        bool operator==(const Comparator &) const = default;
    };
    // Conditions that must all hold.
    using ComparatorSet = std::vector<Comparator>;
    struct PartialVersion;
    class Reader;

    explicit Range(std::vector<ComparatorSet> sets);
    static ComparatorSet Intersect(const ComparatorSet &first, const ComparatorSet &second);

    // The alternatives, one of which must hold.
    std::vector<ComparatorSet> sets;
    std::string text;
};

}
