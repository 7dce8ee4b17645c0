#pragma once

#include "Foundation/Signal.h"
#include "Hostside/Scene/Component.h"

namespace Tarrowby {

// Raises an event when a clip of its object calls AnimEvent, as in { "call": "AnimEvent", "text": "TapToContinue" }.
class AnimationEventHelper final : public Component {
public:
    Signal<AnimationEventHelper, const std::string &> AnimationEvent;
    void AnimEvent(const std::string &evt) { AnimationEvent.Raise(evt); }

    static void Describe(TypeDescription<AnimationEventHelper> type);
};

}
