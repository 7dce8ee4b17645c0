/*
 * Builds a request from its options: copies the query and the headers, encodes the body as its
 * content type demands, and compresses a long one. The content type and encoding live only in
 * `Headers`, so they must be set before SetBody, which reads the type back from there. BuildUrl
 * joins the query to the URL only when it is asked for.
 */
#include "GameServices/net/NetworkRequest.h"

#include "Foundation/Lenient.h"
#include "Foundation/Text.h"
#include "Foundation/Uri.h"
#include "GameServices/data/Data.h"
#include "GameServices/net/NetworkUtils.h"

namespace gs::net {

namespace {

constexpr std::string_view contentTypeHeader = "Content-Type";
constexpr std::string_view contentEncodingHeader = "Content-Encoding";

void SetOrRemove(const Dictionary &headers, std::string_view name, const OptionalText &value) {
    if (value)
        headers.Set(name, *value);
    else
        headers.Remove(name);
}

// The copy keeps later header changes out of the caller's dictionary. Null becomes an empty
// dictionary, so that headers can be set in it.
Dictionary OwnCopy(const Dictionary &texts) { return texts ? data::Data::Clone(texts) : Dictionary(); }

}

std::string_view VerbOf(NetworkRequestMethod method) { return method == NetworkRequestMethod::Post ? "POST" : "GET"; }

NetworkRequest::NetworkRequest() : NetworkRequest(Options()) {}

NetworkRequest::NetworkRequest(Options options)
    : RequestId(options.requestId), Method(options.method), Url(std::move(options.url)),
      Query(OwnCopy(options.queryParams)), Headers(OwnCopy(options.headers)), Timeout(options.timeout),
      Callback(std::move(options.callback)), DownloadStream(std::move(options.downloadStream)),
      StreamUseAsync(options.streamUseAsync), UseHttpContinue(options.useHttpContinue),
      IgnoreConnectivity(options.ignoreConnectivity), IsBodyCompressed(options.compressBody) {
    // Comes after the headers are copied, so these two options win over entries of the same name,
    // and a null option removes the entry.
    SetContentType(options.contentType);
    SetContentEncoding(options.encoding);
    if (options.body.IsNull())
        return;
    SetBody(options.body);
    // A body of 200 bytes is sent as it is, one of 201 is compressed.
    const bool compresses = IsBodyCompressed && Body.size() > GzipMinLength;
    if (compresses)
        Body = CompressRequest(Body);
    // The header must tell what `Body` now holds, so with a body this replaces the encoding from
    // the options. Without a body, that encoding stays.
    SetContentEncoding(std::string(compresses ? ContentEncodingGzip : ContentEncodingNone));
}

void NetworkRequest::SetBody(const Value &body) {
    // The type is compared as a whole: "application/json; charset=utf-8" does not count as JSON,
    // and its body must be a text.
    if (ContentType() == ContentTypeJson) {
        SetJSONBody(body);
    } else if (ContentType() == ContentTypeWWWForm) {
        // `RawBodyString` keeps the readable form, since the constructor may compress `Body`
        // afterwards.
        RawBodyString = NetworkUtils::ToQueryString(NetworkUtils::ToNameValueCollection(body.AsDictionary()), true);
        Body = ByteView(*RawBodyString).Copy();
    } else if (body.IsText()) {
        Body = ByteView(body.AsText()).Copy();
    } else {
        throw APIError("Body isn't either a JSON or a WWWForm or a string");
    }
}

void NetworkRequest::SetJSONBody(const Value &value) {
    SetContentType(std::string(ContentTypeJson));
    RawBodyString = data::JSON::Stringify(value);
    Body = ByteView(*RawBodyString).Copy();
}

OptionalText NetworkRequest::ContentType() const { return Lenient<std::string>(Headers, contentTypeHeader); }

void NetworkRequest::SetContentType(const OptionalText &type) { SetOrRemove(Headers, contentTypeHeader, type); }

OptionalText NetworkRequest::ContentEncoding() const { return Lenient<std::string>(Headers, contentEncodingHeader); }

void NetworkRequest::SetContentEncoding(const OptionalText &encoding) {
    SetOrRemove(Headers, contentEncodingHeader, encoding);
}

OptionalText NetworkRequest::Date() const { return Lenient<std::string>(Headers, "X-GS-Date"); }

std::string NetworkRequest::BuildUrl() const {
    if (Url.empty())
        throw MissingReferenceError("Url must not be null");
    const std::string query = NetworkUtils::ToQueryString(Query, true);
    // A URL that already ends in '?' needs no separator.
    if (query.empty() || Url.ends_with('?'))
        return Url + query;
    // With the query "b=1", "/a" becomes "/a?b=1", and "/a?c=2" becomes "/a?c=2&b=1".
    return Url + (Contains(Url, "?") ? '&' : '?') + query;
}

std::string NetworkRequest::ToString() const {
    return Format("Url: {0}\nQuery: {1}\nBody: {2}\nCompressed: {3}{4}", Url, data::JSON::Stringify(Query),
                  RawBodyString, IsBodyCompressed, RequestId == noRequestId ? "" : Format("\nId: {0}", RequestId));
}

}
