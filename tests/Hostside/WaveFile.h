/*
 * Turns samples of 16 bits into a wave file, for tests that load their sounds from a folder.
 */
#pragma once

#include "Hostside/Sound/AudioMixer.h"

#include <filesystem>
#include <fstream>

// Writes a sound that can be loaded as an AudioClip.
inline void WriteWave(const std::filesystem::path &path, const AudioSamples &samples, uint16_t sides = 2) {
    // Two bytes for each sample: four samples give 8.
    const uint32_t size = uint32_t(samples.size() * 2);
    const uint32_t frame = 2u * sides, form = 1 | sides << 16;
    const uint32_t head[] = {0x46464952, size + 36,         0x45564157,       0x20746D66, 16,  form,
                             audioRate,  frame * audioRate, 16 << 16 | frame, 0x61746164, size};
    // Head and samples are written as they lie in memory, which needs a little-endian machine.
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char *>(head), sizeof head);
    file.write(reinterpret_cast<const char *>(samples.data()), size);
}
