#pragma once

#include "Foundation/Json.h"
#include "GameServices/msgpack/MessagePack.h"
#include "GameServices/msgpack/templates/JSONTemplates.h"

#include <random>

// Makes a MessagePack document for tests of the codecs.

inline Bytes Packed(const Value &tree) {
    gs::msgpack::MessagePackBufferPacker packer;
    gs::msgpack::JSONValueTemplate::instance().write(packer, tree);
    return packer.takeBytes();
}

inline Value Unpacked(ByteView bytes) {
    gs::msgpack::MessagePackBufferUnpacker unpacker(bytes);
    return gs::msgpack::JSONValueTemplate::instance().read(unpacker, nullptr);
}

// Converts relaxed JSON to MessagePack.
inline Bytes Document(std::string_view json) { return Packed(Json::Parse(Json::ToStrict(json))); }

// The message of what the action throws, which must be an E.
template <typename E>
std::string FailureOf(const std::function<void()> &action) {
    try {
        action();
        return "(nothing was thrown)";
    } catch (const E &error) {
        return error.what();
    }
}

// Has few different keys, so that two trees have some in common, and values around the limits of MessagePack's formats.
inline Value RandomTree(std::mt19937 &random, int depth = 0) {
    static const std::string keys[]{
        "a", "B", "b", "a_b", "a1", "é", "Zoo", std::string(30, 'k'), std::string(200, 'k')};
    const auto below = [&](size_t count) { return size_t(random() % count); };
    switch (depth == 0 ? 7 : below(depth < 4 ? 8 : 5)) {
    case 0:
        return below(3) ? Value(below(2) == 0) : Value();
    case 1:
        return int64_t(below(3));
    case 2:
        return (int64_t(1) << below(63)) * (below(2) ? 1 : -1) - int64_t(below(2));
    case 3:
        return double(below(1000)) / 7;
    case 4:
        return std::string(below(8) ? below(40) : below(300), 'x') + (below(4) ? "" : "ü€");
    case 5: {
        const List list;
        for (size_t count = below(6) ? below(4) : below(20); count > 0; --count)
            list.Add(RandomTree(random, depth + 1));
        return list;
    }
    default: {
        const Dictionary dictionary;
        for (size_t count = below(8); count > 0; --count)
            dictionary.Set(keys[below(std::size(keys))], RandomTree(random, depth + 1));
        return dictionary;
    }
    }
}
