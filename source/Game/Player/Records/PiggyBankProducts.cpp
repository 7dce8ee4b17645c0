/*
 * Builds the piggy bank's product ids and purchase sources once, at the first call, for
 * PurchaseHistory to leave out of an average.
 */
#include "Game/Player/Records/PiggyBankProducts.h"

#include "Foundation/Conversion.h"

namespace Tarrowby {

const std::vector<std::string> &PiggyBankProducts::Skus() {
    static const std::vector<std::string> skus = [] {
        constexpr int count = 35;
        std::vector<std::string> names;
        // Runs from 1 to the count inclusive; a product with a higher number would be averaged
        // like any other purchase.
        for (int number = 1; number <= count; ++number)
            names.push_back("com.pelloq.tarrowby.piggy" + ToText(number));
        return names;
    }();
    return skus;
}

const std::vector<std::string> &PiggyBankProducts::Sources() {
    static const std::vector<std::string> sources{"PiggyBank"};
    return sources;
}

}
