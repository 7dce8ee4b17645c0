#include "Game/Accounts/FacebookSessionExpiredPopup.h"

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

void FacebookSessionExpiredPopup::OnCreated() {
    BasePopup::OnCreated();
    Services::Event()->AddEventHandler<LoginCompleteEvent>(this, &FacebookSessionExpiredPopup::OnLogin);
    Services::Event()->AddEventHandler<LoginFailureEvent>(this, &FacebookSessionExpiredPopup::OnLoginFailure);
}

void FacebookSessionExpiredPopup::OnConnectButtonClicked() {
    if (std::exchange(processing, true))
        return;
    SocialClickEvent click;
    click.SocialReferrer = SocialClickRef;
    Services::Event()->Dispatch(click);
    ServiceRef<IConnectionService>()->Ping(Delegate(this, &FacebookSessionExpiredPopup::OnPinged));
}

void FacebookSessionExpiredPopup::OnPinged(bool isConnected) {
    if (isConnected && Services::Facebook())
        return Services::Facebook()->LoginWithReadPermissions();
    const auto message = BasicMessagePopupConfig::Trouble("network_unavailable_body");
    message->hasCloseButton = true;
    Services::Popup()->SetNextPopup(message);
    processing = false;
}

void FacebookSessionExpiredPopup::Describe(TypeDescription<FacebookSessionExpiredPopup> type) {
    type.Base<BasePopup>().Method<&FacebookSessionExpiredPopup::OnConnectButtonClicked>("OnConnectButtonClicked");
}
DESCRIBED_TYPE(FacebookSessionExpiredPopup, "Tarrowby.FacebookSessionExpiredPopup")

}
