#pragma once

#include "Foundation/Value.h"

#include <fuzzer/FuzzedDataProvider.h>

// Small trees made from the fuzzer's bytes. Their keys and texts are mostly those that paths and overlays treat
// specially.
inline std::string TakeText(FuzzedDataProvider &bytes) {
    static constexpr const char *special[] = {"",  "a",  "b", "a.b", "a\\", "\\",  "=",    "=a",
                                              "-", "-a", "+", "0",   "1",   "[0]", "a[0]", "é"};
    return bytes.ConsumeIntegralInRange(0, 7) ? bytes.PickValueInArray(special) : bytes.ConsumeRandomLengthString(40);
}

inline Value TakeTree(FuzzedDataProvider &bytes, int depth = 0) {
    const int count = depth < 6 ? bytes.ConsumeIntegralInRange(0, 4) : 0;
    switch (bytes.ConsumeIntegralInRange(depth ? 0 : 7, depth < 6 ? 8 : 5)) {
    case 0:
        return nullptr;
    case 1:
        return bytes.ConsumeBool();
    case 2:
        return bytes.ConsumeIntegral<int64_t>();
    case 3:
        return int64_t(bytes.ConsumeIntegral<uint8_t>());
    case 4:
        return double(bytes.ConsumeIntegral<int32_t>()) / 4;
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
