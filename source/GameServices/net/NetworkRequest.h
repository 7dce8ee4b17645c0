#pragma once

#include "Foundation/Signal.h"
#include "Foundation/Streams.h"
#include "GameServices/net/NetworkResponse.h"

namespace Hostside {
class CookieJar;
}

namespace gs::net {

enum class NetworkRequestMethod { Get, Post };

// "GET" or "POST".
std::string_view VerbOf(NetworkRequestMethod method);

// An HTTP request, as it is handed to the network.
//
//     network.Load(NetworkRequest({.url = address, .downloadStream = file, .callback = {this, &Notes::OnLoaded}}));
class NetworkRequest {
public:
    using ResponseCallback = Delegate<void(const NetworkResponse &response)>;

    static constexpr std::string_view ContentTypeJson = "application/json";
    static constexpr std::string_view ContentTypeWWWForm = "application/x-www-form-urlencoded";
    static constexpr std::string_view ContentTypeOctetStream = "application/octet-stream";
    static constexpr std::string_view ContentEncodingNone = "identity";
    static constexpr std::string_view ContentEncodingGzip = "gzip";
    // Only bodies longer than this are compressed.
    static constexpr size_t GzipMinLength = 200;

    struct Options {
        std::string url;
        NetworkRequestMethod method = NetworkRequestMethod::Get;
        Dictionary queryParams = nullptr;
        Dictionary headers = nullptr;
        OptionalText contentType{ContentTypeOctetStream};
        OptionalText encoding{ContentEncodingNone};
        int32_t timeout = 5000;
        uint32_t requestId = noRequestId;
        // Depends on the content type: any tree for JSON, a dictionary for a form, otherwise a text.
        Value body;
        std::shared_ptr<Stream> downloadStream;
        bool streamUseAsync = false;
        ResponseCallback callback;
        bool useHttpContinue = true;
        bool ignoreConnectivity = false;
        bool compressBody = true;
    };

    NetworkRequest();
    // Throws an APIError if the body does not fit its content type.
    explicit NetworkRequest(Options options);

    // The content type, the encoding and the date are stored in the headers.
    OptionalText ContentType() const;
    void SetContentType(const OptionalText &type);
    OptionalText ContentEncoding() const;
    void SetContentEncoding(const OptionalText &encoding);
    OptionalText Date() const;

    // A body that is set here is never compressed.
    void SetJSONBody(const Value &value);
    static Bytes CompressRequest(ByteView bytes) { return GZipCompress(bytes); }
    // Returns the URL with the query. Throws a MissingReferenceError if there is no URL.
    std::string BuildUrl() const;
    std::string ToString() const;

    uint32_t RequestId;
    NetworkRequestMethod Method;
    std::string Url;
    // All values are texts.
    Dictionary Query;
    Dictionary Headers;
    Bytes Body;
    // In milliseconds, counted while no data moves.
    int32_t Timeout;
    ResponseCallback Callback;
    // The cookies that the caller's requests share. Only DefaultNetwork uses them.
    std::shared_ptr<Hostside::CookieJar> HttpStateContainer;
    // The body of the answer is written to this stream, whatever the status. The stream has every byte when the
    // callback comes, and is left open.
    std::shared_ptr<Stream> DownloadStream;
    // If true, the stream is written on another thread.
    bool StreamUseAsync;
    bool UseHttpContinue;
    bool IgnoreConnectivity;
    // Whether compression was asked for, even if the body was too short for it.
    bool IsBodyCompressed;
    // The text of a JSON body or a form.
    OptionalText RawBodyString;

private:
    void SetBody(const Value &body);
};

}
