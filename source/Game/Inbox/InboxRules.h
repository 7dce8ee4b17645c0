#pragma once

#include "Game/Inbox/InboxMessageModel.h"

#include "Engine/Services/Logging/TypedLogger.h"

// Rules that both inboxes share.
namespace Tarrowby {

// Maps the models by the types that they serve. A type that two models claim goes to the first, and is logged at
// duplicateLevel.
InboxMessageModels MapInboxMessageModels(const std::vector<Ref<AbstractInboxMessageModel>> &templates,
                                         Norvex::TypedLogger &logger, Norvex::LogLevel duplicateLevel);
AbstractInboxMessageModel *FindInboxMessageModel(const InboxMessageModels &models, std::string_view type);

// Whether the player may send another message after one that was sent at timestamp, in Unix milliseconds.
bool IsOverSendCooldown(int64_t timestamp);

}
