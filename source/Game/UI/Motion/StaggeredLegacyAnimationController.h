#pragma once

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

// Plays an animation clip on one object after another, like a wave.
class StaggeredLegacyAnimationController final : public Component {
public:
    struct Config {
        Ref<AnimationClip> animationClip;
        std::vector<Ref<ClipPlayer>> animationComponents;
        // In seconds, after the last object has played its clip.
        float delayBeforeOnComplete = 0;
        // Played by objects whose ClipPlayer doesn't have animationClip.
        Ref<AnimationClip> animationAltClip;
        bool startWithCrossfade = false;
        // If set, each object crossfades into this clip at the end.
        Ref<AnimationClip> endCrossfadeClip;
        Action onComplete;
    };

    // If false, Play is ignored while a wave is running.
    bool allowInterrupt = false;

    void Play(const Config &config);
    // Returns whether a wave may begin. Ends a running wave first, if allowInterrupt is true.
    bool ValidatePlay();
    // Ends the wave without calling onComplete.
    void CancelAnimation();

    static void Describe(TypeDescription<StaggeredLegacyAnimationController> type);

protected:
    void OnDisabled() override { CancelAnimation(); }

private:
    Routine Stagger(Config config);
    void PlayOn(ClipPlayer &player, const Config &config) const;

    // In seconds.
    float staggerTime = 0.2f;
    float crossFadeTime = 0.2f;

    bool playing = false;
};

}
