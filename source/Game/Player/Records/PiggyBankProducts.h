#pragma once

#include <string>
#include <vector>

namespace Tarrowby {

// The products of the piggy bank: "…piggy1" to "…piggy35", the cheapest first. Some averages of the player's purchases
// leave them out.
struct PiggyBankProducts {
    static const std::vector<std::string> &Skus();
    static const std::vector<std::string> &Sources();
};

}
