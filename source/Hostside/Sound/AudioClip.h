#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Sound/AudioMixer.h"

namespace Hostside {

// A sound to be played by sources. Every .wav and .ogg file below content/ is one, under its path without the
// extension.
class AudioClip final : public DataAsset {
public:
    // In seconds.
    float Length() const { return float(SampleCount() / audioRate); }
    // The number of samples in each channel. 0 if the file could not be read.
    double SampleCount() const;
    // Null if the file could not be read.
    const std::shared_ptr<Recording> &Recorded() const;

    // Reads the samples ahead, so that the clip isn't late when it is played; without speakers this does nothing.
    // Unloading frees the samples, once nothing plays them any more. They are read again when they are needed.
    void LoadAudioData() const;
    void UnloadAudioData();
    bool IsAudioDataLoaded() const { return isRead; }

    static void Describe(TypeDescription<AudioClip> type);

protected:
    void OnLoaded() override;

private:
    mutable std::shared_ptr<Recording> recording;
    mutable bool isRead = false;
};

// Sources whose volume is set together: effects, music, voices.
//
//     { "type": "AudioMixerGroup", "volume": -6 }
class AudioMixerGroup final : public DataAsset {
public:
    static constexpr float silence = -80;

    // In decibels: 0 changes nothing, -80 is silent.
    float Volume() const { return volume; }
    void SetVolume(float decibels) { volume = decibels; }
    // The volume as a factor: 0 is silent, 1 changes nothing.
    float Factor() const;

    static void Describe(TypeDescription<AudioMixerGroup> type);

private:
    float volume = 0;
};

}

using namespace Hostside;
