#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace Hostside {

// The samples of the left and the right side in turn, or those of a single side.
using AudioSamples = std::vector<int16_t>;
inline constexpr int audioRate = 44100;

// The content of a sound file. Music is decoded while it is heard, so that nobody waits for all of it. While a
// recording is being played, the mixer's lock guards it.
class Recording {
public:
    // Reads WAV or Ogg Vorbis. Throws a FormatError for anything else.
    explicit Recording(std::string file);
    ~Recording();

    // 1 if left and right are the same, otherwise 2.
    size_t Sides() const { return sides; }
    // The number of samples for each side, left and right. A Vorbis file states it on its last page; if that is wrong,
    // decoding corrects it.
    size_t Length() const { return length; }
    // The samples from the start: at least `count` for each side (left and right), or all if there are fewer.
    const AudioSamples &Samples(size_t count = std::numeric_limits<size_t>::max());

private:
    class Vorbis;

    AudioSamples samples;
    size_t sides = 1;
    size_t length = 0;
    // The Vorbis file until it is first played. From then on `rest` has it, until all is decoded.
    std::string content;
    std::unique_ptr<Vorbis> rest;
};

}

using namespace Hostside;
