/*
 * Finds the id by which the campaigns know the player. Both resolvers prefer a provided id, taken
 * from the crm section of the startup info and replaced by SetUserId, and differ in where they
 * turn without one. The first keeps a device identifier from its construction, while the second
 * asks a service whenever it has to resolve.
 */
#include "Foundation/Describe.h"
#include "GameServices/crm/v3/id/UserIdResolver.h"
#include "GameServices/data/Data.h"
#include "GameServices/environment/Environment.h"
#include "GameServices/system/DeviceInfo.h"
#include "GameServices/system/SystemServices.h"
#include "OstrelSdk/OstrelService.h"

namespace gs::crm::v3::id {

// Knows the user's id: that of the last SetUserId, or else the one with which the client was started.
class ProvidedUserIdResolver : public UserIdResolver {
public:
    static constexpr std::string_view USER_ID_KEY = "userId";

    explicit ProvidedUserIdResolver(const environment::Environment &env)
        : providedId(data::Data::OptPath<std::string>(env.StartupInfo(), "", "crm", USER_ID_KEY)) {}

    void SetUserId(const std::string &value) override {
        // The change is raised before the id is stored, so a handler that calls Resolve still gets
        // the old one. With "a" provided, SetUserId("b") raises "b" while Resolve gives "a"; a
        // second SetUserId("b") raises nothing. The comparison is with the provided id, not with a
        // fallback in use.
        if (value != providedId)
            RaiseUserIdChange(value);
        providedId = value;
    }

protected:
    std::string providedId;
};

// If no id was provided, uses the device's identifier, which is read in the constructor.
class DefaultUserIdResolver final : public ProvidedUserIdResolver {
public:
    // A missing identifier is no error here. As fallbackId is const, one that turns up later isn't
    // noticed.
    DefaultUserIdResolver(environment::Environment &env, system::SystemServices &sys)
        : ProvidedUserIdResolver(env),
          fallbackId(
              (sys.IsMobilePlatform() ? sys.DeviceInfo().Ostrel() : sys.DeviceInfo().DeviceIdentifier()).value_or("")) {
    }

    // The failure callback is never called, even if neither id is known.
    void Resolve(Delegate<void(const std::string &)> onSuccess, Delegate<void(const std::exception_ptr &)>) override {
        onSuccess(providedId.empty() ? fallbackId : providedId);
    }

    static void Describe(TypeDescription<DefaultUserIdResolver> type) {
        type.Constructor<environment::Environment &, system::SystemServices &>();
    }

private:
    const std::string fallbackId;
};
DESCRIBED_TYPE(DefaultUserIdResolver, "gs.crm.v3.id.DefaultUserIdResolver")

// If no id was provided, asks the device-identifier service for one at each Resolve.
class RUZOZUserIdResolver final : public ProvidedUserIdResolver {
public:
    explicit RUZOZUserIdResolver(environment::Environment &env) : ProvidedUserIdResolver(env) {}

    static std::string GetUserId() {
        return Kelvane::OstrelSdk::OstrelService::Service()->GetIdentifier().value_or("");
    }

    void Resolve(Delegate<void(const std::string &)> onSuccess,
                 Delegate<void(const std::exception_ptr &)> onFailure) override {
        if (!providedId.empty())
            return onSuccess(providedId);
        // The try covers onSuccess as well as the service, so what the callback throws also goes
        // to onFailure. With a provided id, above, it goes to the caller instead.
        try {
            if (onSuccess)
                onSuccess(GetUserId());
        } catch (...) {
            onFailure(std::current_exception());
        }
    }

    static void Describe(TypeDescription<RUZOZUserIdResolver> type) { type.Constructor<environment::Environment &>(); }
};
DESCRIBED_TYPE(RUZOZUserIdResolver, "gs.crm.v3.id.RUZOZUserIdResolver")

}
