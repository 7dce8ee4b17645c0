#pragma once

#include "Hostside/Sound/AudioSource.h"

// The sounds of a place, for scenes and popups. They start only while the player wants sounds, and hold the data of
// their clips only while they need them.
namespace Tarrowby {

// Functions for audio sources. They do nothing for a source without a clip.
class AudioSourceExt {
public:
    static void LoadAudioClip(const AudioSource *audioSource);
    static void UnloadAudioClip(const AudioSource *audioSource);
};

// A loop that fades in and out, and can fade the music out and in.
class FadeSound final : public Component {
public:
    void FadeInAudio();
    // Fades the loop out, then stops it.
    void FadeOutAudio();
    // Fades the music out. Also starts the component's own loop at volume 0: only FadeInAudio makes it heard.
    void FadeOutBGMAudio(AudioSource *music);
    void FadeInBGMAudio(AudioSource *music);

    static void Describe(TypeDescription<FadeSound> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void StartSilently();
    Routine FadeOutAndStop();
    void Replace(Routine &running, const Routine &fade);

    bool fadeOnEnable = false;
    Ref<AudioSource> audioSource;
    float fadeInTargetVolume = 0;
    float fadeOutTargetVolume = 0;
    float fadeInDuration = 0;
    float fadeOutDuration = 0;

    bool fadeBGMOnEnable = false;
    float fadeInBGMTargetVolume = 0;
    float fadeOutBGMTargetVolume = 0;
    float fadeInBGMDuration = 0;
    float fadeOutBGMDuration = 0;

    Ref<AudioSource> BGMAudioSource;
    Routine ownFade, musicFade;
};

class PlayAudioSourceOnEnable final : public Component {
public:
    static void Describe(TypeDescription<PlayAudioSourceOnEnable> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Ref<AudioSource> audioSource;
};

// Now and then plays one of its clips, a little different each time: a gull, a cheer. Starts when it is enabled.
class PlayRandomSound final : public Component {
public:
    // The first sound comes after a delay, too.
    void StartRandomSounds();
    void StopRandomSounds();
    void PlayRandomSoundOneShot();

    static void Describe(TypeDescription<PlayRandomSound> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    Routine PlayNowAndThen();
    void UnloadClips();

    Ref<AudioSource> audioSource;
    std::vector<Ref<AudioClip>> audioClips;
    // Has no effect: the sounds always start when the component is enabled.
    bool playOnEnable = false;
    // In seconds.
    float minDelayUntilNext = 0, maxDelayUntilNext = 0;
    // The volume is applied twice: to the source, and to the sound that is played on it.
    float minVolume = 1, maxVolume = 1;
    float minPitch = 1, maxPitch = 1;

    Routine routine;
};

}
