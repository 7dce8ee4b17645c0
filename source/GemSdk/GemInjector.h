#pragma once

#include "CommonSdk/Injection/ServiceInjector.h"
#include "GemSdk/GemUserEventRequestQueue.h"
#include "GemSdk/HostsideGemService.h"
#include "GemSdk/RewardClaimProvider.h"

namespace Kelvane::GemSdk {

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.GemSdk";
    static constexpr std::string_view Version = "5.0.1";
    static constexpr int64_t BuildTime = 1692105175593;
};

// Creates the client from its parts. Each part is created once, at its first use, and may be replaced until then.
class GemInjector : public CommonSdk::ConfigurableServiceInjector<IGemService, GemSettings> {
public:
    using Found = CommonSdk::IServiceInjector<IGemService>;

    explicit GemInjector(std::shared_ptr<GemSettings> settings);

    // Returns the scope's injector. Without settings it must exist already.
    static std::shared_ptr<Found> Create(const std::shared_ptr<GemSettings> &settings,
                                         const CommonSdk::ScopePtr &scope);
    static std::shared_ptr<Found> Create(const CommonSdk::ScopePtr &scope);

    CommonSdk::Holder<IRewardClaimProvider> AwarderProvider;
    CommonSdk::Holder<const Uri> Endpoint;
    CommonSdk::Holder<IRequestQueue> RequestQueue;
    CommonSdk::Holder<const GemUserEventRequestQueue::PlayerIdFunc> PlayerId;

protected:
    virtual std::shared_ptr<IRewardClaimProvider> CreateRewardClaimProvider();
    virtual std::shared_ptr<IGemService> CreateGemService();
    virtual std::shared_ptr<IRequestQueue> CreateRequestQueue();
    virtual std::shared_ptr<const GemUserEventRequestQueue::PlayerIdFunc> CreatePlayerIdFunc();
};

}
