#include "../msgpack/Documents.h"

#include <cstdlib>

// Whatever the bytes, reading them gives a value or an error, the same from memory as from a stream. A value that was
// read stays the same when it is written and read again.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    using namespace gs::msgpack;
    const ByteView bytes(data, size);
    const auto attempt = [](const auto &read) {
        try {
            return Packed(read());
        } catch (const Error &) {
            return Bytes();
        }
    };
    ViewStream stream(bytes);
    MessagePackUnpacker fromStream(stream);
    const Bytes written = attempt([&] { return Unpacked(bytes); });
    if (written != attempt([&] { return JSONValueTemplate::instance().read(fromStream, nullptr); }))
        std::abort();
    if (!written.empty() && Packed(Unpacked(written)) != written)
        std::abort();
    attempt([&] { return MessagePackBufferUnpacker(bytes).readValue(); });
    attempt([&] { return MessagePackBufferUnpacker(bytes).skip(), Value(); });
    return 0;
}
