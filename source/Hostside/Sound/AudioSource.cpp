/*
 * Turns the settings of a component into voices for the mixer. Play and PlayOneShot both create
 * theirs in Start; the mixer holds voices weakly, so the pointers kept here are what keeps them
 * playing, and dropping one ends its sound. Later changes to volume, pitch, muting or group reach
 * the voices through Tune in the late update. Whatever touches the contents of a voice that the
 * mixer knows takes the mixer's lock first, as the speakers' thread may be reading it.
 */
#include "Hostside/Sound/AudioSource.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace Hostside {

void AudioSource::Describe(TypeDescription<AudioSource> type) {
    type.Base<Component>()
        .Fields<&AudioSource::clip, &AudioSource::group, &AudioSource::volume, &AudioSource::pitch,
                &AudioSource::loops>()
        .Field<&AudioSource::isMuted>("muted")
        .Fields<&AudioSource::playsByItself>()
        .Methods<&AudioSource::Play, &AudioSource::Pause, &AudioSource::Resume, &AudioSource::Stop>();
}
DESCRIBED_TYPE(AudioSource, "Hostside.AudioSource")

void AudioSource::SetClip(AudioClip *newClip) {
    if (clip == newClip)
        return;
    clip = newClip;
    voice = nullptr;
}

// Replaces the previous voice, so a clip that is still playing is cut off and starts again. It is
// also cut off if Start returns null.
void AudioSource::Play() { voice = Start(clip.Get(), 1, loops); }

void AudioSource::PlayOneShot(AudioClip *shot, float shotVolume) {
    if (std::shared_ptr<Voice> started = Start(shot, shotVolume, false))
        shots.push_back({std::move(started), shotVolume});
}

std::shared_ptr<Voice> AudioSource::Start(const AudioClip *started, float ownVolume, bool startsOver) {
    // Asking for the sample count reads the file if necessary, and does so before the mixer's lock
    // is taken.
    if (!started || started->SampleCount() == 0 || !IsActiveAndEnabled())
        return nullptr;
    auto newVoice = std::make_shared<Voice>();
    newVoice->recording = started->Recorded();
    newVoice->loops = startsOver;
    const auto lock = AudioMixer::Current().Lock();
    Tune(*newVoice, ownVolume);
    // Starts at the full volume; from 0 the mixer would fade in the beginning of the sound.
    newVoice->heardVolume = newVoice->volume;
    AudioMixer::Current().Add(newVoice);
    return newVoice;
}

void AudioSource::Tune(Voice &tuned, float ownVolume) const {
    const float factor = isMuted ? 0 : group ? group->Factor() : 1;
    // The clamp comes before the group's factor: a volume of 0.8 and a shot of 2 give 1, and a
    // group at 0.5 makes it 0.5.
    tuned.volume = std::clamp(volume * ownVolume, 0.0f, 1.0f) * factor;
    // A negative pitch becomes 0, which holds the voice where it is.
    tuned.pitch = std::max(pitch, 0.0f);
    tuned.isSuspended = isSuspended;
}

void AudioSource::OnLateUpdate() {
    if (!voice && shots.empty())
        return;
    const auto lock = AudioMixer::Current().Lock();
    if (voice) {
        Tune(*voice, 1);
        voice->loops = loops;
    }
    // Tunes the shots and drops the finished ones in the same pass.
    std::erase_if(shots, [&](const Shot &shot) {
        Tune(*shot.voice, shot.volume);
        return shot.voice->place >= shot.voice->Length();
    });
}

void AudioSource::Pause() {
    const auto lock = AudioMixer::Current().Lock();
    if (voice)
        voice->isPaused = true;
}

void AudioSource::Resume() {
    const auto lock = AudioMixer::Current().Lock();
    if (voice)
        voice->isPaused = false;
}

void AudioSource::Stop() {
    // Needs no lock, since only this source's own pointers change. The mixer removes the expired
    // entries on its next pass.
    voice = nullptr;
    shots.clear();
}

bool AudioSource::IsPlaying() const {
    const auto lock = AudioMixer::Current().Lock();
    return voice && !voice->isPaused && voice->place < voice->Length();
}

float AudioSource::Time() const {
    const auto lock = AudioMixer::Current().Lock();
    return voice ? float(voice->place / audioRate) : 0;
}

void AudioSource::SetTime(float seconds) {
    const auto lock = AudioMixer::Current().Lock();
    if (voice)
        voice->place = std::clamp(double(seconds) * audioRate, 0.0, voice->Length());
}

void AudioSource::OnEnabled() {
    if (playsByItself)
        Play();
}

void AudioSource::OnApplicationPause(bool isPaused) {
    // Acts on a real change alone, and tunes the voices at once instead of waiting for the next
    // late update.
    if (std::exchange(isSuspended, isPaused) != isPaused)
        OnLateUpdate();
}

}
