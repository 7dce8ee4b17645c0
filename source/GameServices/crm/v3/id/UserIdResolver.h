#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"

#include <exception>

namespace gs::crm::v3::id {

class UserIdChangeEventArgs {
public:
    explicit UserIdChangeEventArgs(std::string userId) : userId(std::move(userId)) {}
    const std::string &UserId() const { return userId; }

private:
    std::string userId;
};

// Says by which id the campaigns know the player.
class UserIdResolver {
public:
    virtual ~UserIdResolver() = default;

    // Raised before the new id is in use.
    Signal<UserIdResolver, const UserIdChangeEventArgs &> OnUserIdChange;

    // An empty id counts as none.
    virtual void SetUserId(const std::string &value) = 0;
    // Passes the id to onSuccess, or the error to onFailure, before it returns.
    virtual void Resolve(Delegate<void(const std::string &)> onSuccess,
                         Delegate<void(const std::exception_ptr &)> onFailure) = 0;

protected:
    void RaiseUserIdChange(const std::string &value) { OnUserIdChange.Raise(UserIdChangeEventArgs(value)); }
};

}
