#pragma once

#include "Foundation/Streams.h"

namespace Kelvane::CommonSdk {

// All of a memory stream, whatever its position; what is left of any other.
inline Bytes ToByteArray(Stream &stream) {
    const auto *memory = dynamic_cast<const MemoryStream *>(&stream);
    return memory ? memory->Content() : stream.ReadToEnd();
}

// With the end of a line as protocols have it.
inline void WriteLine(Stream &stream, std::string_view text) {
    stream.Write(text);
    stream.Write("\r\n");
}

}
