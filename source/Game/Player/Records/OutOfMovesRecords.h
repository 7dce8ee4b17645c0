#pragma once

#include "Game/Player/StateComponent.h"

// How the player has answered when moves or coins ran out.
namespace Tarrowby {

// The player's answers to the popup that sells more moves. The backend is told of every change at once.
class DesperateBuyStats final : public StateComponent {
public:
    // If the app ended with the popup open, that counts as ignoring it.
    DesperateBuyStats() : StateComponent("desperateBuyStats") {
        if (!IncrementIgnoresScheduled())
            return;
        SetLifetimeDBIgnores(LifetimeDBIgnores() + 1);
        SetIncrementIgnoresScheduled(false);
    }

    // How often the popup was closed without buying. Negative numbers are ignored.
    STORED_GETTER(LifetimeDBIgnores, "lifetimeDBIgnores", int32_t, 0, WriteBack);
    void SetLifetimeDBIgnores(int32_t value) const {
        if (value < 0)
            return;
        Set("lifetimeDBIgnores", value);
        SendState();
    }
    // Whether the popup is open, so that closing it would count as ignoring it.
    STORED_AND_SENT(IncrementIgnoresScheduled, "incrementIgnoresScheduled", bool, false, WriteBack);
    STORED_AND_SENT(HasPurchasedDB, "hasPurchasedDB", bool, false, WriteBack);
};

// The player's answers to the popup that sells coins, for each context in which it can be forced upon him.
class OutOfCoinsUserData final : public StateComponent {
public:
    // The times at which the player last bought from the popup that sells coins, closed it without buying, and left the
    // game with it open. In milliseconds of the local clock.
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
