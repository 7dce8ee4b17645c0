#pragma once

#include <string>
#include <vector>

namespace Tarrowby {

// The products of the piggy bank: "…piggy1" to "…piggy35", the cheapest first. Averages of purchases that leave out the
// piggy bank use these names.
struct PiggyBankProducts {
    static const std::vector<std::string> &Skus();
    static const std::vector<std::string> &Sources();
};

}
