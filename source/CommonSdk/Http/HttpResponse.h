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

// What a server has answered, with any status: 404 and 500 are answers too. The plain HttpResponse<> has the bytes as
// its body. A typed one has a body only when the status is 200 to 299, and the bytes beside it.
template <typename T>
class HttpResponse final : public BaseHttpContent<T> {
    static constexpr bool isRaw = std::is_void_v<T>;

public:
    int32_t StatusCode() const { return statusCode; }
    bool IsSuccess() const { return statusCode >= 200 && statusCode < 300; }
    // As it was sent. May be none.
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
    // The status stays.
    void Dispose() override {
        BaseHttpContent<T>::Dispose();
        request = nullptr;
        rawBody = nullptr;
    }

    // The form in which it is stored, without the raw body. A tree that is none of a response is an error.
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
    // The request may be none.
    static HttpResponseBuilder Create(HttpRequestPtr<> request) {
        HttpResponseBuilder builder;
        builder.draft.request = std::move(request);
        return builder;
    }
    // Takes all over; the body only where it is of this builder's type. That of a plain response becomes the raw body
    // of a typed one.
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
    // In place of all earlier ones.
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
