#include "CommonSdk/Http/HttpContent.h"

#include "Foundation/Charset.h"
#include "Foundation/Text.h"

namespace Kelvane::CommonSdk {

namespace {

// A content type such as "text/plain; charset=UTF-8".
struct ContentType {
    explicit ContentType(std::string_view text) {
        const std::vector<std::string> pieces = Split(text, ';');
        mediaType = ToLower(Trim(pieces[0]));
        if (SplitNonEmpty(mediaType, "/").size() != 2)
            throw FormatError("The specified content type is invalid.");
        for (const std::string &piece : std::span(pieces).subspan(1)) {
            const std::vector<std::string> sides = Split(piece, '=');
            if (sides.size() == 2 && EqualsIgnoringCase(Trim(sides[0]), "charset"))
                charset = Trim(sides[1], " \t\"");
        }
    }
    bool IsBinary() const { return mediaType == "application/octet-stream" || mediaType.starts_with("x-"); }

    std::string mediaType;
    std::string charset = "UTF-8";
};

}

HttpMessage::~HttpMessage() = default;

void HttpMessage::Dispose() {
    disposed = true;
    context.clear();
    headers.Clear();
}

std::string HttpMessage::BodyConverter(const Bytes *bytes, const HttpHeaders &headers) {
    if (!bytes)
        return "";
    const ContentType type(headers.Find("Content-Type").value_or("text/plain"));
    return type.IsBinary() ? ToBase64(*bytes) : DecodeText(*bytes, type.charset);
}

Value HttpMessage::MemberOf(const Value &form, std::string_view name) {
    const Value *member = form.AsDictionary().Find(name);
    return member ? *member : Value();
}

template class BaseHttpContent<>;

}
