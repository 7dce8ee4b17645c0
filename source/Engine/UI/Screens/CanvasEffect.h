#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"

namespace Norvex {

// A short show over the whole screen, such as a cheer: it plays the clip of the player beside it once and is gone.
class CanvasEffect : public CoreBehaviour {
public:
    virtual void SetType(int32_t type) { effectType = type; }
    // Derived effects may do something for each of the times.
    virtual Routine Play(Action onEffectComplete, int32_t loopTimes);

    static void Describe(TypeDescription<CanvasEffect> type);

protected:
    int32_t EffectType() const { return effectType; }
    // The effect stays until this holds, also when its clip is over.
    virtual bool ProcessingComplete() const { return true; }
    // Waits for whatever plays now and for the above, then reports its end and goes.
    Routine PlayToEnd(Action onEffectComplete);

private:
    int32_t effectType = 0;
};

}
