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
    // Several such events may be known. Who has no particular one in mind means the one that runs, else the first; none
    // without any.
    static INewMechanicsRevealQuestModel *Current();
    // The lost level has closed the portal, which the player is to see on the map.
    static bool ShouldSkipTryAgainPopup();

    virtual bool IsPortalOpen() const = 0;
    // The player has seen it open.
    virtual bool IsPortalVisuallyOpen() const = 0;
    virtual void TryOpenPortalVisually() {}
    virtual bool PortalWasOpenOnBeginningOfTheLastLevelPlayed() const = 0;
    virtual std::string OpenPortalBehaviorKey() const = 0;
    // An open portal also drops a cake into each level.
    virtual bool FreeSuperRainbowCakeEnabled() const { return false; }
    // The wins that open the portal.
    virtual int32_t CurrentWinCount() const { return 0; }
    virtual int32_t WinRequireLevels() const { return 1; }
    // Whatever the player has done for it.
    virtual void DebugForceOpenPortal() {}
    virtual bool WillLoseProgressOnLoss() const = 0;
    virtual bool CanAutoPopProgressPopup() const = 0;

    virtual bool IsPreWarmed() const = 0;
    virtual const NewMechanicsAssets &Assets() const = 0;
    // None where it leads nowhere.
    virtual const NewMechanicsLocalizationKeys *Localization() const { return nullptr; }
    // It has no end.
    virtual bool IsEvergreen() const { return false; }
    // It also runs while the player is in a side world.
    virtual bool AllowInSideContent() const = 0;
    Signal<INewMechanicsRevealQuestModel> PortalVisualStateChanged;

protected:
    void RaisePortalVisualStateChanged() { PortalVisualStateChanged.Raise(); }
};

}
