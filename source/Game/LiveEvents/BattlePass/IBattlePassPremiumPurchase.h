#pragma once

namespace Tarrowby {

// Marks the contexts by which the premium track of the pass is bought.
class IBattlePassPremiumPurchase {
public:
    virtual ~IBattlePassPremiumPurchase() = default;
};

}
