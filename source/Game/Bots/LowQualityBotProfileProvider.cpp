/*
 * Tells how many bots the list has, and the name and picture of a single one. Both questions go
 * through Profiles, which keeps one load for all callers, and each gets a future of its own that
 * is filled once the list is there. A failed load is still answered, with a count of 0 or with no
 * bot.
 */
#include "Game/Bots/LowQualityBotProfileProvider.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <algorithm>

namespace Tarrowby {

using BotInfo = LowQualityBotProfileProvider::BotInfo;

static std::optional<BotInfo> InfoIn(const Ref<BotProfileList> &list, int32_t id) {
    // A list that failed to load ends in the same error message as an id that is not in it.
    if (list) {
        const auto bot = std::ranges::find(list->metaData, id, &BotProfileList::MetaData::id);
        if (bot != list->metaData.end()) {
            // With id 7, an override of 3 picks the sprite "3" and an override of -1 picks "7". 0
            // is a valid override. Without an atlas the bot still has its name, but no sprite.
            const std::string picture = std::to_string(bot->pictureOverride >= 0 ? bot->pictureOverride : id);
            return BotInfo{bot->name, list->atlas ? list->atlas->GetSprite(picture) : nullptr};
        }
    }
    Norvex::Services::GetLogger<LowQualityBotProfileProvider>().Error(
        "BotProfileProviderV2 could not find id {0} in metaData list!", id);
    return std::nullopt;
}

// Loads the profiles at the first call, and again after a failure.
Norvex::Future<Ref<BotProfileList>> &LowQualityBotProfileProvider::Profiles() {
    // While a load is running it has no value yet, so further callers share it. Only a finished
    // load without a list is replaced by a new one.
    if (!profiles || (profiles->HasValue() && !profiles->Value()))
        profiles = Norvex::Services::Asset()->Load<BotProfileList>(std::string("lowqualitybotprofile/Profiles"));
    return *profiles;
}

LowQualityBotProfileProvider::Later<int32_t> LowQualityBotProfileProvider::GetBotCount() {
    // The callback shares ownership of the future, so it can still be filled if the caller has
    // dropped it by then.
    const auto count = std::make_shared<Norvex::Future<int32_t>>();
    Profiles().WithValue(
        [count](const Ref<BotProfileList> &list) { count->SetValue(list ? int32_t(list->metaData.size()) : 0); });
    return count;
}

LowQualityBotProfileProvider::Later<std::optional<BotInfo>> LowQualityBotProfileProvider::GetBotInfo(int32_t id) {
    const auto info = std::make_shared<Norvex::Future<std::optional<BotInfo>>>();
    // Captures the id and the future but not the provider, as InfoIn needs nothing else.
    Profiles().WithValue([info, id](const Ref<BotProfileList> &list) { info->SetValue(InfoIn(list, id)); });
    return info;
}

void BotProfileList::MetaData::Describe(TypeDescription<MetaData> type) {
    type.Fields<&MetaData::id, &MetaData::name, &MetaData::pictureOverride>();
}
void BotProfileList::Describe(TypeDescription<BotProfileList> type) {
    type.Base<DataAsset>().Fields<&BotProfileList::metaData, &BotProfileList::atlas>();
}
void LowQualityBotProfileProvider::Describe(TypeDescription<LowQualityBotProfileProvider> type) {
    type.Constructor<>();
}
DESCRIBED_TYPE(BotProfileList, "Tarrowby.BotProfileList")
DESCRIBED_TYPE(LowQualityBotProfileProvider, "Tarrowby.LowQualityBotProfileProvider")

}
