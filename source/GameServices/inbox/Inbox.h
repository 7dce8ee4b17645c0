#pragma once

#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"

namespace gs::inbox {

// The backend's messages between players, as plain trees. `target` and `ids` are one text or a list of texts; anything
// else throws an APIError. With an `oldSocialId`, List and Del include messages to that id.
class Inbox {
public:
    static constexpr std::string_view INBOX_OLD_SOCIAL_ID_PARAM_NAME = "inboxOldSocialId";
    // May be null.
    using Callback = Delegate<void(bool success)>;
    // Gets null after a failure.
    using ListCallback = Delegate<void(const Foundation::List &messages)>;

    virtual ~Inbox() = default;
    virtual void Send(const Value &target, const OptionalText &type, const OptionalText &subject,
                      const Dictionary &parameters, Callback callback = {}) = 0;
    // With clear, the backend deletes the messages that it has listed. A max below 1 is no limit.
    virtual void List(ListCallback callback, bool clear = false, int32_t offset = 0, int32_t max = 0,
                      const OptionalText &oldSocialId = {}) = 0;
    virtual void Del(const Value &ids, Callback callback = {}, const OptionalText &oldSocialId = {}) = 0;
};

}
