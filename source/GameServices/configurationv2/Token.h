#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace gs::configurationv2 {

// The content of a token: which of a set of transforms apply to a base configuration. Both are named by their
// fingerprints (FP).
struct Token {
    // Returns an empty token if the text is invalid, and logs that. The token's BitSet may end in extra zeros, since
    // the text holds whole bytes.
    static Token Decode(std::string_view text);
    std::string Encode() const;

    bool operator==(const Token &) const = default;

    int64_t BaseFP = 0;
    int64_t XformsFP = 0;
    std::vector<bool> BitSet;
};

}
