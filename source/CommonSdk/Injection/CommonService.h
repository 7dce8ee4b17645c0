#pragma once

#include "CommonSdk/Injection/CommonContext.h"
#include "CommonSdk/Injection/CommonInjector.h"

namespace Kelvane::CommonSdk {

class IQueueCache;

// The objects of the common library that the game uses, each made at its first use. HostCommonService::Service returns
// them.
class ICommonService {
public:
    virtual ~ICommonService() = default;

    const std::shared_ptr<IStorageDictionaryFactory> &StorageDictionaryFactory() const {
        return Holders().storageDictionaryFactory.Value();
    }
    const std::shared_ptr<IExecutor> &Executor() const { return Holders().executor.Value(); }
    const std::shared_ptr<IHttpService> &HttpService() const { return Holders().httpService.Value(); }
    const std::shared_ptr<IHttpService> &RawHttpService() const { return Holders().rawHttpService.Value(); }
    const std::shared_ptr<IHttpGlobals> &HttpGlobals() const { return Holders().httpGlobals.Value(); }
    const std::shared_ptr<IAppStateMonitor> &AppStateMonitor() const { return Holders().appStateMonitor.Value(); }
    const std::shared_ptr<IPlatformIdentifiersFactory> &PlatformIdentifiersFactory() const {
        return Holders().platformIdentifiersFactory.Value();
    }
    const std::shared_ptr<ICommonAppBehavior> &CommonAppBehavior() const { return Holders().commonAppBehavior.Value(); }
    const std::shared_ptr<INetworkState> &NetworkState() const { return Holders().networkState.Value(); }
    const std::shared_ptr<IStorage> &Storage() const { return Holders().storage.Value(); }
    const std::shared_ptr<ICommonContext> &CommonContext() const { return Holders().commonContext.Value(); }
    virtual IQueueCache &StorageQueueCache() const = 0;
    virtual const std::shared_ptr<const CommonSdk::CommonSettings> &CommonSettings() const = 0;
    bool LogServiceEnabled() const;
    std::string CountryCode() const;

    // For older callers: takes the same arguments as the context's AddProvider.
    template <typename... Arguments>
    void AddContextProvider(Arguments &&...arguments) const {
        CommonContext()->AddProvider(std::forward<Arguments>(arguments)...);
    }

private:
    virtual const CommonHolders &Holders() const = 0;
};

class CommonService : public ICommonService {
public:
    CommonService(CommonHolders holders, std::shared_ptr<const CommonSdk::CommonSettings> settings);

    IQueueCache &StorageQueueCache() const override { return *storageQueueCache; }
    const std::shared_ptr<const CommonSdk::CommonSettings> &CommonSettings() const override { return settings; }

private:
    const CommonHolders &Holders() const override { return holders; }

    const CommonHolders holders;
    const std::shared_ptr<const CommonSdk::CommonSettings> settings;
    const std::shared_ptr<IQueueCache> storageQueueCache;
};

// Add the two entries of the context that only the game knows.
void AddSocialIdProvider(ICommonContext &context, const std::string &socialId);
void AddCurrentLevelProvider(ICommonContext &context, int32_t level);

// These functions add the social id or the current level to a service's context. If given a function, they call it
// whenever the context is gathered. A level that it returns as text must be a number.
using SocialIdFunc = Delegate<std::optional<std::string>()>;
void AddSocialIdProvider(ICommonService &service, const std::string &socialId);
void AddSocialIdProvider(ICommonService &service, const SocialIdFunc &socialIdFunc);
void AddCurrentLevelProvider(ICommonService &service, int32_t level);
void AddCurrentLevelProvider(ICommonService &service, const Delegate<std::optional<int32_t>()> &currentLevelFunc);
void AddCurrentLevelProvider(ICommonService &service, const Delegate<std::optional<std::string>()> &currentLevelFunc);

}
