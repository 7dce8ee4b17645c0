#pragma once

#include "Foundation/Value.h"

#include <vector>

namespace Tarrowby {

class FomoBox;

// The boxes that open after some time.
class IFomoBoxService {
public:
    virtual ~IFomoBoxService() = default;
    // Whether the player owns a box, or can earn one.
    virtual bool Enabled() const = 0;
    // The player's boxes, in the order of their slots.
    virtual std::vector<const FomoBox *> OwnedBoxes() const = 0;
    // The box whose timer runs; null and -1 if there is none.
    virtual const FomoBox *CurrentBox() const = 0;
    virtual int32_t CurrentBoxIndex() const = 0;
    virtual bool CanFitNewBoxInInventory() const = 0;

    // --- The box that the current level can earn, by breaking enough pieces in one move ---

    // Null if the level has no box to earn, and once the player owns it.
    virtual const FomoBox *PotentialBox() const = 0;
    // Whether the player already owns the box. It is then the last of OwnedBoxes().
    virtual bool PotentialBoxObtained() const = 0;
    virtual int32_t PotentialBoxMinBrokenPieces() const = 0;
    // Called when the meter has shown how many pieces a move has broken, and is hidden again.
    virtual void OnInLevelFillShown() = 0;
    virtual bool CanShowInLevelFTUE() const = 0;
    virtual void OnInLevelFTUEStarted() = 0;
    virtual void OnInLevelFTUECompleted() = 0;
    // Called if the player hasn't seen all of the guide, so that it is shown again.
    virtual void OnInLevelFTUEQuit() = 0;

    virtual bool CanSurfaceMainPopupPostLose() = 0;
    virtual bool CanSurfaceMainPopupPostWin() = 0;
    virtual bool CanSurfaceStartPopupInMapIdle() = 0;

    // --- Reminders, in seconds from now ---

    virtual double ChooseNotificationDelay() const = 0;
    // Whether the reminder may be queued. If so, its cooldown starts.
    virtual bool CanQueueChooseNotification() = 0;
    virtual double ReadyNotificationDelay() const = 0;
    virtual bool CanQueueReadyNotification() const = 0;

    // What analytics are told of the level that has just ended; empty if it earned no box.
    virtual Dictionary GetRoundEndTrackingData() const = 0;
};

}
