#include "Hostside/Sound/AudioClip.h"

#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"
#include "Foundation/LastingAssets.h"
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
static const LastingAssets lastingClips(typeid(AudioClip), LastingAssets::Kind::ReadAgain);

void AudioMixerGroup::Describe(TypeDescription<AudioMixerGroup> type) {
    type.Base<DataAsset>().Fields<&AudioMixerGroup::volume>();
}
DESCRIBED_TYPE(AudioMixerGroup, "Hostside.AudioMixerGroup")

void AudioClip::OnLoaded() {
    // The file may be another one by now.
    UnloadAudioData();
    countInHead.reset();
    LoadAudioData();
}

void AudioClip::LoadAudioData() const {
    if (AudioMixer::HasSpeakers())
        Read();
}

const std::shared_ptr<const AudioSamples> &AudioClip::Samples() const {
    Read();
    return samples;
}

void AudioClip::UnloadAudioData() {
    samples = nullptr;
    isRead = false;
}

std::optional<std::pair<std::string, std::string>> AudioClip::File() const {
    for (const std::string_view extension : {waveExtension, vorbisExtension}) {
        const std::string path = Identifier() + std::string(extension);
        if (std::optional<std::string> content = ContentLoader::Current().LoadText(path))
            return std::pair(path, std::move(*content));
    }
    return std::nullopt;
}

void AudioClip::Read() const {
    if (std::exchange(isRead, true))
        return;
    const auto file = File();
    if (!file)
        return;
    try {
        samples = std::make_shared<const AudioSamples>(AudioMixer::Decode(file->second));
    } catch (const FormatError &error) {
        Console::ContentError(file->first + ": " + error.Message());
    }
}

// Vorbis tells the rate in its head, and on each page how many samples end there. 0 for other kinds.
static double SampleCountOfVorbis(std::string_view file) {
    const size_t head = file.find("\1vorbis");
    const size_t lastPage = file.rfind("OggS");
    if (head == std::string_view::npos || lastPage == std::string_view::npos ||
        file.size() < std::max(head + 16, lastPage + 14))
        return 0;
    uint32_t rate = 0;
    int64_t count = 0;
    std::memcpy(&rate, file.data() + head + 12, sizeof rate);
    std::memcpy(&count, file.data() + lastPage + 6, sizeof count);
    return rate > 0 && count > 0 ? double(count) * audioRate / rate : 0;
}

double AudioClip::SampleCount() const {
    if (!isRead && !AudioMixer::HasSpeakers()) {
        if (!countInHead) {
            const auto file = File();
            countInHead = file ? SampleCountOfVorbis(file->second) : 0;
        }
        if (*countInHead > 0)
            return *countInHead;
    }
    const auto &read = Samples();
    return read ? double(read->size() / 2) : 0;
}

float AudioMixerGroup::Factor() const { return volume <= silence ? 0 : std::pow(10.0f, volume / 20); }

}
