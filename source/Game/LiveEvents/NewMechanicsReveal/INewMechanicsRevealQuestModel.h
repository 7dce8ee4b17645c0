#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

struct NewMechanicsAssets;
struct NewMechanicsLocalizationKeys;

// The event in which won levels open a portal, and the levels behind it are played in another way until one is lost. It
// is active only once its assets have been loaded.
class INewMechanicsRevealQuestModel : public virtual Norvex::IEventModel {
public:
    // Several such events may be known. Returns the one that runs, else the first, or null.
    static INewMechanicsRevealQuestModel *Current();
    // Whether to skip the popup that offers another try after a lost level. True if the loss has closed the portal,
    // since the player should then see this on the map.
    static bool ShouldSkipTryAgainPopup();

    virtual bool IsPortalOpen() const = 0;
    // Whether the player has seen the portal open.
    virtual bool IsPortalVisuallyOpen() const = 0;
    virtual void TryOpenPortalVisually() {}
    virtual bool PortalWasOpenOnBeginningOfTheLastLevelPlayed() const = 0;
    virtual std::string OpenPortalBehaviorKey() const = 0;
    // Whether an open portal also drops a cake into each level.
    virtual bool FreeSuperRainbowCakeEnabled() const { return false; }
    // The number of wins so far, and the number that opens the portal.
    virtual int32_t CurrentWinCount() const { return 0; }
    virtual int32_t WinRequireLevels() const { return 1; }
    // Opens the portal, whatever the player has done for it.
    virtual void DebugForceOpenPortal() {}
    virtual bool WillLoseProgressOnLoss() const = 0;
    virtual bool CanAutoPopProgressPopup() const = 0;

    virtual bool IsPreWarmed() const = 0;
    virtual const NewMechanicsAssets &Assets() const = 0;
    // The translation keys of the event's texts. Null if OpenPortalBehaviorKey names no valid behaviour.
    virtual const NewMechanicsLocalizationKeys *Localization() const { return nullptr; }
    // Whether the event has no end.
    virtual bool IsEvergreen() const { return false; }
    // Whether the event also runs while the player is in a side world.
    virtual bool AllowInSideContent() const = 0;
    Signal<INewMechanicsRevealQuestModel> PortalVisualStateChanged;

protected:
    void RaisePortalVisualStateChanged() { PortalVisualStateChanged.Raise(); }
};

}
