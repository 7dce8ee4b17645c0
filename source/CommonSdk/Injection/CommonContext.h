#pragma once

#include "CommonSdk/Collections/DictionaryAccumulator.h"

namespace Kelvane::CommonSdk {

class CommonSettings;
class IPlatformIdentifiersFactory;

// The keys that the services know.
enum class CommonContextKey : int32_t {
    AppVersion,
    OsVersion,
    DeviceModel,
    Platform,
    Ostrel,
    SocialId,
    DeviceId,
    CurrentLevel,
    Locale,
    Timezone,
    AnalyticsGameName,
    AnalyticsMarket,
    Store,
    PlayerId
};
// As it is sent: "appVersion".
std::string_view Externalize(CommonContextKey key);
// Whether its absence is logged as an error.
bool Required(CommonContextKey key);

// Describes the app, the device and the player; the client libraries send it along with their requests. It belongs to
// the main thread.
class ICommonContext {
public:
    using ValueFunc = Delegate<Value()>;

    virtual ~ICommonContext() = default;

    // A key has either a value or a function. Null, or no function, removes it.
    virtual void AddProvider(std::string_view key, const Value &value) = 0;
    virtual void AddProvider(std::string_view key, const ValueFunc &function) = 0;
    void AddProvider(CommonContextKey key, const Value &value) { AddProvider(Externalize(key), value); }
    void AddProvider(CommonContextKey key, const ValueFunc &function) { AddProvider(Externalize(key), function); }
    // These add whole dictionaries, for good.
    virtual void AddProvider(const DictionaryAccumulatorProvider &provider) = 0;
    virtual void AddProvider(const DictionaryAccumulatorFutureProvider &provider) = 0;

    // Calls the functions, and throws what they throw. As long as no provider of dictionaries has been added, the
    // future is done at once and shows the context itself, unchecked and with all later changes.
    virtual FuturePtr<ReadOnlyDictionary<>> GetContextFuture() = 0;
    // A checked copy, with what the functions answered last time. It blocks while providers are at work.
    virtual ReadOnlyDictionary<> GetContext() = 0;
};

class CommonContext : public ICommonContext {
public:
    // Reads the settings and the device id now, and never again.
    CommonContext(const CommonSettings &settings, const IPlatformIdentifiersFactory &platformIdentifiersFactory,
                  std::shared_ptr<IExecutor> executor);

    using ICommonContext::AddProvider;
    void AddProvider(std::string_view key, const Value &value) override;
    void AddProvider(std::string_view key, const ValueFunc &function) override;
    void AddProvider(const DictionaryAccumulatorProvider &provider) override;
    void AddProvider(const DictionaryAccumulatorFutureProvider &provider) override;

    FuturePtr<ReadOnlyDictionary<>> GetContextFuture() override;
    ReadOnlyDictionary<> GetContext() override { return context.Accumulate(true); }

    // An error for each required key that is missing or null.
    static DictionaryAccumulatorErrors ValidateContext(const ReadOnlyDictionary<> &testContext);

private:
    void AddSettings(const CommonSettings &settings);

    const std::shared_ptr<IExecutor> executor;
    DictionaryAccumulator context;
    bool nonStaticProviders = false;
    // Also with the last answers of the functions.
    const Dictionary staticContext;
    std::map<std::string, ValueFunc> staticContextFuncs;
};

}
