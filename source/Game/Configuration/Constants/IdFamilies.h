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
    // Each group, such as "1 99", gives an id: its words replace the "#"s in turn. Commas separate groups. A range such
    // as "5-7" may come last, and gives an id for each number. Without groups, the pattern itself is the id.
    std::string_view groups = {};
};

std::vector<std::string> IdsOf(std::string_view prefix, std::span<const IdFamily> families);

}
