#pragma once

#include <memory>

namespace Norvex {
class IRewardSource;
}

// Interfaces of events that want popups for certain moments. The flow that shows such a popup notes this in the event,
// as with SetCanShowFinalPopup, so that the popup doesn't come again.
namespace Tarrowby {

// An event that SharedEventPopup can start and claim, so it needs no popup class of its own.
class ISharedPopupEvent {
public:
    virtual ~ISharedPopupEvent() = default;
    // Called when the player has agreed to begin.
    virtual void StartFromPopup() = 0;
    // Pays what waits to be claimed, and returns the source of the rewards; null if there are none.
    virtual std::shared_ptr<Norvex::IRewardSource> ClaimFromPopup() = 0;
    virtual void PopupShown() = 0;
};

// An event with a popup on the map that tells how it has ended.
class IFinalPopup {
public:
    virtual ~IFinalPopup() = default;
    virtual bool CanShowFinalPopup() const = 0;
    virtual void SetCanShowFinalPopup(bool can) = 0;
};

// An event with a further popup, which is shown after its rewards.
class IAfterRewardsPopup {
public:
    virtual ~IAfterRewardsPopup() = default;
    virtual bool CanShowAfterRewardsPopup() const = 0;
    virtual void SetCanShowAfterRewardsPopup(bool can) = 0;
};

// An event that introduces itself once.
class IActivationEventModel {
public:
    virtual ~IActivationEventModel() = default;
    virtual bool HasShownActivationUi() const = 0;
    virtual void SetHasShownActivationUi(bool has) = 0;
};

}
