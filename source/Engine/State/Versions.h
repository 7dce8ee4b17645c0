#pragma once

#include "Foundation/Value.h"

#include <span>
#include <string_view>
#include <vector>

namespace Norvex {

// Merges the states of two devices of a player, which have both changed since a common former state:
//
// 1. Where only one device has changed a value, its change counts. Dictionaries are compared key by key, at all levels.
// 2. Where both have changed the same value, the higher number counts, and true before false. A list gets the entries
//    of both, without those that either device has used up. A value that one device has removed stays if the other one
//    has changed it. For all other values, the other device's version counts.
// 3. Some numbers are summed up instead: what each device has added or taken is applied.
class Versions {
public:
    // If both devices' changes together take a number below 0, Forgiven sets it to 0, and Kept leaves it.
    enum class Debts { Forgiven, Kept };

    // `addedUp` lists the paths of the numbers to which both devices' changes are applied, such as "pvp.*.trophies",
    // where a star stands for any key.
    explicit Versions(std::span<const std::string_view> addedUp, Debts debts = Debts::Forgiven)
        : addedUp(addedUp), debts(debts) {}

    // Applies this device's changes, from `former` to `own`, to `present`, the state of the other device. Afterwards,
    // `present` may share branches with `own`.
    void Merge(const Dictionary &present, const Dictionary &own, const Dictionary &former) const;

    // Compares the values, regardless of the number types that a file or an answer has made of them.
    static bool AreSame(const Value &a, const Value &b);
    // Compares entries of lists: those with an "instanceId" by this alone, even if versions of the game have stored
    // them in different ways.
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
