/*
 * Poses and plays animation clips; the coroutines let a caller wait for a clip's end.
 */
#include "Game/Pets/Costumes/CardClips.h"

namespace Tarrowby {

void CardClips::ShowStart(ClipPlayer &player, AnimationClip *clip) {
    player.Stop();
    ClipState *state = clip ? player.AddClip(clip) : nullptr;
    if (!state)
        return;
    // The state is enabled just while the pose at time 0 is sampled.
    state->SetEnabled(true);
    state->SetTime(0);
    player.Sample();
    state->SetEnabled(false);
}

Routine CardClips::PlayToEnd(Ref<ClipPlayer> player, Ref<AnimationClip> clip) {
    if (!player || !clip)
        co_return;
    const std::string name = player->AddClip(clip.Get())->Name();
    player->Play(name);
    // The player is checked again after each frame, because it may vanish during the wait.
    while (player && player->IsPlaying(name))
        co_await NextFrame();
}

Routine CardClips::PlayToEnd(Ref<ClipPlayer> player) {
    if (!player)
        co_return;
    player->Play();
    while (player && player->IsPlaying())
        co_await NextFrame();
}

}
