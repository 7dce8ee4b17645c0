#include "Hostside/Sound/AudioClip.h"

#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/ContentLoader.h"

#include <cmath>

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

// Ahead, so that it isn't late when it is played. Where nobody listens, most are never needed.
void AudioClip::OnLoaded() {
    if (AudioMixer::HasSpeakers())
        LoadAudioData();
}

const std::shared_ptr<const AudioSamples> &AudioClip::Samples() const {
    LoadAudioData();
    return samples;
}

void AudioClip::UnloadAudioData() {
    samples = nullptr;
    isRead = false;
}

void AudioClip::LoadAudioData() const {
    if (std::exchange(isRead, true))
        return;
    for (const std::string_view extension : {waveExtension, vorbisExtension}) {
        const std::string path = Identifier() + std::string(extension);
        const std::optional<std::string> file = ContentLoader::Current().LoadText(path);
        if (!file)
            continue;
        try {
            samples = std::make_shared<const AudioSamples>(AudioMixer::Decode(*file));
        } catch (const FormatError &error) {
            Console::ContentError(path + ": " + error.Message());
        }
        return;
    }
}

float AudioMixerGroup::Factor() const { return volume <= silence ? 0 : std::pow(10.0f, volume / 20); }

}
