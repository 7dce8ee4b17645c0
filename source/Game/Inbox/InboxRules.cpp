/*
 * Decides which model serves a message type and whether the send cooldown has passed.
 * MapInboxMessageModels builds the map once from the designers' templates, and
 * FindInboxMessageModel then looks types up in it.
 */
#include "Game/Inbox/InboxRules.h"

#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Format.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

InboxMessageModels MapInboxMessageModels(const std::vector<Ref<AbstractInboxMessageModel>> &templates,
                                         TypedLogger &logger, LogLevel duplicateLevel) {
    InboxMessageModels models;
    const auto add = [&](const std::string &type, const Ref<AbstractInboxMessageModel> &model) {
        // emplace keeps an existing entry. If A serves X, and B serves X and also Y, then X stays
        // with A, Y goes to B, and X is logged.
        if (models.emplace(type, model).second)
            return;
        logger.Log(duplicateLevel, "Duplicate keys in the the inbox message models: {0}", type);
    };
    for (const Ref<AbstractInboxMessageModel> &model : templates) {
        if (!model->InboxMessageType().empty())
            add(model->InboxMessageType(), model);
        // The model's own type is already mapped here, so a missing list costs it just the
        // additional types.
        if (!model->AdditionalInboxMessageTypes()) {
            logger.Error("AdditionalInboxMessageTypes is null for {0}", model->Name());
            continue;
        }
        for (const std::string &type : *model->AdditionalInboxMessageTypes())
            add(type, model);
    }
    return models;
}

AbstractInboxMessageModel *FindInboxMessageModel(const InboxMessageModels &models, std::string_view type) {
    const auto found = type.empty() ? models.end() : models.find(type);
    return found == models.end() ? nullptr : found->second.Get();
}

bool IsOverSendCooldown(int64_t timestamp) {
    constexpr int64_t withoutConfiguration = 86400000;
    const auto config = FindConfig<SmallFeatureConfig>();
    const int64_t cooldown =
        config && config->cooldownConstants ? config->cooldownConstants->sendMessages : withoutConfiguration;
    // The comparison is strict: with the fallback of one day, a message sent exactly 86400000 ms
    // ago still blocks, and one sent 86400001 ms ago does not.
    return cooldown < TimeSince(timestamp, DateTimeUtil::GetUnixTimeInMilliseconds());
}

}
