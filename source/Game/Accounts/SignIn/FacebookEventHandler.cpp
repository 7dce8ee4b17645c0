/*
 * Turns two signals of the social network service, a successful login and the end of its start-up,
 * into the same LoginCompleteEvent, so that listeners need to know only one. Initialize first
 * listens for logins, then arranges a single check for a session that is still logged in; both
 * paths end in Complete.
 */
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Bootable.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// Sends LoginCompleteEvent after each login to the social network, and at the start for one that is remembered.
class FacebookEventHandler final : public Norvex::AbstractBootableObject {
public:
    void Initialize() override {
        const auto events = Services::Event();
        events->AddEventHandler<Norvex::LoginSuccessEvent>(this, &FacebookEventHandler::OnLoginSuccess);
        // Waits a frame, until the other bootable objects listen.
        if (Services::Facebook()->Initialized())
            Services::Async()->OnNextFrame(Delegate(this, &FacebookEventHandler::OnNetworkReady));
        else
            events->OnNextDispatch<Norvex::InitializedEvent>(this, &FacebookEventHandler::OnNetworkReady);
    }

    static void Describe(TypeDescription<FacebookEventHandler> type) { type.Base<AbstractBootableObject>(); }

private:
    void OnLoginSuccess() { Complete(Norvex::IFacebookService::Constants::LOGIN_BUTTON_REFERRER); }
    void OnNetworkReady() {
        if (Services::Facebook()->LoggedIn())
            Complete("");
    }

    static void Complete(std::string_view referrer) {
        Norvex::LoginCompleteEvent complete;
        complete.SocialReferrer = referrer;
        // Asks the service at the moment of sending, not the event that led here, so the result
        // describes the session as listeners find it.
        complete.Success = Services::Facebook()->LoggedIn();
        Services::Event()->Dispatch(complete);
    }
};
DESCRIBED_TYPE(FacebookEventHandler, "Tarrowby.FacebookEventHandler")

}
