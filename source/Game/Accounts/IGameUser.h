/*
 * Lets callers read a user's ids, names and picture through shared pointers to const.
 */
#pragma once

#include "Foundation/Asset.h"

#include <memory>
#include <variant>

namespace Tarrowby {

struct SocialPicture {
    std::string URL;
};

// The player, or one of his friends.
class IGameUser {
public:
    using Picture = std::variant<std::monostate, SocialPicture, WeakReference>;

    virtual ~IGameUser() = default;
    virtual std::string ID() const = 0;
    virtual std::string FirstName() const = 0;
    virtual std::string FullName() const = 0;
    virtual std::string AirShipID() const = 0;
    // Callers must check which alternative is held, as it may be std::monostate, with neither a
    // URL nor an asset reference.
    virtual Picture UserPicture() const = 0;
};
using GameUserPtr = std::shared_ptr<const IGameUser>;

}
