#pragma once

#include "Foundation/Streams.h"

namespace Kelvane::CommonSdk {

// Returns the whole content of a memory stream, whatever its position. Other streams are read from their position on.
inline Bytes ToByteArray(Stream &stream) {
    const auto *memory = dynamic_cast<const MemoryStream *>(&stream);
    return memory ? memory->Content() : stream.ReadToEnd();
}

// Ends the line with \r\n, as network protocols require.
inline void WriteLine(Stream &stream, std::string_view text) {
    stream.Write(text);
    stream.Write("\r\n");
}

}
