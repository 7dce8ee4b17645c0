#pragma once

#include "Engine/UI/Binding/CoreBehaviour.h"

namespace Norvex {

// A short effect over the whole screen, such as a cheer: plays the animation clip on its object once, then destroys
// itself.
class CanvasEffect : public CoreBehaviour {
public:
    virtual void SetType(int32_t type) { effectType = type; }
    // Only subclasses use loopTimes.
    virtual Routine Play(Action onEffectComplete, int32_t loopTimes);

    static void Describe(TypeDescription<CanvasEffect> type);

protected:
    int32_t EffectType() const { return effectType; }
    // The effect stays until this returns true, even if its clip has ended.
    virtual bool ProcessingComplete() const { return true; }
    // Waits for the clip and for ProcessingComplete, then calls back and destroys the effect.
    Routine PlayToEnd(Action onEffectComplete);

private:
    int32_t effectType = 0;
};

}
