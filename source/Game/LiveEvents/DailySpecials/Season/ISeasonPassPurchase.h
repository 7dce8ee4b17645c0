#pragma once

namespace Tarrowby {

// Marks the contexts by which the premium track of the season's pass is bought.
class ISeasonPassPurchase {
public:
    virtual ~ISeasonPassPurchase() = default;
};

}
