#pragma once

#include "Hostside/Scene/Component.h"

// A pair of buttons of which one is shown: to log in to the social network, and to log out of it.
namespace Norvex {

class FacebookLoginButton final : public Component {
public:
    void LogIn();
    static void Describe(TypeDescription<FacebookLoginButton> type);

private:
    void OnStart() override;
    void OnLoginEnded(bool isLoggedIn);

    // May be none.
    Ref<SceneObject> logoutButton;
};

class FacebookLogoutButton final : public Component {
public:
    void LogOut();
    static void Describe(TypeDescription<FacebookLogoutButton> type);

private:
    void OnStart() override;
    void OnLogout();

    // May be none.
    Ref<SceneObject> loginButton;
};

}
