#pragma once

#include <string>
#include <vector>

namespace Tarrowby {

// What the piggy bank is sold as: "…piggy1" to "…piggy35", the cheapest first. An average that leaves out its purchases
// goes by these names.
struct PiggyBankProducts {
    static const std::vector<std::string> &Skus();
    static const std::vector<std::string> &Sources();
};

}
