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
    // Sorts what is kept on this device anew.
    virtual void GetLocalMessages() = 0;
    virtual void GetRemoteMessages() = 0;
    virtual int32_t InboxSize() const = 0;
    virtual int32_t UnreadMessageCount() const = 0;
    // In the player's state, which another device may have changed.
    virtual bool HasMessage(std::string_view id) const = 0;
};

class IInboxV3Manager : public IInbox {};

class IInboxManager : public IInbox {
public:
    using Callback = Delegate<void(bool success)>;

    // A message of the administrators has the model of its sub-type, any other that of its type. None for a kind that
    // no model serves.
    virtual AbstractInboxMessageModel *GetInboxMessageModel(const Message &message) const = 0;
    virtual AbstractInboxMessageModel *GetInboxMessageModel(std::string_view type) const = 0;
    // Those to be shown, in their order.
    virtual const std::vector<Message> &Messages() const = 0;

    // What the action sends and deletes, and the popups that it asks for, wait for its end. Then all is saved.
    virtual void ProcessMessages(const Action &processAction) = 0;
    virtual void SetMessagesAsRead(const std::vector<Message> &readMessages) = 0;
    // It is gone after the next end of a processing, or the next sorting.
    virtual void DeleteMessage(const Message &message, Callback callback = {}) = 0;

    // Such as a life, or the request for one.
    virtual void SendMessages(const std::string &type, const std::vector<std::string> &friendIDs) = 0;
    // For the end of the processing.
    virtual void AddPopupConfig(std::shared_ptr<Norvex::PopupConfig> popupConfig) = 0;
    virtual bool HasPopupInQueue(int32_t canvasType) const = 0;
    // Whether the last one is long enough ago. Also tells when that was, in Unix milliseconds; 0 for never.
    virtual bool CanSendMessageType(const std::string &type, const std::string &friendID, int64_t &timestamp) const = 0;
    virtual bool CheckTimestampThreshold(int64_t timestamp) const = 0;
    virtual bool IsProcessingMessages() const = 0;
};

}
