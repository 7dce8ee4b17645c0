#pragma once

#include "Foundation/Value.h"

#include <span>
#include <string_view>
#include <vector>

namespace Norvex {

// Two devices of a player have gone on from the same state. This makes one of both:
//
// 1. What only one of them has changed stays as it has it: key by key, as deep as the dictionaries go.
// 2. Where both have changed the same, the higher number counts and what is true, and a list has the entries of both,
//    without those that one of them has used up. What one has removed stays if the other one has changed it. All else
//    stays as the other device has it.
// 3. Some numbers are added up instead: from both comes what each has added or taken.
class Versions {
public:
    // Whether less than nothing may be left of those.
    enum class Debts { Forgiven, Kept };

    // Their paths, such as "pvp.*.trophies", where a star stands for any key.
    explicit Versions(std::span<const std::string_view> addedUp, Debts debts = Debts::Forgiven)
        : addedUp(addedUp), debts(debts) {}

    // Lays over the present state of the other device what this one has made of the former. Branches of its own may be
    // taken along.
    void Merge(const Dictionary &present, const Dictionary &own, const Dictionary &former) const;

    // By value, whatever kinds of numbers a file or an answer has made of them.
    static bool AreSame(const Value &a, const Value &b);
    // Of the entries of a list. Things with an "instanceId" go by that, however a version of the game has written them.
    static bool AreSameThing(const Value &a, const Value &b);

private:
    using Path = std::vector<std::string_view>;

    void MergeKeys(const Dictionary &present, const Dictionary &own, const Dictionary &former, Path &path) const;
    void MergeKey(const Dictionary &present, std::string_view key, const Value &own, const Value &former,
                  Path &path) const;
    bool IsAddedUp(const Path &path) const;

    std::span<const std::string_view> addedUp;
    Debts debts;
};

}
