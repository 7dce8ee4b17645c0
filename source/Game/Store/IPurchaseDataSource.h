#pragma once

#include "Foundation/Value.h"

#include <optional>

namespace Kelvane::StorekitSdk {
struct StorekitItemDetails;
}
namespace Norvex {
class RewardModel;
}

namespace Tarrowby {

// What the store's records of a purchase keep: where in the game the player stands, and what he gets.
class IPurchaseDataSource {
public:
    virtual ~IPurchaseDataSource() = default;

    // The highest level that is open.
    virtual int32_t LevelCD() const = 0;
    // The id of the level that the player is in or about to begin, as a text; the number 0 if there is none.
    virtual Value RoomID() const = 0;
    // Which attempt at the level this is.
    virtual std::optional<int32_t> RoundID() const = 0;
    // The reward's name and quantity for analytics.
    virtual Kelvane::StorekitSdk::StorekitItemDetails DetailsOf(const Norvex::RewardModel &reward) const = 0;
};

}
