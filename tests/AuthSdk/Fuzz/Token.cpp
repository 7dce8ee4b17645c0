#include "AuthSdk/PlayerInfo.h"

#include "Foundation/Bytes.h"

using namespace Kelvane::AuthSdk;

// A text is either refused as a token, or all values of the player in it can be read. The input is tried as a token and
// as its payload.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    const ByteView input(data, size);
    for (const std::string &text : {std::string(input.Text()), "e30." + ToBase64Url(input) + ".x"}) {
        JwtPayloadPtr token;
        try {
            token = std::make_shared<JwtPayload>(text);
        } catch (const FormatError &) {
            continue;
        }
        const PlayerInfo player(token, true);
        player.PlayerId();
        player.FacebookIds();
        token->Expiration().UnixMilliseconds();
    }
    return 0;
}
