#pragma once

#include "Engine/UI/Binding/ComponentSet.h"
#include "Engine/UI/Views/AnimatorViewParameter.h"
#include "Hostside/Animation/ClipPlayer.h"

#include <map>

namespace Norvex {

// Has a clip for each parameter, and plays it when the parameter is set. For objects that need no state machine.
class AnimationController : public ComponentBehavior {
public:
    // Plays the parameter's clip, unless it is being played already.
    void Set(const AnimatorViewParameter &parameter);

    // Returns the clip player, in which each clip is named after its AnimatorViewParameter.
    ClipPlayer &AnimationComponent();
    const std::map<const AnimatorViewParameter *, Ref<ClipState>> &States();

    // Destroys the clip player. Owners may call this earlier.
    void OnDestroyed() override;

    static void Describe(TypeDescription<AnimationController> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    struct KeyedClip {
        Ref<AnimatorViewParameter> key;
        Ref<AnimationClip> value;
        float speed = 1;
        static void Describe(TypeDescription<KeyedClip> type);
    };

    std::vector<KeyedClip> clips;
    Ref<ClipPlayer> player;
    std::map<const AnimatorViewParameter *, Ref<ClipState>> states;
    std::string currentClip;
    bool playsWhenEnabled = false;
};

}
