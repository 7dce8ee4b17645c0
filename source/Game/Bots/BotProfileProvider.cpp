/*
 * Gives bots a name and a portrait from a configured list, so that the same id leads to the same
 * bot while the list is unchanged. Both lookups turn the id into an index first and fall back to
 * the defaults if there is none. Portraits are loaded over HTTP on first request and then kept in
 * portraits, so later requests are answered within the call.
 */
#include "Game/Bots/BotProfileProvider.h"

#include "CommonSdk/Injection/CommonInjector.h"
#include "CommonSdk/Settings/CommonSettings.h"
#include "Engine/Assets/Images/HttpCacheService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Web/ServerRoot.h"

namespace Tarrowby {

// Ids beyond the list wrap round: with a Count of 5, id 12 gives 2, the same bot as id 2. A
// negative id or an empty list gives no index, which also avoids a division by zero.
std::optional<int32_t> BotProfileProvider::SafeIndex(int32_t id) const {
    return id < 0 || config.names.empty() ? std::nullopt : std::optional(id % Count());
}

const std::string &BotProfileProvider::GetName(int32_t id) const {
    const std::optional<int32_t> index = SafeIndex(id);
    return index ? config.names[*index] : config.defaultName;
}

std::string BotProfileProvider::AddressOf(int32_t index) const {
    namespace Sdk = Kelvane::CommonSdk;
    const bool isProduction =
        Sdk::CommonInjector::Create()->CommonSettings()->runtimeEnvironment == Sdk::RuntimeEnvironment::Production;
    // Filled with the index, not the id, so ids that wrap to the same bot share one address.
    return Format(ServerRoot::Fill(isProduction ? config.urlProd : config.urlStaging), index);
}

void BotProfileProvider::GetPicture(int32_t id, Delegate<void(Sprite *)> success,
                                    Delegate<void(const std::string &error)> failure) {
    const std::optional<int32_t> index = SafeIndex(id);
    if (!index)
        return success(DefaultImage());
    // The callback gets a bare pointer to the stored sprite, so removing an entry from portraits
    // could leave a view with a dead one.
    if (const auto known = portraits.find(*index); known != portraits.end())
        return success(known->second.sprite.get());

    // Captures copies, because the locals of GetPicture may be gone when the answer arrives. A
    // failure stores nothing, so the next request tries again.
    const auto onLoaded = [=, this](const Norvex::HttpCacheService::Result &result) {
        if (!result.DidSucceed())
            return failure(result.Exception ? MessageOf(result.Exception)
                                            : Format("HTTP status {0}", result.StatusCode));
        // If two requests have loaded the portrait at once, the first texture stays: it may be shown already.
        Portrait &portrait = portraits[*index];
        if (!portrait.texture) {
            // The sprite covers the whole texture, whatever size was delivered.
            const Rect whole(0, 0, result.Texture->Width(), result.Texture->Height());
            portrait = {result.Texture, Sprite::Create(result.Texture.get(), whole)};
        }
        success(portrait.sprite.get());
    };
    Norvex::ServiceRef<Norvex::HttpCacheService>()->DefaultImageCache().GetTexture(AddressOf(*index), {this, onLoaded});
}

void BotProfileProviderInstaller::SetConfigurationObject() {
    // Registers a copy of the installer's config, which Describe marks as the provider's
    // configuration object.
    Services().SetServiceConfigurationObject<BotProfileProvider>(std::make_shared<Config>(config));
}

void BotProfileProvider::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::urlProd, &Config::urlStaging, &Config::names, &Config::defaultName, &Config::defaultImage>();
}
void BotProfileProvider::Describe(TypeDescription<BotProfileProvider> type) {
    type.Constructor<const Config &>().Mark(Norvex::ServiceConfigurationAttribute::Of<Config>());
}
void BotProfileProviderInstaller::Describe(TypeDescription<BotProfileProviderInstaller> type) {
    type.Base<AbstractServiceInstaller<BotProfileProvider>>().Fields<&BotProfileProviderInstaller::config>();
}
DESCRIBED_TYPE(BotProfileProvider, "Tarrowby.BotProfileProvider")
DESCRIBED_TYPE(BotProfileProviderInstaller, "Tarrowby.BotProfileProviderInstaller")

}
