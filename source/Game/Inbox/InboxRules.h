#pragma once

#include "Game/Inbox/InboxMessageModel.h"

#include "Engine/Services/Logging/TypedLogger.h"

// What both inboxes go by.
namespace Tarrowby {

// Types that two models claim stay with the first, and are logged at that level.
InboxMessageModels MapInboxMessageModels(const std::vector<Ref<AbstractInboxMessageModel>> &templates,
                                         Norvex::TypedLogger &logger, Norvex::LogLevel duplicateLevel);
AbstractInboxMessageModel *FindInboxMessageModel(const InboxMessageModels &models, std::string_view type);

// Whether a message that was sent then, in Unix milliseconds, keeps the player from another one no longer.
bool IsOverSendCooldown(int64_t timestamp);

}
