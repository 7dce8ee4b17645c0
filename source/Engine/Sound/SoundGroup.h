#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Sound/AudioSource.h"

#include <deque>
#include <memory>
#include <set>
#include <vector>

namespace Norvex {

// Plays the sounds of one category, each on a channel of its own. A sound is skipped if no channel is free. The group
// adds itself to the sound service once its category is loaded.
class SoundGroup final : public CoreBehaviour {
public:
    class SoundController;

    // Null until it is loaded.
    SoundCategory *Category() const { return category.Get(); }
    int32_t SoundsPlaying() const { return static_cast<int32_t>(activeChannels.size()); }
    bool AllChannelsFree() const { return activeChannels.empty(); }

    // Returns the channel, or null if the sound can't be played now.
    AudioSource *PlayDefinition(AudioClip *clip, SoundDefinition &definition, float volume);
    // Like PlayDefinition, but returns a controller to change or stop the sound later.
    std::shared_ptr<SoundController> PlaySound(AudioClip *clip, SoundDefinition &definition, float volume);

    void StopChannels();
    void ToggleChannelMute(bool muted);
    void MuteChannels() { ToggleChannelMute(true); }
    void UnmuteChannels() { ToggleChannelMute(false); }
    // Frees all channels, without stopping their sounds.
    void ClearChannels();

    static void Describe(TypeDescription<SoundGroup> type);

protected:
    void OnCreated() override;

private:
    struct ChannelMapping {
        Ref<SoundDefinition> definition;
        AudioSource *channel;
        std::shared_ptr<SoundController> controller;
    };

    // Frees the channels of sounds that have ended.
    void OnUpdate() override;
    void SetUp();
    void Register(const Ref<SoundCategory> &loadedCategory);
    int32_t CountOf(const SoundDefinition &definition) const;
    void BlockForRepeatDelay(SoundDefinition &definition);

    WeakReference soundCategory;
    int32_t maxChannels = 5;
    Ref<AudioMixerGroup> mixerGroup;
    bool loadImmediately = true;

    Ref<SoundCategory> category;
    // The channels in use, in the order in which their sounds were started.
    std::vector<ChannelMapping> activeChannels;
    std::deque<AudioSource *> freeChannels;
    std::set<const SoundDefinition *> blockedSounds;
};

// Controls a sound that was started. Stays valid when the sound has ended: playing it again takes another channel.
class SoundGroup::SoundController final : public Target,
                                          public std::enable_shared_from_this<SoundController>,
                                          private RoutineOwner {
public:
    SoundController(SoundGroup &group, AudioClip *clip, SoundDefinition &definition, float volume)
        : soundGroup(&group), clip(clip), definition(&definition), volume(volume) {}

    AudioClip *Clip() const { return clip.Get(); }
    SoundDefinition *Definition() const { return definition.Get(); }

    void Play(float newVolume);
    // Plays the sound from its start.
    void Play();
    void Stop();
    // The duration is in seconds. A sound that is faded to silence is stopped then.
    void Fade(float duration, float endVolume, const Action &onComplete = {});
    // Returns false if no fade was running.
    bool TryStopFade();

    float Volume() const { return volume; }
    void SetVolume(float newVolume);

private:
    friend SoundGroup;

    void OnChannelLost();

    Ref<SoundGroup> soundGroup;
    Ref<AudioClip> clip;
    Ref<SoundDefinition> definition;
    float volume;
    Ref<AudioSource> channel;
    Routine fadeRoutine;
};

// The only channel for music. It registers itself at the sound service as soon as the app is initialised.
class MusicGroup final : public CoreBehaviour {
public:
    bool IsPlaying() const { return source->IsPlaying(); }
    bool Mute() const { return source->IsMuted(); }
    void SetMute(bool mutes) { source->SetMuted(mutes); }
    float Volume() const { return source->Volume(); }
    // The volume at the end of the current fade.
    float SettledVolume() const { return settledVolume; }

    // Stops the current music, and sets the clip for Play. The callback is called each time that the clip has been
    // played to its end.
    void Prepare(AudioClip *clip, bool loops, const Action &callback);
    // Plays the clip from its start.
    void Play(float volume);
    void Fade(float duration, float endVolume, const Action &onComplete = {});
    void Stop();

    static void Describe(TypeDescription<MusicGroup> type);

protected:
    void OnCreated() override;

private:
    Routine WaitForEnd();

    Ref<AudioSource> source;
    float settledVolume = 1;
    Action callbackWhenDone;
    Routine fadeRoutine;
    Routine endRoutine;
};

}
