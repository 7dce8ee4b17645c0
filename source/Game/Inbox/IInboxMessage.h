#pragma once

#include "Engine/Utilities/Validators.h"

namespace Tarrowby {

class IInboxMessage {
public:
    virtual ~IInboxMessage() = default;
    virtual std::string FromId() const = 0;
    // May be none.
    virtual Dictionary GenericData() const = 0;
};

// Knows what to do with messages of one kind.
class IInboxMessageModel {
public:
    virtual ~IInboxMessageModel() = default;
};

class IRewardInboxMessageModel : public IInboxMessageModel {
public:
    virtual std::string GetRewardKey(const IInboxMessage &message) const = 0;
};

// What validators of the inbox judge. Message and model may be none.
struct InboxValidatorContext : Norvex::GenericContext {
    const IInboxMessage *InboxMessage = nullptr;
    const IInboxMessageModel *Model = nullptr;
};

}
