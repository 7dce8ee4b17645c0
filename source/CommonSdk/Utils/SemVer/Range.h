#pragma once

#include "CommonSdk/Utils/SemVer/Version.h"

#include <optional>
#include <vector>

namespace Kelvane::CommonSdk::SemVer {

// Which versions are good enough. "||" stands between alternatives; each is a list of conditions that must all hold:
//     >=1.2.0 <2.0.0    =1.2.3    1.2.3            comparisons
//     1.x    1.2.*    *                            any version that begins so
//     ~1.2.3                                       >=1.2.3 <1.3.0
//     ^1.2.3    ^0.2.3                             >=1.2.3 <2.0.0    >=0.2.3 <0.3.0
//     1.2 - 2.3                                    >=1.2.0 <2.4.0
// A pre-release only fits where a condition names one of the same version.
class Range {
public:
    // What is no range throws an ArgumentError; "~*" and "^*" are an InvalidOperationError.
    explicit Range(std::string_view text);

    bool IsSatisfied(const Version &version) const;
    // What is no version satisfies nothing.
    bool IsSatisfied(std::string_view version, bool loose = false) const;

    // Those that satisfy it, in their order.
    std::vector<Version> Satisfying(const std::vector<Version> &versions) const;
    std::vector<std::string> Satisfying(const std::vector<std::string> &versions, bool loose = false) const;
    // The greatest of them; the first among equal ones.
    std::optional<Version> MaxSatisfying(const std::vector<Version> &versions) const;
    std::optional<std::string> MaxSatisfying(const std::vector<std::string> &versions, bool loose = false) const;

    // What satisfies both; "<0.0.0" when nothing does.
    Range Intersect(const Range &other) const;

    const std::string &ToString() const { return text; }
    // Whether both have the same conditions, whatever their order.
    bool operator==(const Range &other) const;

private:
    enum class Operator { Equal, LessThan, LessThanOrEqual, GreaterThan, GreaterThanOrEqual };
    struct Comparator {
        Operator comparatorType;
        Version version;

        bool IsSatisfied(const Version &candidate) const;
        // Whether it bounds the versions from below or above.
        bool IsLower() const { return comparatorType >= Operator::GreaterThan; }
        bool IsUpper() const {
            return comparatorType == Operator::LessThan || comparatorType == Operator::LessThanOrEqual;
        }
        std::string ToString() const;
        bool operator==(const Comparator &) const = default;
    };
    // All of them must hold.
    using ComparatorSet = std::vector<Comparator>;
    struct PartialVersion;
    class Reader;

    explicit Range(std::vector<ComparatorSet> sets);
    static ComparatorSet Intersect(const ComparatorSet &first, const ComparatorSet &second);

    // One of them must hold.
    std::vector<ComparatorSet> sets;
    std::string text;
};

}
