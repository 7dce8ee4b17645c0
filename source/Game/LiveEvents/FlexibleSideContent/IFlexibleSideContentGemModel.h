#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

namespace Tarrowby {

struct FlexibleSideContentThemeData {
    WeakReference loadingBackground;
};

// An event with a world of levels, and a look, of its own. Both loads may answer later, and with none.
class IFlexibleSideContentGemModel : public virtual Norvex::IEventModel {
public:
    // A win now reaches a reward.
    virtual bool DoesCurrentLevelHasReward() const { return false; }
    // Wins since the last reward, and as many as it takes from there to the next one.
    virtual void GetCurrentProgressToNextReward(int32_t &progress, int32_t &target) const { progress = 0, target = 1; }
    virtual void LoadThemeData(Delegate<void(const FlexibleSideContentThemeData *)> onComplete) = 0;
    virtual void LoadThemeAsset(const WeakReference &reference, const Type &type,
                                Delegate<void(Object *)> onComplete) = 0;
};

// A component that shows the event's picture.
class IFlexibleSideContentMainIcon {
public:
    virtual ~IFlexibleSideContentMainIcon() = default;
    virtual void BindModel(IFlexibleSideContentGemModel &model) = 0;
};

}
