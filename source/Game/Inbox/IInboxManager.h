#pragma once

namespace Tarrowby {

class IInboxManager {
public:
    virtual ~IInboxManager() = default;
    // Those that are kept on this device.
    virtual void GetLocalMessages() = 0;
    virtual void GetRemoteMessages() = 0;
    virtual int UnreadMessageCount() const = 0;
};

// The same for the messages between friends.
class IInboxV3Manager : public IInboxManager {};

}
