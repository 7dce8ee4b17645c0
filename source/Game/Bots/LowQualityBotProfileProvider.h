#pragma once

#include "Engine/Utilities/Future.h"
#include "Hostside/Drawing/SpriteAtlas.h"

namespace Tarrowby {

// The bots whose pictures come with the game.
class BotProfileList final : public DataAsset {
public:
    struct MetaData {
        int32_t id = 0;
        std::string name;
        // The number of the bot's picture. If negative, the picture has the bot's id as its number.
        int32_t pictureOverride = -1;

        static void Describe(TypeDescription<MetaData> type);
    };

    std::vector<MetaData> metaData;
    // The bots' pictures: sprites with the names "0", "1" and so on.
    Ref<SpriteAtlas> atlas;

    static void Describe(TypeDescription<BotProfileList> type);
};

// Names and small pictures for crowds of bots, without any request. The list is loaded when it is first needed.
class LowQualityBotProfileProvider final : public Target {
public:
    struct BotInfo {
        std::string BotName;
        Ref<Hostside::Sprite> Sprite;
    };
    template <typename T>
    using Later = std::shared_ptr<Norvex::Future<T>>;

    static void Describe(TypeDescription<LowQualityBotProfileProvider> type);

    Later<int32_t> GetBotCount();
    // Null for an id that the list lacks.
    Later<std::optional<BotInfo>> GetBotInfo(int32_t id);

private:
    Norvex::Future<Ref<BotProfileList>> &Profiles();

    Later<Ref<BotProfileList>> profiles;
};

}
