#include "CommonSdk/Injection/CommonService.h"

#include "CommonSdk/Collections/StorageQueue.h"
#include "CommonSdk/Platform/CountryCodeProvider.h"
#include "CommonSdk/Settings/CommonSettings.h"

namespace Kelvane::CommonSdk {

bool ICommonService::LogServiceEnabled() const { return CommonSettings()->logServiceEnabled; }

std::string ICommonService::CountryCode() const { return Holders().countryCodeProvider->CountryCode(); }

CommonService::CommonService(CommonHolders commonHolders, std::shared_ptr<const CommonSdk::CommonSettings> settings)
    : holders(std::move(commonHolders)), settings(std::move(settings)),
      storageQueueCache(std::make_shared<CommonSdk::StorageQueueCache>(*holders.storageDictionaryFactory.Value())) {}

template <typename T>
static void AddEntryProvider(ICommonService &service, CommonContextKey key,
                             const Delegate<std::optional<T>()> &function) {
    service.AddContextProvider(DictionaryAccumulatorProvider([key, function] {
        const std::optional<T> value = function();
        return value ? Dictionary{{Externalize(key), *value}} : Dictionary(nullptr);
    }));
}

void AddSocialIdProvider(ICommonContext &context, const std::string &socialId) {
    context.AddProvider(CommonContextKey::SocialId, socialId);
}

void AddCurrentLevelProvider(ICommonContext &context, int32_t level) {
    context.AddProvider(CommonContextKey::CurrentLevel, level);
}

void AddSocialIdProvider(ICommonService &service, const std::string &socialId) {
    AddSocialIdProvider(*service.CommonContext(), socialId);
}

void AddSocialIdProvider(ICommonService &service, const SocialIdFunc &socialIdFunc) {
    AddEntryProvider(service, CommonContextKey::SocialId, socialIdFunc);
}

void AddCurrentLevelProvider(ICommonService &service, int32_t level) {
    AddCurrentLevelProvider(*service.CommonContext(), level);
}

void AddCurrentLevelProvider(ICommonService &service, const Delegate<std::optional<int32_t>()> &currentLevelFunc) {
    AddEntryProvider(service, CommonContextKey::CurrentLevel, currentLevelFunc);
}

void AddCurrentLevelProvider(ICommonService &service, const Delegate<std::optional<std::string>()> &currentLevelFunc) {
    AddCurrentLevelProvider(service, [currentLevelFunc] {
        const std::optional<std::string> text = currentLevelFunc();
        return text ? std::optional(Parse<int32_t>(*text)) : std::nullopt;
    });
}

}
