#pragma once

namespace Hostside {

// The machine's speakers, open as long as this exists. Without it, and on a machine that has none, everything plays
// silently, and the game cannot tell the difference.
class AudioOutput {
public:
    AudioOutput();
    ~AudioOutput();
    AudioOutput(const AudioOutput &) = delete;
    AudioOutput &operator=(const AudioOutput &) = delete;
};

}

using namespace Hostside;
