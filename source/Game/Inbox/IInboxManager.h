#pragma once

#include "Foundation/Signal.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Norvex {
struct PopupConfig;
}

// There are two inboxes, which are always refreshed together: the older one of the game-services backend, which now
// brings what the game's administrators send, and the current one, for lives and the gifts of teams.
namespace Tarrowby {

struct Message;
class AbstractInboxMessageModel;

class IInbox {
public:
    virtual ~IInbox() = default;
    // Collects the messages stored on this device anew, and deletes invalid ones.
    virtual void GetLocalMessages() = 0;
    virtual void GetRemoteMessages() = 0;
    virtual int32_t InboxSize() const = 0;
    virtual int32_t UnreadMessageCount() const = 0;
    // Whether the player's state has the message now. Another device may have removed it since it was listed.
    virtual bool HasMessage(std::string_view id) const = 0;
};

class IInboxV3Manager : public IInbox {};

class IInboxManager : public IInbox {
public:
    using Callback = Delegate<void(bool success)>;

    // Returns the model that handles the message. The administrators' messages go by their sub-type, all others by
    // their type. Null for a kind that no model serves.
    virtual AbstractInboxMessageModel *GetInboxMessageModel(const Message &message) const = 0;
    virtual AbstractInboxMessageModel *GetInboxMessageModel(std::string_view type) const = 0;
    // The messages to be shown, in order.
    virtual const std::vector<Message> &Messages() const = 0;

    // Runs the action. Messages that it sends or deletes, and popups that it adds, wait until it has ended. Then all is
    // saved.
    virtual void ProcessMessages(const Action &processAction) = 0;
    virtual void SetMessagesAsRead(const std::vector<Message> &readMessages) = 0;
    // Removes the message at the end of ProcessMessages or GetLocalMessages, whichever comes next.
    virtual void DeleteMessage(const Message &message, Callback callback = {}) = 0;

    // Sends friends a life, for example, or the request for one.
    virtual void SendMessages(const std::string &type, const std::vector<std::string> &friendIDs) = 0;
    // Adds a popup that is shown when the messages have been processed.
    virtual void AddPopupConfig(std::shared_ptr<Norvex::PopupConfig> popupConfig) = 0;
    virtual bool HasPopupInQueue(int32_t canvasType) const = 0;
    // Whether the friend may get another message of this type. timestamp becomes the time at which the last one was
    // sent, in Unix milliseconds; 0 for never.
    virtual bool CanSendMessageType(const std::string &type, const std::string &friendID, int64_t &timestamp) const = 0;
    virtual bool CheckTimestampThreshold(int64_t timestamp) const = 0;
    virtual bool IsProcessingMessages() const = 0;
};

}
