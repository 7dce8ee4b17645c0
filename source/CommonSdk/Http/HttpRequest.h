#pragma once

#include "CommonSdk/Http/HttpContent.h"
#include "Foundation/Uri.h"

namespace Kelvane::CommonSdk {

// The values have the names that are sent, so NameOf returns the text for a request.
enum class HttpRequestMethod : int32_t { GET, POST, PUT, PATCH, DELETE, HEAD };

template <typename T = void>
class HttpRequest;
template <typename T = void>
class HttpRequestBuilder;
template <typename T = void>
using HttpRequestPtr = std::shared_ptr<HttpRequest<T>>;

namespace Detail {

// The parts of a request besides its headers and body.
struct RequestLine {
    HttpRequestMethod method = HttpRequestMethod::GET;
    Uri uri;
    std::optional<int32_t> timeout;
    bool ignoreNetworkState = false;
    bool loggingDisabled = false;

    // Returns false, after a warning, if the method allows no body.
    bool AcceptsBody() const;
    std::string ToString(const HttpMessage &message) const;
    void Write(const Dictionary &form) const;
    static RequestLine Read(const Dictionary &form);
};

}

// One request, made by an HttpRequestBuilder. Only a raw HttpRequest<>, whose body is bytes, is sent; JsonHttpService
// turns a request whose body is a record into a raw one.
template <typename T>
class HttpRequest final : public BaseHttpContent<T> {
public:
    explicit HttpRequest(Detail::RequestLine line) : line(std::move(line)) {}

    HttpRequestMethod Method() const { return line.method; }
    const Foundation::Uri &Uri() const { return line.uri; }
    // In milliseconds. Without a value the global time-out applies.
    std::optional<int32_t> Timeout() const { return line.timeout; }
    // Whether the request is sent even if the network counts as offline.
    bool IgnoreNetworkState() const { return line.ignoreNetworkState; }
    // If so, the response isn't logged either.
    bool LoggingDisabled() const { return line.loggingDisabled; }
    void SetIgnoreNetworkState(bool value)
        requires(!std::is_void_v<T>)
    {
        line.ignoreNetworkState = value;
    }
    void SetLoggingDisabled(bool value)
        requires(!std::is_void_v<T>)
    {
        line.loggingDisabled = value;
    }

    std::string ToString() const { return line.ToString(*this); }

    // The request as a tree, for storing it. FromValue throws if the tree is no request.
    Value ToValue() const {
        const Dictionary form = this->WriteContent();
        line.Write(form);
        return form;
    }
    static HttpRequestPtr<T> FromValue(const Value &form) {
        const auto request = std::make_shared<HttpRequest>(Detail::RequestLine::Read(form.AsDictionary()));
        request->ReadContent(form);
        return request;
    }

private:
    template <typename>
    friend class HttpRequestBuilder;

    Detail::RequestLine line;
};

// Builds requests, any number of them:
//
//     HttpRequestBuilder<>::Get(address).Header("Accept", "image/png").Timeout(5000).Build()
//     HttpRequestBuilder<InviteRequest>::Post(address).Body(invite).Build()
//
// An address may be given as text, which throws a FormatError if it is no absolute address.
template <typename T>
class HttpRequestBuilder {
    static constexpr bool isRaw = std::is_void_v<T>;

public:
    struct Address : Foundation::Uri {
        Address(Foundation::Uri uri) : Foundation::Uri(std::move(uri)) {}
        Address(const std::convertible_to<std::string_view> auto &text) : Foundation::Uri(text) {}
    };

    static HttpRequestBuilder Get(Address uri) { return {{HttpRequestMethod::GET, std::move(uri)}}; }
    static HttpRequestBuilder Post(Address uri) { return {{HttpRequestMethod::POST, std::move(uri)}}; }
    static HttpRequestBuilder Put(Address uri) { return {{HttpRequestMethod::PUT, std::move(uri)}}; }
    static HttpRequestBuilder Patch(Address uri) { return {{HttpRequestMethod::PATCH, std::move(uri)}}; }
    static HttpRequestBuilder Delete(Address uri) { return {{HttpRequestMethod::DELETE, std::move(uri)}}; }
    static HttpRequestBuilder Head(Address uri)
        requires isRaw
    {
        return {{HttpRequestMethod::HEAD, std::move(uri)}};
    }
    // Copies everything from the request, but the body only if it has this builder's type.
    template <typename Other>
    static HttpRequestBuilder From(const HttpRequest<Other> &request) {
        HttpRequestBuilder builder(request.line);
        builder.headers = request.Headers();
        if constexpr (std::same_as<Other, T>) {
            builder.bodyFunc = request.BodyFunc();
            builder.body = builder.bodyFunc ? nullptr : request.Body();
        }
        return builder;
    }

    HttpRequestBuilder &Method(HttpRequestMethod newMethod) { return With(line.method, newMethod); }
    HttpRequestBuilder &Uri(Address newUri) { return With(line.uri, std::move(newUri)); }
    HttpRequestBuilder &Timeout(std::optional<int32_t> milliseconds) { return With(line.timeout, milliseconds); }
    HttpRequestBuilder &IgnoreNetworkState() { return With(line.ignoreNetworkState, true); }
    HttpRequestBuilder &DisableLogging() { return With(line.loggingDisabled, true); }

    HttpRequestBuilder &Header(std::string_view name, std::string_view value) {
        headers.Set(name, value);
        return *this;
    }
    HttpRequestBuilder &AddHeader(std::string_view name, std::string_view value) { return Header(name, value); }
    // A raw builder (T is void) adds the new headers to its own; any other builder replaces its own.
    HttpRequestBuilder &Headers(const HttpHeaders &newHeaders) {
        if (!isRaw)
            headers.Clear();
        headers.Merge(newHeaders);
        return *this;
    }
    HttpRequestBuilder &ClearHeaders()
        requires isRaw
    {
        return With(headers, HttpHeaders());
    }
    HttpRequestBuilder &ClearHeader()
        requires(!isRaw)
    {
        return With(headers, HttpHeaders());
    }

    // Only POST, PUT and PATCH have a body; for other methods it is dropped with a warning.
    HttpRequestBuilder &Body(HttpBody<T> newBody) {
        return With(body, std::make_shared<const HttpBody<T>>(std::move(newBody)));
    }
    HttpRequestBuilder &Body(HttpBodyPtr<T> sharedBody) { return With(body, std::move(sharedBody)); }
    template <std::invocable F>
    HttpRequestBuilder &Body(F function) {
        return With(bodyFunc, std::move(function));
    }

    HttpRequestPtr<T> Build() const {
        const auto request = std::make_shared<HttpRequest<T>>(line);
        request->SetHeaders(headers);
        if ((body || bodyFunc) && line.AcceptsBody()) {
            request->SetBody(body);
            request->SetBodyFunc(bodyFunc);
        }
        return request;
    }

private:
    HttpRequestBuilder(Detail::RequestLine line) : line(std::move(line)) {}

    HttpRequestBuilder &With(auto &member, auto &&value) {
        member = std::forward<decltype(value)>(value);
        return *this;
    }

    Detail::RequestLine line;
    HttpHeaders headers;
    HttpBodyPtr<T> body;
    HttpBodyFunc<T> bodyFunc;
};

}
