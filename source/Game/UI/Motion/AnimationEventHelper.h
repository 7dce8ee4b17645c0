#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Passes on what the clips of its object call out: { "call": "AnimEvent", "text": "TapToContinue" }.
class AnimationEventHelper final : public Component {
public:
    Signal<AnimationEventHelper, const std::string &> AnimationEvent;
    void AnimEvent(const std::string &evt) { AnimationEvent.Raise(evt); }

    static void Describe(TypeDescription<AnimationEventHelper> type);
};

}
