#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <memory>
#include <string>
#include <vector>

namespace Hostside {

// In turn for each side.
using AudioSamples = std::vector<int16_t>;
inline constexpr int audioRate = 44100;

// What a sound file holds. Music is decoded while it is heard, so that nobody waits for all of it. The mixer's lock
// guards one that is being played.
class Recording {
public:
    // WAV or Ogg Vorbis. Anything else is a FormatError.
    explicit Recording(std::string file);
    ~Recording();

    // 1 where left and right are the same, else 2.
    size_t Sides() const { return sides; }
    // In samples of each side. Vorbis tells it on its last page; only where that is wrong, decoding changes it.
    size_t Length() const { return length; }
    // At least so many of each side from the start, or all.
    const AudioSamples &Samples(size_t count = std::numeric_limits<size_t>::max());

private:
    class Vorbis;

    AudioSamples samples;
    size_t sides = 1;
    size_t length = 0;
    // Of Vorbis, until somebody listens, and then until all is decoded.
    std::string content;
    std::unique_ptr<Vorbis> rest;
};

}

using namespace Hostside;
