#pragma once

#include "Game/Configuration/Economy/FomoBox.h"
#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// The timed boxes that the player owns. An index of -1 is none; times are Unix seconds.
class FomoBoxData final : public StateComponent {
public:
    FomoBoxData() : StateComponent("fomoBox") {}
    void Initialize() override { RefreshCachedOwnedBoxesFromState(); }
    void UpdateStateDictionary(const Dictionary &state) override;

    // The boxes in the order in which the player got them. Changes to this list only count after SetOwnedBoxes, which
    // stores it and has it read anew.
    std::vector<FomoBox> &OwnedBoxes();
    void SetOwnedBoxes(const std::vector<FomoBox> &boxes);
    void RefreshCachedOwnedBoxesFromState();
    STORED_KEY(LifetimeOwnedBoxes, "lifetimeOwnedBoxes", int32_t, 0, LeaveMissing);
    STORED_KEY(LastObtainedBoxLevel, "lastObtainedBoxLevel", int32_t, 0, LeaveMissing);

    // The box whose timer runs.
    STORED_KEY(CurrentBoxIndex, "currentBoxIndex", int32_t, -1, LeaveMissing);
    STORED_KEY(CurrentBoxStartedAt, "currentBoxStartedAt", int64_t, 0, LeaveMissing);
    STORED_KEY(CurrentBoxEndTracked, "currentBoxEndTracked", bool, false, LeaveMissing);

    // The number of levels in a row that earned a box or, as a negative number, of those that did not.
    STORED_KEY(CurrentBoxStreak, "currentBoxStreak", int32_t, 0, LeaveMissing);
    // The streak when the level began. Not stored.
    int32_t PreviousBoxStreak = 0;

    STORED_KEY(FtueBoxIndex, "ftueBoxIndex", int32_t, -1, LeaveMissing);
    STORED_KEY(StartPopupSeen, "startPopupSeen", bool, false, LeaveMissing);
    STORED_KEY(ChooseNotificationLastShownTs, "chooseNotificationLastShownTs", int64_t, 0, LeaveMissing);

private:
    std::vector<FomoBox> cachedOwnedBoxes;
    bool isCacheStale = true;
};

}
