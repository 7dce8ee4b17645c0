/*
 * Finds the sound file that belongs to a clip and keeps its samples once they have been asked for.
 * Recorded() does the reading, whether called ahead by LoadAudioData or later when the length or
 * the samples are needed. Unloading resets the state, so that the next call reads the file again.
 */
#include "Hostside/Sound/AudioClip.h"

#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace Hostside {

static constexpr std::string_view waveExtension = ".wav";
static constexpr std::string_view vorbisExtension = ".ogg";
static const PlainAssets waves(waveExtension, "Hostside.AudioClip");
static const PlainAssets vorbisFiles(vorbisExtension, "Hostside.AudioClip");

void AudioClip::Describe(TypeDescription<AudioClip> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(AudioClip, "Hostside.AudioClip")

void AudioMixerGroup::Describe(TypeDescription<AudioMixerGroup> type) {
    type.Base<DataAsset>().Fields<&AudioMixerGroup::volume>();
}
DESCRIBED_TYPE(AudioMixerGroup, "Hostside.AudioMixerGroup")

void AudioClip::OnLoaded() {
    // The clip may have been loaded again because its file has changed, so the old samples are replaced.
    UnloadAudioData();
    LoadAudioData();
}

void AudioClip::LoadAudioData() const {
    if (AudioMixer::HasSpeakers())
        Recorded();
}

void AudioClip::UnloadAudioData() {
    recording = nullptr;
    isRead = false;
}

const std::shared_ptr<Recording> &AudioClip::Recorded() const {
    // Set before the attempt, so a missing or damaged file isn't tried again on each call, but
    // only after UnloadAudioData.
    if (std::exchange(isRead, true))
        return recording;
    for (const std::string_view extension : {waveExtension, vorbisExtension}) {
        const std::string path = Identifier() + std::string(extension);
        std::optional<std::string> file = ContentLoader::Current().LoadText(path);
        if (!file)
            continue;
        try {
            recording = std::make_shared<Recording>(std::move(*file));
        } catch (const FormatError &error) {
            Console::ContentError(path + ": " + error.Message());
        }
        // The first file found decides. If both exist, the .wav is used, and the .ogg isn't tried
        // even if the .wav is damaged.
        break;
    }
    return recording;
}

double AudioClip::SampleCount() const {
    const std::shared_ptr<Recording> &read = Recorded();
    return read ? double(read->Length()) : 0;
}

// Every 20 decibels are a factor of ten: -20 gives 0.1. At -80 the formula would still leave
// 0.0001, so silence is set to exactly 0.
float AudioMixerGroup::Factor() const { return volume <= silence ? 0 : std::pow(10.0f, volume / 20); }

}
