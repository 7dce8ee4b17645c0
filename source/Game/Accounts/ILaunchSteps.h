#pragma once

#include "Foundation/Signal.h"

// What accounts have to ask or do while the game is launched.
namespace Tarrowby {

// Asks a new player for the age.
class IAgeGatePrompt {
public:
    virtual ~IAgeGatePrompt() = default;
    // It knows by now whether it has to ask.
    virtual bool IsShowAgeGateCheckDone() const = 0;
    virtual bool Active() const = 0;
    virtual void ShowPopup() = 0;
    virtual bool IsShowing() const = 0;
    // In this launch.
    virtual bool DidShowAgeGate() const = 0;
    // False while the backend has not been heard in this launch, and no change of the policy is known.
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
