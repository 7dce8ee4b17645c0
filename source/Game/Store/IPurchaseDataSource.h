#pragma once

#include "Foundation/Value.h"

#include <optional>

namespace Tarrowby {

// Where in the game the player stands, as the store's records of a purchase keep it.
class IPurchaseDataSource {
public:
    virtual ~IPurchaseDataSource() = default;

    // The highest level that is open.
    virtual int32_t LevelCD() const = 0;
    // The level that is played, or about to be: a text. Elsewhere 0.
    virtual Value RoomID() const = 0;
    // Which attempt at it this is.
    virtual std::optional<int32_t> RoundID() const = 0;
};

}
