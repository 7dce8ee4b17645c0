/*
 * Starts a clip on a list of objects with a short pause between them, and reports when the last
 * has had time to finish. Play asks ValidatePlay whether it may begin, then starts a routine that
 * holds the playing flag until the wave is over.
 */
#include "Game/UI/Motion/StaggeredLegacyAnimationController.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void StaggeredLegacyAnimationController::Play(const Config &config) {
    if (ValidatePlay())
        StartRoutine(Stagger(config));
}

bool StaggeredLegacyAnimationController::ValidatePlay() {
    if (playing && allowInterrupt)
        CancelAnimation();
    return !playing;
}

void StaggeredLegacyAnimationController::CancelAnimation() {
    StopAllRoutines();
    // A stopped routine never reaches the line that clears the flag, so it has to be cleared here.
    playing = false;
}

// Takes the config by value, because the routine outlives the call to Play that started it.
Routine StaggeredLegacyAnimationController::Stagger(Config config) {
    playing = true;
    for (const Ref<ClipPlayer> &player : config.animationComponents) {
        if (player)
            PlayOn(*player, config);
        // The last object gets the clip's full length instead of staggerTime. With three objects,
        // a staggerTime of 0.2 and a clip of 1 second, they start at about 0, 0.2 and 0.4, and the
        // loop ends at about 1.4. A null entry still takes up its pause.
        const float pause =
            &player == &config.animationComponents.back() ? config.animationClip->Length() : staggerTime;
        co_await WaitForSeconds(pause);
    }
    co_await WaitForSeconds(config.delayBeforeOnComplete);
    // Cleared before the callback, so that onComplete can start the next wave.
    playing = false;
    config.onComplete();
}

void StaggeredLegacyAnimationController::PlayOn(ClipPlayer &player, const Config &config) const {
    const Ref<AnimationClip> &clip =
        player.GetClip(config.animationClip->Name()) ? config.animationClip : config.animationAltClip;
    if (clip && config.startWithCrossfade)
        player.CrossFade(clip->Name(), crossFadeTime);
    else if (clip)
        player.Play(clip->Name());
    // Queued even if the object had neither clip to play.
    if (config.endCrossfadeClip)
        player.CrossFadeQueued(config.endCrossfadeClip->Name(), crossFadeTime);
}

void StaggeredLegacyAnimationController::Describe(TypeDescription<StaggeredLegacyAnimationController> type) {
    type.Base<Component>()
        .Fields<&StaggeredLegacyAnimationController::allowInterrupt, &StaggeredLegacyAnimationController::staggerTime,
                &StaggeredLegacyAnimationController::crossFadeTime>()
        .Methods<&StaggeredLegacyAnimationController::CancelAnimation>();
}

DESCRIBED_TYPE(StaggeredLegacyAnimationController, "Tarrowby.StaggeredLegacyAnimationController")

}
