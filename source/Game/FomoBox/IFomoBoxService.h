#pragma once

#include "Foundation/Value.h"

#include <vector>

namespace Tarrowby {

class FomoBox;

// The boxes that open after some time.
class IFomoBoxService {
public:
    virtual ~IFomoBoxService() = default;
    // While the player owns a box, or can earn one.
    virtual bool Enabled() const = 0;
    // In the order of their slots.
    virtual std::vector<const FomoBox *> OwnedBoxes() const = 0;
    // The one whose time runs: else none, and -1.
    virtual const FomoBox *CurrentBox() const = 0;
    virtual int32_t CurrentBoxIndex() const = 0;
    virtual bool CanFitNewBoxInInventory() const = 0;

    // --- The box that the level which is played can earn, by breaking so many pieces in one move ---

    // None without one, and once the player owns it.
    virtual const FomoBox *PotentialBox() const = 0;
    // It is the last of those that the player owns.
    virtual bool PotentialBoxObtained() const = 0;
    virtual int32_t PotentialBoxMinBrokenPieces() const = 0;
    // The level has shown what came of it.
    virtual void OnInLevelFillShown() = 0;
    virtual bool CanShowInLevelFTUE() const = 0;
    virtual void OnInLevelFTUEStarted() = 0;
    virtual void OnInLevelFTUECompleted() = 0;
    // It went before the player has seen it all, so it is shown again.
    virtual void OnInLevelFTUEQuit() = 0;

    virtual bool CanSurfaceMainPopupPostLose() = 0;
    virtual bool CanSurfaceMainPopupPostWin() = 0;
    virtual bool CanSurfaceStartPopupInMapIdle() = 0;

    // --- Reminders, in seconds from now ---

    virtual double ChooseNotificationDelay() const = 0;
    // Asking begins its cooldown, if the answer is yes.
    virtual bool CanQueueChooseNotification() = 0;
    virtual double ReadyNotificationDelay() const = 0;
    virtual bool CanQueueReadyNotification() const = 0;

    // What analytics are told of the level that has just ended; empty if it earned no box.
    virtual Dictionary GetRoundEndTrackingData() const = 0;
};

}
