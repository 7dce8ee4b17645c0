#pragma once

#include "Game/LiveEvents/Gem/IGemModel.h"

namespace Tarrowby {

class ILeaderboardEventGemPvpModel : public virtual Norvex::IEventModel {
public:
    virtual bool IsForceClaimActive() const = 0;
    // The flag "startPopupSeen" of its state.
    virtual bool StartPopupSeen() const = 0;
    virtual int64_t CurrentScore() const = 0;
    virtual bool BlockStartPopupAfterScore() const = 0;
    virtual bool PrerequisiteScoreComplete() const = 0;
};

class ILeaderboardMultiplierGemPvpModel : public virtual IGemModel {
public:
    // May be none.
    virtual DataAsset *TryGetLeaderboardProgressCoordinatorComponent() const = 0;
};

class IBattleLeaderboardGemModel : public virtual Norvex::IEventModel {
public:
    virtual bool FirstStartPopupSeen() const = 0;
    virtual bool IsLastStep() const = 0;
    virtual bool FinalStartPopupSeen() const = 0;
    virtual bool Eliminated() const = 0;
};

}
