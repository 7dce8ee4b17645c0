/*
 * Collects the parts of a multipart request in memory and writes them into one body when Build is
 * called. Headers go to the part added last, so the order of calls matters: first the request's
 * headers, then each part followed by its own. Build leaves the parts in place.
 */
#include "CommonSdk/Http/MultipartRequestBuilder.h"

#include "Foundation/Text.h"

namespace Kelvane::CommonSdk {

std::string_view RfcName(MultipartSubtype subtype) {
    return subtype == MultipartSubtype::Mixed ? "mixed" : "form-data";
}

void Detail::MultipartRequest::SetHeader(std::string_view name, std::string_view value) {
    // A line break would end the header early and let the rest of the value pass as another header
    // or as the body.
    if (name.find_first_of("\r\n") != name.npos || value.find_first_of("\r\n") != value.npos)
        throw ArgumentError("A header is one line");
    if (parts.empty())
        builder.Header(name, value);
    else
        parts.back().headers.Set(name, value);
}

void Detail::MultipartRequest::AddPart(std::string_view contentType, ByteView body) {
    // The part must be in the list before SetHeader runs, or its type would go to the previous
    // part or to the request.
    parts.push_back({body.Copy()});
    SetHeader("Content-Type", contentType);
}

HttpRequestPtr<> Detail::MultipartRequest::Build() {
    const std::string boundary = ToText(Uuid::Random());
    MemoryStream body;
    for (const PartThing &part : parts) {
        WriteLine(body, "--" + boundary);
        for (const auto &[name, value] : part.headers)
            WriteLine(body, name + ": " + value);
        // The empty line ends the headers, and is needed even if there are none.
        WriteLine(body, "");
        body.Write(part.body);
        // A boundary must start on a new line, whatever the body ends with.
        WriteLine(body, "");
    }
    WriteLine(body, "--" + boundary + "--");
    // Content-Type is set only now because it has to name the boundary that was just written.
    return builder.Header("Content-Type", "multipart/" + std::string(RfcName(subtype)) + "; boundary=" + boundary)
        .Body(body.TakeContent())
        .Build();
}

// The three characters that would end the name or its line are written as browsers write them.
static std::string QuotedFormName(std::string_view name) {
    // For example, the name a"b gives "a%22b", with the outer quotes included.
    return '"' + Replace(Replace(Replace(name, "\"", "%22"), "\r", "%0D"), "\n", "%0A") + '"';
}

// Describes the last part, so it has to follow the call of Part. Line breaks in the names are
// already replaced when Header checks for them.
FormDataMultipartRequestBuilder &FormDataMultipartRequestBuilder::Named(std::string_view name, FileName filename) {
    return Header("Content-Disposition", "form-data; name=" + QuotedFormName(name) +
                                             (filename ? "; filename=" + QuotedFormName(*filename) : ""));
}

}
