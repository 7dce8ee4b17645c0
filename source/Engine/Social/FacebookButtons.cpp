/*
 * Shows the login or the logout button to match the login state, and swaps them when it changes.
 * Each button blocks further clicks while its request runs, and the callback at the end unblocks
 * it and switches the other button, if one is set.
 */
#include "Engine/Social/FacebookButtons.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Services.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/SceneObject.h"

namespace Norvex {

// Without a Facebook service this button hides, and so does the logout button.
void FacebookLoginButton::OnStart() { Host()->SetActive(Services::Facebook() && !Services::Facebook()->LoggedIn()); }

void FacebookLoginButton::LogIn() {
    GetComponent<Button>()->SetInteractable(false);
    Services::Facebook()->LoginWithReadPermissions(Delegate(this, &FacebookLoginButton::OnLoginEnded));
}

// After a login that didn't succeed, isLoggedIn is false: this button stays visible and can be
// clicked again.
void FacebookLoginButton::OnLoginEnded(bool isLoggedIn) {
    GetComponent<Button>()->SetInteractable(true);
    Host()->SetActive(!isLoggedIn);
    if (logoutButton)
        logoutButton->SetActive(isLoggedIn);
}

void FacebookLoginButton::Describe(TypeDescription<FacebookLoginButton> type) {
    type.Base<Component>()
        .Field<&FacebookLoginButton::logoutButton>("logoutButton")
        .Methods<&FacebookLoginButton::LogIn>();
}
DESCRIBED_TYPE(FacebookLoginButton, "Norvex.FacebookLoginButton")

void FacebookLogoutButton::OnStart() { Host()->SetActive(Services::Facebook() && Services::Facebook()->LoggedIn()); }

void FacebookLogoutButton::LogOut() {
    GetComponent<Button>()->SetInteractable(false);
    // Registered before the call to LogOut, so the event is caught even if it is dispatched during
    // that call.
    Services::Event()->OnNextDispatch<LogoutEvent>(this, &FacebookLogoutButton::OnLogout);
    Services::Facebook()->LogOut();
}

void FacebookLogoutButton::OnLogout() {
    GetComponent<Button>()->SetInteractable(true);
    Host()->SetActive(false);
    if (loginButton)
        loginButton->SetActive(true);
}

void FacebookLogoutButton::Describe(TypeDescription<FacebookLogoutButton> type) {
    type.Base<Component>()
        .Field<&FacebookLogoutButton::loginButton>("loginButton")
        .Methods<&FacebookLogoutButton::LogOut>();
}
DESCRIBED_TYPE(FacebookLogoutButton, "Norvex.FacebookLogoutButton")

}
