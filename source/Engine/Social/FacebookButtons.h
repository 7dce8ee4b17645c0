#pragma once

#include "Hostside/Scene/Component.h"

// Two buttons, to log in to the social network and to log out of it. Only one of them is visible at a time.
namespace Norvex {

class FacebookLoginButton final : public Component {
public:
    void LogIn();
    static void Describe(TypeDescription<FacebookLoginButton> type);

private:
    void OnStart() override;
    void OnLoginEnded(bool isLoggedIn);

    // May be null.
    Ref<SceneObject> logoutButton;
};

class FacebookLogoutButton final : public Component {
public:
    void LogOut();
    static void Describe(TypeDescription<FacebookLogoutButton> type);

private:
    void OnStart() override;
    void OnLogout();

    // May be null.
    Ref<SceneObject> loginButton;
};

}
