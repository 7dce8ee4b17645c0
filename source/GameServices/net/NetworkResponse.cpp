/*
 * Stores the headers of an answer and reads its body as JSON or text. Names are put in lower case
 * both when stored and when looked up, so the case of a header's name does not matter. The content
 * type decides whether GetJSONBody parses the body, and GetStringBody tries the content encoding
 * as the name of a character set.
 */
#include "GameServices/net/NetworkResponse.h"

#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "GameServices/data/Data.h"
#include "GameServices/net/NetworkRequest.h"

#include <iconv.h>

namespace gs::net {

DESCRIBED_ENUM(NetworkResult, "gs.net.NetworkResult", {"Success", NetworkResult::Success},
               {"Timeout", NetworkResult::Timeout}, {"ConnectFailure", NetworkResult::ConnectFailure},
               {"Unknown", NetworkResult::Unknown})

namespace {

// Returns the text as UTF-8, or nullopt for an unknown character set. Text that isn't valid in its character set is
// read as ISO 8859-1.
OptionalText DecodeAs(const std::string &characterSet, Bytes bytes) {
    const iconv_t converter = iconv_open("UTF-8", characterSet.c_str());
    if (converter == iconv_t(-1))
        return std::nullopt;
    // UTF-8 needs at most four bytes for a character. If the room were still too small, iconv
    // would fail and the fallback below would be used.
    std::string text(bytes.size() * 4, '\0');
    char *in = reinterpret_cast<char *>(bytes.data());
    char *out = text.data();
    size_t inLeft = bytes.size();
    size_t outLeft = text.size();
    const bool fits = iconv(converter, &in, &inLeft, &out, &outLeft) != size_t(-1);
    iconv_close(converter);
    // `outLeft` counts the unused end: 3 bytes of input get 12 of room, and if 8 are left, the
    // text has 4. The fallback makes each byte the code point of the same number, and starts again
    // from the first byte.
    return fits ? text.substr(0, text.size() - outLeft) : ToUtf8(std::u32string(bytes.begin(), bytes.end()));
}

}

void NetworkResponse::SetHeaders(const Dictionary &given) {
    if (!given) {
        headers = nullptr;
        return;
    }
    const Dictionary lowered;
    for (const auto &[name, value] : given)
        lowered.Set(ToLower(name), value);
    headers = lowered;
}

OptionalText NetworkResponse::Header(std::string_view name) const {
    return Lenient<std::string>(headers, ToLower(name));
}

OptionalText NetworkResponse::ContentType() const {
    const OptionalText type = Header("content-type");
    // Without a ';', find returns npos and substr keeps the whole type.
    return type ? type->substr(0, type->find(';')) : type;
}

Value NetworkResponse::GetJSONBody() const {
    if (ContentType() != NetworkRequest::ContentTypeJson)
        return nullptr;
    try {
        // Parsed at the first call and kept, so a later change of `Body` has no effect once a tree
        // is stored.
        if (jsonBody.IsNull())
            jsonBody = data::JSON::Parse(ByteView(Body).Text());
        return jsonBody;
    } catch (const Error &) {
        return nullptr;
    }
}

std::string NetworkResponse::GetStringBody() const {
    const std::string encoding = ContentEncoding().value_or("");
    const bool mayBeCharacterSet =
        !Body.empty() && !encoding.empty() && encoding != NetworkRequest::ContentEncodingNone;
    if (OptionalText decoded = mayBeCharacterSet ? DecodeAs(encoding, Body) : std::nullopt)
        return *std::move(decoded);
    // Reached for an empty body, for no encoding or "identity", and for a name that iconv does not
    // know.
    return ToUtf8(ToUtf32(ByteView(Body).Text()));
}

}
