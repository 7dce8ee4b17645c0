/*
 * Turns the bytes into nested values: TakeTree draws a child count and a kind, then calls itself
 * one level deeper for lists and dictionaries, whose keys come from TakeText.
 */
#pragma once

#include "Foundation/Fuzzing.h"
#include "Foundation/Value.h"

// Make small trees from the fuzzer's bytes. Their keys and texts are mostly those that paths and overlays treat
// specially.
inline std::string TakeText(FuzzedBytes &bytes) {
    static constexpr const char *special[] = {"",  "a",  "b", "a.b", "a\\", "\\",  "=",    "=a",
                                              "-", "-a", "+", "0",   "1",   "[0]", "a[0]", "é"};
    return bytes.NumberFrom(0, 7) ? bytes.OneOf<const char *>(special) : bytes.Text(40);
}

inline Value TakeTree(FuzzedBytes &bytes, int depth = 0) {
    const int count = depth < 6 ? bytes.NumberFrom(0, 4) : 0;
    // At depth 0 the range is 7 to 8, so the root is a dictionary and callers may use AsDictionary
    // on it. From depth 6 on it is 0 to 5, which leaves out both containers and ends the
    // recursion.
    switch (bytes.NumberFrom(depth ? 0 : 7, depth < 6 ? 8 : 5)) {
    case 0:
        return nullptr;
    case 1:
        return bytes.Flag();
    case 2:
        return bytes.Number<int64_t>();
    case 3:
        return int64_t(bytes.Number<uint8_t>());
    case 4:
        return double(bytes.Number<int32_t>()) / 4;
    case 5:
        return TakeText(bytes);
    case 6: {
        const List list;
        for (int index = 0; index < count; ++index)
            list.Add(TakeTree(bytes, depth + 1));
        return list;
    }
    default: {
        const Dictionary dictionary;
        for (int index = 0; index < count; ++index)
            dictionary.Set(TakeText(bytes), TakeTree(bytes, depth + 1));
        return dictionary;
    }
    }
}
