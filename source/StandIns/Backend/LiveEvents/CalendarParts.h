#pragma once

#include <string_view>
#include <vector>

namespace StandIns {

// The keys that are known in a part of an entry of the calendar, such as "quest" or "userEvent/rewards/*".
std::vector<std::string_view> KeysOfPart(std::string_view part);

}
