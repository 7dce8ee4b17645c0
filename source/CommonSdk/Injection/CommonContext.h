#pragma once

#include "CommonSdk/Collections/DictionaryAccumulator.h"

namespace Kelvane::CommonSdk {

class CommonSettings;
class IPlatformIdentifiersFactory;

// The standard keys of the context that clients send along with their requests.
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
// The key as it is sent: "appVersion".
std::string_view Externalize(CommonContextKey key);
// Whether a missing value is logged as an error.
bool Required(CommonContextKey key);

// Describes the app, the device and the player; the client libraries send it along with their requests. It belongs to
// the main thread.
class ICommonContext {
public:
    using ValueFunc = Delegate<Value()>;

    virtual ~ICommonContext() = default;

    // A key has either a value or a function. A null value or an empty function removes the key.
    virtual void AddProvider(std::string_view key, const Value &value) = 0;
    virtual void AddProvider(std::string_view key, const ValueFunc &function) = 0;
    void AddProvider(CommonContextKey key, const Value &value) { AddProvider(Externalize(key), value); }
    void AddProvider(CommonContextKey key, const ValueFunc &function) { AddProvider(Externalize(key), function); }
    // These providers add whole dictionaries, and can't be removed.
    virtual void AddProvider(const DictionaryAccumulatorProvider &provider) = 0;
    virtual void AddProvider(const DictionaryAccumulatorFutureProvider &provider) = 0;

    // Returns the context, with new values from each ValueFunc. Throws what a ValueFunc throws. The returned dictionary
    // may still change with the context, so copy it if you keep it.
    virtual FuturePtr<ReadOnlyDictionary<>> GetContextFuture() = 0;
    // Returns a copy of the context, and logs missing required keys. Doesn't call any ValueFunc: their values are those
    // of the last GetContextFuture. Blocks while providers are at work.
    virtual ReadOnlyDictionary<> GetContext() = 0;
};

class CommonContext : public ICommonContext {
public:
    // Reads the settings and the device id once; later changes have no effect.
    CommonContext(const CommonSettings &settings, const IPlatformIdentifiersFactory &platformIdentifiersFactory,
                  std::shared_ptr<IExecutor> executor);

    using ICommonContext::AddProvider;
    void AddProvider(std::string_view key, const Value &value) override;
    void AddProvider(std::string_view key, const ValueFunc &function) override;
    void AddProvider(const DictionaryAccumulatorProvider &provider) override;
    void AddProvider(const DictionaryAccumulatorFutureProvider &provider) override;

    FuturePtr<ReadOnlyDictionary<>> GetContextFuture() override;
    ReadOnlyDictionary<> GetContext() override { return context.Accumulate(true); }

    // Returns an error for each required key that is missing or null.
    static DictionaryAccumulatorErrors ValidateContext(const ReadOnlyDictionary<> &testContext);

private:
    void AddSettings(const CommonSettings &settings);

    const std::shared_ptr<IExecutor> executor;
    DictionaryAccumulator context;
    bool nonStaticProviders = false;
    // The given values, and the last results of the functions in staticContextFuncs.
    const Dictionary staticContext;
    std::map<std::string, ValueFunc> staticContextFuncs;
};

}
