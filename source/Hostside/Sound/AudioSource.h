#pragma once

#include "Hostside/Scene/Component.h"
#include "Hostside/Sound/AudioClip.h"

#include <vector>

namespace Hostside {

// Plays a clip, and any number of further ones at the same time. It falls silent when it is disabled, and waits while
// the program is in the background.
class AudioSource final : public Component {
public:
    // The clip that Play plays. Setting another one ends what is playing.
    AudioClip *Clip() const { return clip.Get(); }
    void SetClip(AudioClip *newClip);
    bool Loops() const { return loops; }
    void SetLoops(bool does) { loops = does; }
    // From 0 to 1.
    float Volume() const { return volume; }
    void SetVolume(float newVolume) { volume = newVolume; }
    // A muted source plays on unheard.
    bool IsMuted() const { return isMuted; }
    void SetMuted(bool mutes) { isMuted = mutes; }
    // 2 is twice as fast and an octave higher.
    float Pitch() const { return pitch; }
    void SetPitch(float factor) { pitch = factor; }
    // Null if only the source's own volume applies.
    AudioMixerGroup *Group() const { return group.Get(); }
    void SetGroup(AudioMixerGroup *newGroup) { group = newGroup; }
    // Whether the clip plays whenever the source is enabled.
    bool PlaysByItself() const { return playsByItself; }
    void SetPlaysByItself(bool does) { playsByItself = does; }

    // Plays the clip from the start.
    void Play();
    // Does nothing unless the clip is paused.
    void Resume();
    void Pause();
    // Stops the clip and all one shots.
    void Stop();
    void PlayOneShot(AudioClip *shot, float shotVolume = 1);

    // Whether the clip is playing. One shots are ignored.
    bool IsPlaying() const;
    // The position in the clip, in seconds. At the end it stays at the clip's length; stopping leads back to 0.
    float Time() const;
    void SetTime(float seconds);

    static void Describe(TypeDescription<AudioSource> type);

protected:
    void OnEnabled() override;
    void OnDisabled() override { Stop(); }
    void OnApplicationPause(bool isPaused) override;

private:
    struct Shot {
        std::shared_ptr<Voice> voice;
        float volume;
    };

    void OnLateUpdate() override;
    std::shared_ptr<Voice> Start(const AudioClip *started, float ownVolume, bool startsOver);
    // The caller must have the mixer's lock.
    void Tune(Voice &tuned, float ownVolume) const;

    Ref<AudioClip> clip;
    Ref<AudioMixerGroup> group;
    float volume = 1;
    float pitch = 1;
    bool loops = false;
    bool isMuted = false;
    bool playsByItself = true;
    bool isSuspended = false;

    std::shared_ptr<Voice> voice;
    std::vector<Shot> shots;
};

}

using namespace Hostside;
