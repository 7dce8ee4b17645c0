#pragma once

#include "Foundation/Value.h"

#include <span>
#include <string_view>
#include <vector>

namespace StandIns {

// A kind of records that producers administer. `texts`, `numbers`, `flags`, `lists` and `trees` hold the names of a
// record's members of that type, with blanks between them.
struct ResourceKind {
    // The name in paths.
    std::string_view name;
    // The path of a record's page on the web console; the id follows.
    std::string_view page;
    std::string_view texts;
    std::string_view numbers;
    std::string_view flags;
    // The names of members that are lists of texts, such as "tags cohorts".
    std::string_view lists;
    // The names of members that may hold anything, with blanks between them: "metadata template" names two.
    std::string_view trees;

    static std::span<const ResourceKind> All();
    // Null for an unknown name.
    static const ResourceKind *Find(std::string_view name);

    // Also true for the members that all kinds have.
    bool HasMember(std::string_view member) const;
    std::vector<std::string_view> Members() const;
    // Whether records of this kind have a state, and so go through the ReleaseStates.
    bool HasState() const { return HasMember("state"); }
    // Whether records of this kind can be deleted: not cohorts and the like, since others may refer to them.
    bool IsDeletable() const { return HasState() || name == "actions"; }

    // A copy without unknown members. A member of a wrong type is a FormatError.
    Dictionary Checked(const Dictionary &record) const;
};

// The states that modifications and A/B tests go through one by one. What changes the game for all players needs an
// approval.
struct ReleaseStates {
    static constexpr std::string_view First = "Setup";

    // The record's state; empty if it has none.
    static std::string Of(const Dictionary &record);
    // Whether testers may try a record in this state: neither before it is set up nor after it is removed.
    static bool IsTestable(std::string_view state);
    static bool MayMove(std::string_view from, std::string_view to);
    // The state after an approval; empty if this state needs no approval.
    static std::string_view Approved(std::string_view state);
};

}
