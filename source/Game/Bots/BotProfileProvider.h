#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Hostside/Drawing/Sprite.h"

#include <map>

namespace Tarrowby {

// Gives bots their names, and portraits from the web. Ids beyond the last name start again at the first one. Negative
// ids get the default name and image.
class BotProfileProvider final : public Target {
public:
    struct Config {
        // The address of a portrait, with "{0}" for the bot's number.
        std::string urlProd;
        std::string urlStaging;
        std::vector<std::string> names;
        std::string defaultName;
        Ref<Sprite> defaultImage;

        static void Describe(TypeDescription<Config> type);
    };

    explicit BotProfileProvider(const Config &config) : config(config) {}
    static void Describe(TypeDescription<BotProfileProvider> type);

    int32_t Count() const { return int32_t(config.names.size()); }
    const std::string &GetName(int32_t id) const;
    Sprite *DefaultImage() const { return config.defaultImage.Get(); }
    // Calls back at once if the picture is known.
    void GetPicture(int32_t id, Delegate<void(Sprite *)> success, Delegate<void(const std::string &error)> failure);

private:
    struct Portrait {
        std::shared_ptr<Texture2D> texture;
        Owned<Sprite> sprite;
    };

    // The index of the bot's name and portrait. Null for a bot that has the defaults.
    std::optional<int32_t> SafeIndex(int32_t id) const;
    std::string AddressOf(int32_t index) const;

    const Config config;
    std::map<int32_t, Portrait> portraits;
};

class BotProfileProviderInstaller final : public Norvex::AbstractServiceInstaller<BotProfileProvider> {
public:
    using Config = BotProfileProvider::Config;
    static void Describe(TypeDescription<BotProfileProviderInstaller> type);

private:
    void SetConfigurationObject() override;

    Config config;
};

}
