#pragma once

#include <memory>

namespace Norvex {
class IRewardSource;
}

// What events may be that have popups for certain moments. Whoever queues such a popup takes the wish back.
namespace Tarrowby {

// A popup without a class of its own (Popups/SharedEventPopup.h) can lead through the whole event.
class ISharedPopupEvent {
public:
    virtual ~ISharedPopupEvent() = default;
    // The player has said yes to it.
    virtual void StartFromPopup() = 0;
    // Pays what waits to be claimed, and answers as what it was granted; none for nothing.
    virtual std::shared_ptr<Norvex::IRewardSource> ClaimFromPopup() = 0;
    virtual void PopupShown() = 0;
};

// How it has ended, on the map.
class IFinalPopup {
public:
    virtual ~IFinalPopup() = default;
    virtual bool CanShowFinalPopup() const = 0;
    virtual void SetCanShowFinalPopup(bool can) = 0;
};

// Something more once the rewards have been shown.
class IAfterRewardsPopup {
public:
    virtual ~IAfterRewardsPopup() = default;
    virtual bool CanShowAfterRewardsPopup() const = 0;
    virtual void SetCanShowAfterRewardsPopup(bool can) = 0;
};

// It introduces itself once.
class IActivationEventModel {
public:
    virtual ~IActivationEventModel() = default;
    virtual bool HasShownActivationUi() const = 0;
    virtual void SetHasShownActivationUi(bool has) = 0;
};

}
