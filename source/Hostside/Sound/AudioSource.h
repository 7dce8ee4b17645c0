#pragma once

#include "Hostside/Scene/Component.h"
#include "Hostside/Sound/AudioClip.h"

#include <vector>

namespace Hostside {

// Plays a clip, and any number of further ones at the same time. It falls silent when it ceases to take part, and waits
// while the program is in the background.
class AudioSource final : public Component {
public:
    // The clip of Play. Another one ends what is playing.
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
    // None for its own volume only.
    AudioMixerGroup *Group() const { return group.Get(); }
    void SetGroup(AudioMixerGroup *newGroup) { group = newGroup; }
    // Whenever it is enabled.
    bool PlaysByItself() const { return playsByItself; }
    void SetPlaysByItself(bool does) { playsByItself = does; }

    // From the start.
    void Play();
    // Where it was paused.
    void Resume();
    void Pause();
    // One shots too.
    void Stop();
    void PlayOneShot(AudioClip *shot, float shotVolume = 1);

    // Whether the clip is sounding, one shots aside.
    bool IsPlaying() const;
    // The place in the clip, in seconds. At the end it stays at the clip's length; stopping leads back to 0.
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
    // The caller has the mixer's lock.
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
