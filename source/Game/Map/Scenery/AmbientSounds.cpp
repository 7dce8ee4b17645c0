/*
 * Fades and plays the sounds of a place as its components are enabled and disabled. Volume fades
 * run through the FadeVolume routine, which FadeSound starts by way of Replace, with one slot for
 * its own loop and one for the music. Clip data is loaded when a component is enabled, and a
 * fade-out stops its source before it unloads the clip. PlayRandomSound runs an endless routine
 * that waits, then plays one random clip. The sound settings are read when a sound or fade is
 * about to start, not while it runs.
 */
#include "Game/Map/Scenery/AmbientSounds.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Foundation/Math.h"
#include "Foundation/Random.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

static bool WantsSounds() { return Norvex::Services::Sound()->SoundOn(); }
static bool WantsSoundsAndMusic() { return WantsSounds() && Norvex::Services::Sound()->MusicOn(); }

// Moves the volume in a straight line over the duration, one step a frame. From 0 to 0.8 in 2
// seconds, the volume is 0.2 after half a second. A duration of 0 skips the loop and sets the
// target at once.
static Routine FadeVolume(Ref<AudioSource> source, float duration, float from, float to) {
    // The source is tested again in each pass, since it can disappear while the routine waits for
    // the next frame.
    for (float elapsed = 0; source && elapsed < duration;) {
        elapsed += FrameTime::Delta();
        source->SetVolume(Math::Lerp(from, to, elapsed / duration));
        co_await NextFrame();
    }
    // Sets the exact target, because the last step usually overshoots the duration a little.
    if (source)
        source->SetVolume(to);
}

void AudioSourceExt::LoadAudioClip(const AudioSource *audioSource) {
    if (audioSource && audioSource->Clip())
        audioSource->Clip()->LoadAudioData();
}

void AudioSourceExt::UnloadAudioClip(const AudioSource *audioSource) {
    if (audioSource && audioSource->Clip())
        audioSource->Clip()->UnloadAudioData();
}

// --- Fading ---

void FadeSound::OnEnabled() {
    // Fading the music takes precedence: with both flags set, the own loop is not faded in here,
    // only started silently by FadeOutBGMAudio.
    if (fadeBGMOnEnable) {
        const SceneObject *music = SceneObject::Find("Music");
        BGMAudioSource = music ? music->GetComponent<AudioSource>() : nullptr;
        AudioSourceExt::LoadAudioClip(BGMAudioSource.Get());
        FadeOutBGMAudio(BGMAudioSource.Get());
    } else if (fadeOnEnable) {
        AudioSourceExt::LoadAudioClip(audioSource.Get());
        FadeInAudio();
    }
}

void FadeSound::OnDisabled() {
    // If the whole object was hidden, and not just this component disabled, no fade is started:
    // the own clip is unloaded at once and the music volume is left alone.
    const bool canFade = Host()->IsActiveInHierarchy();
    if (fadeOnEnable && canFade)
        FadeOutAudio();
    else
        AudioSourceExt::UnloadAudioClip(audioSource.Get());
    if (fadeBGMOnEnable && canFade)
        FadeInBGMAudio(BGMAudioSource.Get());
}

void FadeSound::FadeInAudio() {
    if (!WantsSounds())
        return;
    StartSilently();
    // The fade begins at 0, the volume StartSilently has just set, so the loop comes in without a
    // jump.
    Replace(ownFade, FadeVolume(audioSource, fadeInDuration, 0, fadeInTargetVolume));
}

void FadeSound::FadeOutAudio() {
    if (WantsSounds() && audioSource)
        Replace(ownFade, FadeOutAndStop());
}

// The order matters: the clip's data has to stay until the source has stopped. Fading from the
// current volume lets this take over from a fade-in that was cut short.
Routine FadeSound::FadeOutAndStop() {
    co_await FadeVolume(audioSource, fadeOutDuration, audioSource->Volume(), fadeOutTargetVolume);
    // The source may have gone during the fade, so it is tested again.
    if (audioSource)
        audioSource->Stop();
    AudioSourceExt::UnloadAudioClip(audioSource.Get());
}

void FadeSound::FadeOutBGMAudio(AudioSource *music) {
    // With either setting off, the own loop isn't started either.
    if (!WantsSoundsAndMusic())
        return;
    StartSilently();
    AudioSourceExt::LoadAudioClip(music);
    // Starts from the default volume, whatever the music's volume is now; FadeInBGMAudio starts
    // from the current one instead.
    Replace(musicFade,
            FadeVolume(music, fadeOutBGMDuration, Norvex::SoundService::DEFAULT_SOUND_VOLUME, fadeOutBGMTargetVolume));
}

void FadeSound::FadeInBGMAudio(AudioSource *music) {
    if (WantsSoundsAndMusic() && music)
        Replace(musicFade, FadeVolume(music, fadeInBGMDuration, music->Volume(), fadeInBGMTargetVolume));
}

void FadeSound::StartSilently() {
    if (!audioSource)
        return;
    // The volume is set before Play, so that nothing is heard at the start.
    audioSource->SetVolume(0);
    audioSource->Play();
}

// Stops the running fade first: a fade-out that went on would stop the sound that has just been faded in.
void FadeSound::Replace(Routine &running, const Routine &fade) {
    // running refers to ownFade or musicFade, so a new fade replaces only its own kind, and loop
    // and music can fade at the same time.
    running.Stop();
    running = fade;
    StartRoutine(fade);
}

// --- Playing ---

void PlayAudioSourceOnEnable::OnEnabled() {
    // Loads the clip even if sounds are switched off; OnDisabled unloads it in either case.
    AudioSourceExt::LoadAudioClip(audioSource.Get());
    if (audioSource && WantsSounds())
        audioSource->Play();
}

void PlayAudioSourceOnEnable::OnDisabled() {
    if (audioSource && audioSource->IsPlaying())
        audioSource->Stop();
    AudioSourceExt::UnloadAudioClip(audioSource.Get());
}

void PlayRandomSound::OnEnabled() {
    for (const Ref<AudioClip> &clip : audioClips) {
        if (clip)
            clip->LoadAudioData();
    }
    StartRandomSounds();
}

void PlayRandomSound::OnDisabled() {
    routine.Stop();
    UnloadClips();
}

void PlayRandomSound::StartRandomSounds() {
    if (!WantsSounds())
        return;
    // Ends a routine that is already running, so a second call restarts the delay instead of
    // doubling the sounds.
    routine.Stop();
    routine = PlayNowAndThen();
    StartRoutine(routine);
}

void PlayRandomSound::StopRandomSounds() {
    if (!routine)
        return;
    // Clears the member while stopping the routine, so that a repeated call returns at the test
    // above.
    std::exchange(routine, nullptr).Stop();
    if (audioSource)
        audioSource->Stop();
    UnloadClips();
}

Routine PlayRandomSound::PlayNowAndThen() {
    for (;;) {
        // A new delay is drawn for each round, so the sounds don't fall into a steady rhythm.
        co_await WaitForSeconds(SharedRandom().NextFloat(minDelayUntilNext, maxDelayUntilNext));
        PlayRandomSoundOneShot();
    }
}

void PlayRandomSound::PlayRandomSoundOneShot() {
    if (!audioSource || audioClips.empty())
        return;
    RandomGenerator &random = SharedRandom();
    // The size is the upper bound of the draw, so an empty list has to be turned away above.
    AudioClip *clip = audioClips[random.NextInt(0, int32_t(audioClips.size()))].Get();
    audioSource->SetClip(clip);
    audioSource->SetVolume(random.NextFloat(minVolume, maxVolume));
    audioSource->SetPitch(random.NextFloat(minPitch, maxPitch));
    // A drawn volume of 0.5 is thus heard at 0.5 * 0.5 = 0.25.
    audioSource->PlayOneShot(clip, audioSource->Volume());
}

void PlayRandomSound::UnloadClips() {
    for (const Ref<AudioClip> &clip : audioClips) {
        if (clip)
            clip->UnloadAudioData();
    }
}

void FadeSound::Describe(TypeDescription<FadeSound> type) {
    // BGMAudioSource is not listed, since OnEnabled looks it up by name each time it fades the
    // music.
    type.Base<Component>()
        .Fields<&FadeSound::fadeOnEnable, &FadeSound::audioSource, &FadeSound::fadeInTargetVolume,
                &FadeSound::fadeOutTargetVolume, &FadeSound::fadeInDuration, &FadeSound::fadeOutDuration,
                &FadeSound::fadeBGMOnEnable, &FadeSound::fadeInBGMTargetVolume, &FadeSound::fadeOutBGMTargetVolume,
                &FadeSound::fadeInBGMDuration, &FadeSound::fadeOutBGMDuration>()
        .Methods<&FadeSound::FadeInAudio, &FadeSound::FadeOutAudio>();
}

void PlayAudioSourceOnEnable::Describe(TypeDescription<PlayAudioSourceOnEnable> type) {
    type.Base<Component>().Fields<&PlayAudioSourceOnEnable::audioSource>();
}

void PlayRandomSound::Describe(TypeDescription<PlayRandomSound> type) {
    type.Base<Component>()
        .Fields<&PlayRandomSound::audioSource, &PlayRandomSound::audioClips, &PlayRandomSound::playOnEnable,
                &PlayRandomSound::minDelayUntilNext, &PlayRandomSound::maxDelayUntilNext, &PlayRandomSound::minVolume,
                &PlayRandomSound::maxVolume, &PlayRandomSound::minPitch, &PlayRandomSound::maxPitch>()
        .Methods<&PlayRandomSound::StartRandomSounds, &PlayRandomSound::StopRandomSounds,
                 &PlayRandomSound::PlayRandomSoundOneShot>();
}

DESCRIBED_TYPE(FadeSound, "Tarrowby.FadeSound")
DESCRIBED_TYPE(PlayAudioSourceOnEnable, "Tarrowby.PlayAudioSourceOnEnable")
DESCRIBED_TYPE(PlayRandomSound, "Tarrowby.PlayRandomSound")

}
