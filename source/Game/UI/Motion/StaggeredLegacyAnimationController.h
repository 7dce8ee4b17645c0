#pragma once

#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

// Plays a clip on one player after another, like a wave.
class StaggeredLegacyAnimationController final : public Component {
public:
    struct Config {
        Ref<AnimationClip> animationClip;
        std::vector<Ref<ClipPlayer>> animationComponents;
        // Seconds after the last one has played.
        float delayBeforeOnComplete = 0;
        // For players that don't have the first one.
        Ref<AnimationClip> animationAltClip;
        bool startWithCrossfade = false;
        // Each goes over into it at its end.
        Ref<AnimationClip> endCrossfadeClip;
        Action onComplete;
    };

    // Otherwise a second wave is passed over while one runs.
    bool allowInterrupt = false;

    void Play(const Config &config);
    // Whether a wave may begin; one that may be interrupted ends here.
    bool ValidatePlay();
    // Without a call.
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
