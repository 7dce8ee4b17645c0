#pragma once

#include "Foundation/Signal.h"

// The steps of the launch that belong to accounts: asking for the age, restoring progress and signing in.
namespace Tarrowby {

// Asks a new player for the age.
class IAgeGatePrompt {
public:
    virtual ~IAgeGatePrompt() = default;
    // Whether it is known by now if the player has to be asked.
    virtual bool IsShowAgeGateCheckDone() const = 0;
    virtual bool Active() const = 0;
    virtual void ShowPopup() = 0;
    virtual bool IsShowing() const = 0;
    // Whether the player was asked for his age in this launch.
    virtual bool DidShowAgeGate() const = 0;
    // Whether the launch should wait to learn if the privacy policy has changed. If not, the player is asked to accept
    // a changed one at a later launch.
    virtual bool IsPrivacyPolicyWorthWaitingFor() const = 0;
};

// Signs in with the phone's own game platform.
class IAuthDeviceSocialLoginHelper {
public:
    virtual ~IAuthDeviceSocialLoginHelper() = default;
    virtual bool IsActive() const = 0;
    virtual void TrySocialLogin(Action onComplete = {}) = 0;
    virtual void TryAuthenticateCrossPlay() = 0;
};

// Offers a player on a new device to get the progress back.
class IRestoreProgressPrompt {
public:
    virtual ~IRestoreProgressPrompt() = default;
    virtual bool Active() const = 0;
    virtual void ShowPopup() = 0;
    virtual bool IsShowing() const = 0;
};

}
