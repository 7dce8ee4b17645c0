#pragma once

#include "Foundation/Value.h"

#include <span>
#include <string_view>
#include <vector>

namespace StandIns {

// A kind of what producers administer, and what its records hold. Members are named as on the wire, with a blank
// between them.
struct ResourceKind {
    // As in paths.
    std::string_view name;
    // Where the web console shows one; the id follows.
    std::string_view page;
    std::string_view texts;
    std::string_view numbers;
    std::string_view flags;
    // Of texts.
    std::string_view lists;
    // Whatever clients keep in them.
    std::string_view trees;

    static std::span<const ResourceKind> All();
    // None for a name that is not known.
    static const ResourceKind *Find(std::string_view name);

    // The members that all kinds have count too.
    bool HasMember(std::string_view member) const;
    std::vector<std::string_view> Members() const;
    // Only these are released, by their states.
    bool HasState() const { return HasMember("state"); }
    // What the others refer to stays for ever.
    bool IsDeletable() const { return HasState() || name == "actions"; }

    // A copy without members that the kind hasn't. One of a wrong type is a FormatError.
    Dictionary Checked(const Dictionary &record) const;
};

// The states of modifications and A/B tests. They go through them one by one, and what changes the game for all players
// needs an approval.
struct ReleaseStates {
    static constexpr std::string_view First = "Setup";

    // Empty for a record that has none.
    static std::string Of(const Dictionary &record);
    // Whether testers may try it: neither before it is set up nor after it is removed.
    static bool IsTestable(std::string_view state);
    static bool MayMove(std::string_view from, std::string_view to);
    // Where an approval leads; empty for a state that waits for none.
    static std::string_view Approved(std::string_view state);
};

}
