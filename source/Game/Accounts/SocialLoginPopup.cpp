/*
 * Logs in to Facebook from a popup. A click is announced, then a ping checks the connection, and
 * only a good answer starts the login, whose outcome arrives through the handlers added in
 * OnCreated. The flag processing spans these steps, so further clicks do nothing meanwhile.
 */
#include "Game/Accounts/SocialLoginPopup.h"

#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void SocialLoginPopup::OnCreated() {
    BasePopup::OnCreated();
    Services::Event()->AddEventHandler<LoginCompleteEvent>(this, &SocialLoginPopup::OnLogin);
    Services::Event()->AddEventHandler<LoginFailureEvent>(this, &SocialLoginPopup::OnLoginFailure);
}

void SocialLoginPopup::OnConnectButtonClicked() {
    // The offer is checked first, so a refused click doesn't set processing.
    if (!IsOffered() || std::exchange(processing, true))
        return;
    SocialClickEvent click;
    click.SocialReferrer = socialReferrer;
    Services::Event()->Dispatch(click);
    ServiceRef<IConnectionService>()->Ping(Delegate(this, &SocialLoginPopup::OnPinged));
}

void SocialLoginPopup::OnPinged(bool isConnected) {
    // Without a Facebook service the player gets the same message as without a connection.
    // Otherwise processing stays set, as the login is still under way.
    if (isConnected && Services::Facebook())
        return Services::Facebook()->LoginWithReadPermissions();
    const auto message = BasicMessagePopupConfig::Trouble("network_unavailable_body");
    message->hasCloseButton = true;
    Services::Popup()->SetNextPopup(message);
    processing = false;
}

void SocialLoginPopup::Describe(TypeDescription<SocialLoginPopup> type) {
    type.Base<BasePopup>().Methods<&SocialLoginPopup::OnConnectButtonClicked>();
}
DESCRIBED_TYPE(SocialLoginPopup, "Tarrowby.SocialLoginPopup")

}
