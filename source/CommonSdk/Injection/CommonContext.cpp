#include "CommonSdk/Injection/CommonContext.h"

#include "CommonSdk/Platform/PlatformIdentifiers.h"
#include "CommonSdk/Settings/CommonSettings.h"

namespace Kelvane::CommonSdk {

namespace {

struct ContextKey {
    std::string_view externalName;
    bool required;
};

// In the order of CommonContextKey.
constexpr auto contextKeys = std::to_array<ContextKey>({
    {"appVersion", true},
    {"osVersion", true},
    {"deviceModel", true},
    {"platform", true},
    {"ostrel", true},
    {"socialId", false},
    {"deviceId", true},
    {"currentLevel", true},
    {"locale", true},
    {"timezone", true},
    {"analyticsGameName", false},
    {"analyticsMarket", false},
    {"store", true},
    {"playerId", false},
});

std::string StoreOfMarket(AnalyticsMarket market) {
    if (market == AnalyticsMarket::Google)
        return "android";
    return market == AnalyticsMarket::Apple ? "ios" : ToLower(NameOf(market));
}

}

std::string_view Externalize(CommonContextKey key) { return contextKeys.at(size_t(key)).externalName; }

bool Required(CommonContextKey key) { return contextKeys.at(size_t(key)).required; }

CommonContext::CommonContext(const CommonSettings &settings,
                             const IPlatformIdentifiersFactory &platformIdentifiersFactory,
                             std::shared_ptr<IExecutor> executor)
    : executor(executor),
      context(executor, std::make_shared<DictionaryAccumulatorValidationLogger>("CommonContext", LogLevel::Error)) {
    AddSettings(settings);
    const std::string deviceId = platformIdentifiersFactory.DeviceId().id;
    staticContext.Set(Externalize(CommonContextKey::DeviceId), deviceId.empty() ? Value() : Value(deviceId));
    context.AddDictionaryValidator(&ValidateContext);
    context.AddProvider(DictionaryAccumulatorProvider([values = staticContext] { return values; }));
}

void CommonContext::AddSettings(const CommonSettings &settings) {
    using Key = CommonContextKey;
    const auto add = [&](Key key, const std::optional<std::string> &text) {
        if (text)
            AddProvider(key, *text);
    };
    add(Key::Locale, settings.ApplicationLocale());
    AddProvider(Key::Timezone, int32_t(settings.timezoneOffset->TotalSeconds()));
    add(Key::AppVersion, settings.applicationVersion);
    add(Key::Platform, settings.deviceFamily);
    add(Key::DeviceModel, settings.deviceModel);
    add(Key::OsVersion, settings.osVersion);
    add(Key::AnalyticsGameName, settings.analyticsGameName);
    if (settings.analyticsMarket) {
        add(Key::AnalyticsMarket, NameOf(*settings.analyticsMarket));
        add(Key::Store, StoreOfMarket(*settings.analyticsMarket));
    }
    if (settings.facebookId)
        add(Key::SocialId, "fb" + *settings.facebookId);
    else if (settings.facebookInstantId)
        add(Key::SocialId, "fi" + *settings.facebookInstantId);
}

void CommonContext::AddProvider(std::string_view key, const Value &value) {
    staticContextFuncs.erase(std::string(key));
    if (value.IsNull())
        staticContext.Remove(key);
    else
        staticContext.Set(key, value);
}

void CommonContext::AddProvider(std::string_view key, const ValueFunc &function) {
    AddProvider(key, Value());
    if (function)
        staticContextFuncs.emplace(key, function);
}

void CommonContext::AddProvider(const DictionaryAccumulatorProvider &provider) {
    nonStaticProviders = true;
    context.AddProvider(provider);
}

void CommonContext::AddProvider(const DictionaryAccumulatorFutureProvider &provider) {
    nonStaticProviders = true;
    context.AddProvider(provider);
}

FuturePtr<ReadOnlyDictionary<>> CommonContext::GetContextFuture() {
    for (const auto &[key, function] : std::map(staticContextFuncs))
        staticContext.Set(key, function());
    return nonStaticProviders ? context.AccumulateFuture(true)
                              : CompletedFuture(*executor, ReadOnlyDictionary<>(staticContext));
}

DictionaryAccumulatorErrors CommonContext::ValidateContext(const ReadOnlyDictionary<> &testContext) {
    DictionaryAccumulatorErrors errors;
    for (const auto &[name, required] : contextKeys) {
        const Value *value = testContext.TryGetValue(name);
        if (required && (!value || value->IsNull()))
            errors.push_back({std::string(name), {}, "Missing required context key", LogLevel::Error});
    }
    return errors;
}

}
