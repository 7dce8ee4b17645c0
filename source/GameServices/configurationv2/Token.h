#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace gs::configurationv2 {

// The content of a token: the base that it is for, a set of transforms, and which of these apply.
struct Token {
    // An invalid text is logged, and gives an empty token. The number of bits is rounded up to whole bytes.
    static Token Decode(std::string_view text);
    std::string Encode() const;

    bool operator==(const Token &) const = default;

    int64_t BaseFP = 0;
    int64_t XformsFP = 0;
    std::vector<bool> BitSet;
};

}
