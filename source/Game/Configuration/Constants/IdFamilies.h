#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

// Long lists of ids that differ only in their numbers, written short.
namespace Tarrowby {

// {"tier#_#", "1 99, 2 5-7"} stands for tier1_99, tier2_5, tier2_6 and tier2_7.
struct IdFamily {
    std::string_view pattern;
    // A group for each id, with a word for each "#". The last word may be a range. Without groups the pattern is the
    // id.
    std::string_view groups = {};
};

std::vector<std::string> IdsOf(std::string_view prefix, std::span<const IdFamily> families);

}
