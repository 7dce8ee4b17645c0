/*
 * Turns the content of a sound file into 16-bit samples at audioRate, with one or two sides. A
 * file recognized as Vorbis is only measured at first and decoded in Samples(), as far as the
 * caller needs; anything else is decoded completely as a wave file in the constructor. Both ways
 * pass through Converter, which resamples and reduces the channels. The length of a Vorbis file is
 * what its last page promises, until decoding reaches the end and corrects it.
 */
#include "Hostside/Sound/Recording.h"

#include "Foundation/Errors.h"

#include <SDL.h>
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <optional>
#include <string_view>
#include <tuple>

namespace Hostside {

namespace {

// One channel stays one; any other number is converted to two.
size_t SidesOf(int channels) { return channels == 1 ? 1 : 2; }

// Converts samples of any format into AudioSamples.
class Converter {
public:
    Converter(SDL_AudioFormat format, int channels, int rate)
        : stream(
              SDL_NewAudioStream(format, uint8_t(channels), rate, AUDIO_S16SYS, uint8_t(SidesOf(channels)), audioRate),
              &SDL_FreeAudioStream) {
        if (!stream)
            throw FormatError(SDL_GetError());
    }

    void Put(const void *bytes, int count) { SDL_AudioStreamPut(stream.get(), bytes, count); }
    // Hands out what the stream holds back for resampling. Without it the end of the sound would
    // be missing.
    void End() { SDL_AudioStreamFlush(stream.get()); }
    // Appends whatever is ready, and keeps what is there: 4096 bytes add 2048 values.
    void MoveTo(AudioSamples &samples) {
        const size_t before = samples.size();
        const int bytes = SDL_AudioStreamAvailable(stream.get());
        samples.resize(before + size_t(bytes) / sizeof(int16_t));
        SDL_AudioStreamGet(stream.get(), samples.data() + before, bytes);
    }

private:
    std::unique_ptr<SDL_AudioStream, decltype(&SDL_FreeAudioStream)> stream;
};

std::pair<AudioSamples, size_t> DecodeWave(std::string_view file) {
    SDL_AudioSpec form;
    uint8_t *bytes = nullptr;
    uint32_t size = 0;
    // The 1 makes SDL close the reader, even on failure.
    if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(file.data(), int(file.size())), 1, &form, &bytes, &size))
        throw FormatError(SDL_GetError());
    // Frees SDL's buffer on every way out, also when Converter throws.
    const std::unique_ptr<uint8_t, decltype(&SDL_FreeWAV)> held(bytes, &SDL_FreeWAV);
    Converter converter(form.format, form.channels, form.freq);
    converter.Put(bytes, int(size));
    converter.End();
    AudioSamples samples;
    converter.MoveTo(samples);
    return {std::move(samples), SidesOf(form.channels)};
}

// What a Vorbis file tells without being decoded. Its header has the number of channels, and its last page the number
// of samples up to its end.
struct VorbisForm {
    size_t sides = 1;
    // The number of samples for each side, left and right, at audioRate; 0 for files of another kind.
    size_t length = 0;
};
VorbisForm FormOfVorbis(std::string_view file) {
    const size_t head = file.find("\1vorbis");
    const size_t lastPage = file.rfind("OggS");
    // Ensures that the reads below stay inside the file: 4 bytes from head + 12 end at 16, and 8
    // bytes from lastPage + 6 end at 14. A length of 0 sends the file on to DecodeWave.
    if (head == std::string_view::npos || lastPage == std::string_view::npos ||
        file.size() < std::max(head + 16, lastPage + 14))
        return {};
    uint32_t rate = 0;
    int64_t count = 0;
    std::memcpy(&rate, file.data() + head + 12, sizeof rate);
    std::memcpy(&count, file.data() + lastPage + 6, sizeof count);
    if (rate == 0 || count <= 0)
        return {};
    // Converts the count to audioRate: 1000 samples recorded at half that rate become 2000.
    return {SidesOf(file[head + 11]), size_t(std::llround(double(count) * audioRate / rate))};
}

}

// A Vorbis file that is decoded piece by piece.
class Recording::Vorbis {
public:
    explicit Vorbis(std::string content) : file(std::move(content)) {
        // Plays the part of fread on the string. Near the end `copy` yields fewer bytes, and at
        // the end 0, which tells the decoder that the file is over.
        const auto read = [](void *target, size_t size, size_t count, void *self) {
            auto &own = *static_cast<Vorbis *>(self);
            const size_t copied = own.file.copy(static_cast<char *>(target), size * count, own.place);
            own.place += copied;
            return copied / size;
        };
        // The decoder keeps `this` as its source, so the object must not move; Recording holds it
        // by pointer. If opening fails, there is no converter, and DecodeMore reports the end at
        // once.
        if (ov_open_callbacks(this, &stream, nullptr, 0, {read, nullptr, nullptr, nullptr}) != 0)
            return;
        const vorbis_info &form = *ov_info(&stream, -1);
        if (form.channels <= 8)
            converter.emplace(AUDIO_S16SYS, form.channels, int(form.rate));
    }
    ~Vorbis() { ov_clear(&stream); }

    // Returns false at the end, and if the file is damaged.
    bool DecodeMore(AudioSamples &samples) {
        if (!converter)
            return false;
        std::array<char, 4096> bytes;
        int part = 0;
        const long count =
            ov_read(&stream, bytes.data(), int(bytes.size()), SDL_BYTEORDER == SDL_BIG_ENDIAN, 2, 1, &part);
        // 0 means the end and a negative number an error. Both flush the converter, so the last
        // samples are still appended although the result is false.
        if (count > 0)
            converter->Put(bytes.data(), int(count));
        else
            converter->End();
        converter->MoveTo(samples);
        return count > 0;
    }

private:
    std::string file;
    size_t place = 0;
    OggVorbis_File stream{};
    std::optional<Converter> converter;
};

Recording::Recording(std::string file) {
    const VorbisForm form = FormOfVorbis(file);
    if (form.length > 0) {
        sides = form.sides;
        length = form.length;
        content = std::move(file);
        return;
    }
    std::tie(samples, sides) = DecodeWave(file);
    length = samples.size() / sides;
}

Recording::~Recording() = default;

// Decodes until there are `count` samples on each side or the file ends, so the result can be
// shorter than asked for. It changes the recording; Voice::AddTo calls it under the mixer's lock.
const AudioSamples &Recording::Samples(size_t count) {
    if (!content.empty()) {
        samples.reserve(sides * length);
        // Taking the content out leaves it empty, so the decoder is created just once.
        rest = std::make_unique<Vorbis>(std::exchange(content, {}));
    }
    while (rest && samples.size() / sides < count) {
        if (rest->DecodeMore(samples))
            continue;
        rest = nullptr;
        // A damaged file can end before its promised length. Voices compare their place with
        // Length(), so the corrected value makes them stop or loop where the samples really end.
        if (samples.size() / sides != length)
            length = samples.size() / sides;
    }
    return samples;
}

}
