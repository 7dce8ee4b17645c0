#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Value.h"

namespace gs::gifting {

// The members of a group ask each other for gifts.
class Gifting {
public:
    // Gets the result, or the error after a failure; either may be null. The callback itself may be null, too.
    using Callback = Delegate<void(bool success, const Dictionary &data)>;

    virtual ~Gifting() = default;
    virtual void Request(std::string_view groupId, std::string_view type, const Dictionary &parameters,
                         Callback callback) = 0;
    virtual void Fulfill(std::string_view groupId, std::string_view requestId, Callback callback) = 0;
    virtual void Accept(std::string_view groupId, std::string_view requestId, Callback callback) = 0;
    virtual void GetItems(std::string_view groupId, Callback callback) = 0;
};

}
