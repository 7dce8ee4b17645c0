#pragma once

#include "Foundation/Bytes.h"
#include "Hostside/Sound/Recording.h"

#include <string>

namespace Hostside {

// Moving pictures in one file, which tools/make-film writes:
//
//     { "frameRate": 12, "sound": "T2dnUwAC…", "frames": ["<svg …", "", "<svg …"] }
//
// An empty frame keeps the picture before it. The sound, if there is one, is an audio file in Base64. The whole may be
// packed with gzip.
struct Film {
    static constexpr float FastestRate = 60;

    // Throws a FormatError for a broken file, but checks only the first picture.
    static Film Read(ByteView file);

    // In seconds.
    float Length() const { return float(frames.size()) / frameRate; }

    float frameRate = 24;
    std::vector<std::string> frames;
    // Null for a silent film.
    std::shared_ptr<Recording> sound;
};

}

using namespace Hostside;
