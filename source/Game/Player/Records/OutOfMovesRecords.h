#pragma once

#include "Game/Player/StateComponent.h"

// How the player has answered when moves or coins ran out.
namespace Tarrowby {

// Of the popup that sells more moves. The backend is told of every change at once.
class DesperateBuyStats final : public StateComponent {
public:
    // Who ended the game with the popup open has ignored it.
    DesperateBuyStats() : StateComponent("desperateBuyStats") {
        if (!IncrementIgnoresScheduled())
            return;
        SetLifetimeDBIgnores(LifetimeDBIgnores() + 1);
        SetIncrementIgnoresScheduled(false);
    }

    // How often it was closed without buying. A negative number is not taken.
    STORED_GETTER(LifetimeDBIgnores, "lifetimeDBIgnores", int32_t, 0, WriteBack);
    void SetLifetimeDBIgnores(int32_t value) const {
        if (value < 0)
            return;
        Set("lifetimeDBIgnores", value);
        SendState();
    }
    // It is open.
    STORED_AND_SENT(IncrementIgnoresScheduled, "incrementIgnoresScheduled", bool, false, WriteBack);
    STORED_AND_SENT(HasPurchasedDB, "hasPurchasedDB", bool, false, WriteBack);
};

// Of the popup that sells coins, for each context in which it can be forced upon the player.
class OutOfCoinsUserData final : public StateComponent {
public:
    // When the player last bought, closed it, and left the game with it open: in milliseconds of the local clock.
    class ForcePopupEntry : public Norvex::IStateWrapper {
    public:
        using IStateWrapper::IStateWrapper;

        STORED_KEY(CooldownPurchaseTs, "cpts", int64_t, 0, WriteBack);
        STORED_KEY(CooldownXTs, "cxts", int64_t, 0, WriteBack);
        STORED_KEY(CooldownQuitTs, "cqts", int64_t, 0, WriteBack);
    };

    OutOfCoinsUserData() : StateComponent("outOfCoinsUserData") {}

    ForcePopupEntry GetOutOfCoinsForcePopupEntry(const std::string &context) const {
        return ForcePopupEntry(dict, context);
    }
};

}
