#include "../msgpack/Documents.h"
#include "Foundation/Fuzzing.h"
#include "GameServices/xform/JXform.h"

#include <cstdlib>
using gs::xform::JXform;

static Bytes Canonical(ByteView bytes) {
    try {
        const Value tree = Unpacked(bytes);
        return tree.IsDictionary() ? Packed(tree) : Bytes();
    } catch (const Error &) {
        return {};
    }
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    FuzzedBytes input(data, size);
    const uint8_t flags = input.Number<uint8_t>();
    const Bytes first = input.Take(input.Number<uint8_t>());
    const Bytes second = input.Rest();

    // Any transform, however broken, either fails or makes exactly one complete value.
    Bytes transform{'J', 'X', 'F', 'M', 0, 1, 0, uint8_t(flags & 0x18)};
    transform.insert(transform.end(), second.begin(), second.end());
    JXform loaded(transform);
    loaded.getString(flags & 1, true);
    if (const std::optional<Bytes> output = loaded.transform(first)) {
        gs::msgpack::MessagePackBufferUnpacker unpacker(*output);
        try {
            unpacker.skip();
            if (unpacker.getReadByteCount() != int64_t(output->size()))
                std::abort();
        } catch (const gs::msgpack::MessagePackException &) {
            // No mistake of the transform: the value may be nested more deeply than the unpacker allows.
        }
    }

    // A transform that was calculated from two documents turns the first into the second.
    const Bytes before = Canonical(first), after = Canonical(second);
    JXform calculated(before, after, {bool(flags & 2), bool(flags & 4), true, true, true});
    if (!calculated.isError() && calculated.transform(before) != after)
        std::abort();
    return 0;
}
