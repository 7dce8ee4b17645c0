/*
 * Converts a token to and from URL-safe Base64 text: two little-endian 64-bit fingerprints, then
 * the bits, lowest bit of each byte first. Decode and Encode must agree on this layout.
 */
#include "GameServices/configurationv2/Token.h"

#include "Foundation/Streams.h"
#include "GameServices/log/Logger.h"
#include "GameServices/util/NumericUtils.h"

namespace gs::configurationv2 {

Token Token::Decode(std::string_view text) {
    try {
        MemoryStream bytes(util::Base64URLSafe::Decode(text));
        Token token{bytes.Read<int64_t>(std::endian::little), bytes.Read<int64_t>(std::endian::little)};
        // The byte 5, for example, adds 1, 0, 1 and five zeros.
        for (const uint8_t byte : bytes.ReadToEnd())
            for (int bit = 0; bit < 8; ++bit)
                token.BitSet.push_back(byte >> bit & 1);
        return token;
    } catch (const FormatError &) {
        LoggerFactory::GetLogger<Token>().Error("Error decoding {0}", text, std::current_exception());
        return {};
    }
}

std::string Token::Encode() const {
    // Nine bits take two bytes. An empty BitSet still takes one, and decodes as eight zeros.
    Bytes bits(std::max<size_t>((BitSet.size() + 7) / 8, 1));
    for (size_t bit = 0; bit < BitSet.size(); ++bit)
        bits[bit / 8] |= uint8_t(BitSet[bit] << bit % 8);
    MemoryStream bytes;
    bytes.Write(BaseFP, std::endian::little);
    bytes.Write(XformsFP, std::endian::little);
    bytes.Write(bits);
    return util::Base64URLSafe::Encode(bytes.Content());
}

}
