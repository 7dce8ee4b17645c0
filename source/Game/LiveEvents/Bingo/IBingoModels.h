#pragma once

#include "Game/EventKit/IEventTraits.h"

#include "Engine/LiveEvents/EventLayers.h"

namespace Tarrowby {

class IBingoChallengeQuestModel : public virtual Norvex::IQuestModel, public ICanShowProgress {
public:
    virtual bool OptedIn() const = 0;
    // The balls that a win at the present attempt brings, and the most that there can be.
    virtual int32_t BallsEarnedOnWin() const = 0;
    virtual int32_t BallsCap() const = 0;
    // Those that have been drawn, those that wait, and those that waited when the level began.
    virtual int32_t BallsOnBoard() const = 0;
    virtual int32_t BallsInventory() const = 0;
    virtual int32_t PreLevelBallCount() const = 0;
};

class IBingoV2GemModel : public virtual Norvex::IEventModel, public virtual Norvex::IPlayerFacingStateProvider {
public:
    virtual bool IsStartPopupDue() const = 0;
    virtual bool EndAutoPopDisabled() const = 0;
    virtual bool HasInteractions() const = 0;
    virtual int32_t CoinPayout() const = 0;
    virtual int32_t SpinsPerWinFirstAttempt() const { return 0; }

    // --- For the notices of its badge ---

    // It is over, and there is still something to play.
    virtual bool CanShowLastChanceSlider() const { return false; }
    virtual void SetLastChanceSliderShown(bool) {}
    // There are balls, and some levels have passed since the player was last told.
    virtual bool CanShowDrawNowSlider() const { return false; }
    virtual void ResetDrawNowSliderLevelCount() {}
};

}
