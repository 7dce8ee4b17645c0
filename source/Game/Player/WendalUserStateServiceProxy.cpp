/*
 * Passes the engine's calls about the player on to the User, and makes this proxy installable as
 * the engine's user state service. The functions share one reference, which tests as false while
 * there is no User, and most of them check it before forwarding.
 */
#include "Game/Player/WendalUserStateServiceProxy.h"

#include "Game/Player/User.h"

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// Being constexpr, it can't hold a User found at run time, so the lookup happens on use.
static constexpr Norvex::ServiceRef<User> proxiedUser;

// Returns a number despite its name: the counterpart of the date given to SetHasPaid, or 0 without
// a User.
int64_t WendalUserStateServiceProxy::HasPaid() const { return proxiedUser ? proxiedUser->HasPaid() : 0; }
bool WendalUserStateServiceProxy::HasConnectedFacebook() const {
    return proxiedUser && proxiedUser->HasConnectedFacebook();
}
std::string WendalUserStateServiceProxy::PreferredLocale() const {
    return proxiedUser ? proxiedUser->PreferredLocale() : "";
}
// A reference has no empty value to fall back on, so these two forward without a check.
Norvex::ISessions &WendalUserStateServiceProxy::Sessions() { return proxiedUser->Sessions(); }
Norvex::ITutorials &WendalUserStateServiceProxy::Tutorials() { return proxiedUser->Tutorials(); }

// Without a User the date is dropped, not kept for later. The other setters do likewise.
void WendalUserStateServiceProxy::SetHasPaid(int64_t date) {
    if (proxiedUser)
        proxiedUser->SetHasPaid(date);
}

void WendalUserStateServiceProxy::SetHasConnectedFacebook(bool hasConnected) {
    if (proxiedUser)
        proxiedUser->SetHasConnectedFacebook(hasConnected);
}

void WendalUserStateServiceProxy::SetPreferredLocale(const std::string &locale) {
    if (proxiedUser)
        proxiedUser->SetPreferredLocale(locale);
}

void WendalUserStateServiceProxy::Reinitialize() {
    if (proxiedUser)
        proxiedUser->Reinitialize();
}

void WendalUserStateServiceProxy::Describe(TypeDescription<WendalUserStateServiceProxy> type) {
    type.Interface<Norvex::IUserStateService>().Constructor<>();
}
DESCRIBED_TYPE(WendalUserStateServiceProxy, "Tarrowby.WendalUserStateServiceProxy")

class UserStateServiceProxyInstaller final
    : public Norvex::AbstractServiceInstaller<Norvex::IUserStateService, WendalUserStateServiceProxy> {
public:
    static void Describe(TypeDescription<UserStateServiceProxyInstaller> type) {
        type.Base<AbstractServiceInstaller>();
    }

private:
    void BindDependencies() override { Services().Bind<Norvex::IStateHandlerFactory, Norvex::StateHandlerFactory>(); }
};
DESCRIBED_TYPE(UserStateServiceProxyInstaller, "Tarrowby.UserStateServiceProxyInstaller")

}
