#pragma once

#include "CommonSdk/Http/HttpRequest.h"

namespace Kelvane::CommonSdk {

template <typename T = void>
class HttpResponse;
template <typename T = void>
class HttpResponseBuilder;
template <typename T = void>
using HttpResponsePtr = std::shared_ptr<HttpResponse<T>>;

namespace Detail {
std::string ResponseText(int32_t statusCode, const HttpMessage &message);
}

// A server's response, whatever the status, even 404 or 500. The body of an HttpResponse<> is the bytes. An
// HttpResponse<T> has them as its RawBody, and a T as its body, but only if the status is 200 to 299.
template <typename T>
class HttpResponse final : public BaseHttpContent<T> {
    static constexpr bool isRaw = std::is_void_v<T>;

public:
    int32_t StatusCode() const { return statusCode; }
    bool IsSuccess() const { return statusCode >= 200 && statusCode < 300; }
    // The request as it was sent; may be null.
    const HttpRequestPtr<> &Request() const { return request; }
    const HttpBodyPtr<> &RawBody() const
        requires(!isRaw)
    {
        return rawBody;
    }

    std::string BodyAsString() const override {
        if (rawBody && !this->Body())
            return this->BodyConverter(rawBody.get(), this->Headers());
        return BaseHttpContent<T>::BodyAsString();
    }
    std::string ToString() const { return Detail::ResponseText(statusCode, *this); }
    // Frees everything but the status.
    void Dispose() override {
        BaseHttpContent<T>::Dispose();
        request = nullptr;
        rawBody = nullptr;
    }

    // The response as a tree, for storing it, without the raw body. FromValue throws if the tree is no response.
    Value ToValue() const {
        const Dictionary form = this->WriteContent();
        form.Set("StatusCode", statusCode);
        form.Set("Request", request ? request->ToValue() : Value());
        return form;
    }
    static HttpResponsePtr<T> FromValue(const Value &form) {
        const auto response = std::make_shared<HttpResponse>();
        response->ReadContent(form);
        response->statusCode = Convert<int32_t>(HttpResponse::MemberOf(form, "StatusCode"));
        if (const Value request = HttpResponse::MemberOf(form, "Request"); !request.IsNull())
            response->request = HttpRequest<>::FromValue(request);
        return response;
    }

private:
    friend HttpResponseBuilder<T>;

    int32_t statusCode = 0;
    HttpRequestPtr<> request;
    HttpBodyPtr<> rawBody;
};

// Makes responses, and changed copies of them.
template <typename T>
class HttpResponseBuilder {
    static constexpr bool isRaw = std::is_void_v<T>;

public:
    // The request may be null.
    static HttpResponseBuilder Create(HttpRequestPtr<> request) {
        HttpResponseBuilder builder;
        builder.draft.request = std::move(request);
        return builder;
    }
    // Copies everything from the response, but the body only if it has this builder's type. The body of a raw response
    // becomes the RawBody of a typed one.
    template <typename Other>
    static HttpResponseBuilder From(const HttpResponse<Other> &response) {
        HttpResponseBuilder builder = Create(response.Request());
        builder.StatusCode(response.StatusCode()).Headers(response.Headers());
        if constexpr (std::same_as<Other, T>) {
            builder.Body(response.Body());
            builder.draft.rawBody = response.rawBody;
        } else if constexpr (std::is_void_v<Other>) {
            builder.RawBody(response.Body());
        }
        return builder;
    }

    HttpResponseBuilder &StatusCode(int32_t statusCode) {
        draft.statusCode = statusCode;
        return *this;
    }
    // Replaces all earlier headers.
    HttpResponseBuilder &Headers(HttpHeaders newHeaders) {
        headers = std::move(newHeaders);
        return *this;
    }
    HttpResponseBuilder &AddHeader(std::string_view name, std::string_view value) {
        headers.Set(name, value);
        return *this;
    }
    HttpResponseBuilder &Body(HttpBody<T> body) { return Body(std::make_shared<const HttpBody<T>>(std::move(body))); }
    HttpResponseBuilder &Body(HttpBodyPtr<T> sharedBody) {
        draft.SetBody(std::move(sharedBody));
        return *this;
    }
    HttpResponseBuilder &RawBody(HttpBodyPtr<> bytes)
        requires(!isRaw)
    {
        draft.rawBody = std::move(bytes);
        return *this;
    }

    HttpResponsePtr<T> Build() const {
        const auto response = std::make_shared<HttpResponse<T>>(draft);
        response->SetHeaders(headers);
        return response;
    }

private:
    HttpResponseBuilder() = default;

    HttpResponse<T> draft;
    HttpHeaders headers;
};

}
