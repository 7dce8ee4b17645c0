#pragma once

#include "CommonSdk/Http/HttpHeaders.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Bytes.h"

#include <any>
#include <map>

namespace Kelvane::CommonSdk {

// The common part of requests and responses, whatever their body is.
class HttpMessage {
public:
    virtual ~HttpMessage();

    const HttpHeaders &Headers() const { return headers; }
    void SetHeaders(HttpHeaders newHeaders) { headers = std::move(newHeaders); }

    // Notes for code that handles the message. They are neither sent nor stored, and copies don't have them.
    void SetContext(std::string_view key, std::any value) {
        context.insert_or_assign(std::string(key), std::move(value));
    }
    // Returns the value that SetContext has stored under this key, or C() if there is none. Throws a CastError if the
    // value has another type.
    template <typename C>
    C GetContext(std::string_view key) const {
        const auto note = context.find(key);
        if (note == context.end())
            return C();
        if (const C *value = std::any_cast<C>(&note->second))
            return *value;
        throw CastError("The context holds another type under " + note->first);
    }

    // The body as text, for log lines.
    virtual std::string BodyAsString() const = 0;
    virtual void Dispose();

protected:
    bool Disposed() const { return disposed; }
    // Turns bytes into text, by the content type: Base64 for binary ones. `bytes` may be null. Throws if the content
    // type or character set cannot be read.
    static std::string BodyConverter(const Bytes *bytes, const HttpHeaders &headers);
    // A member of a stored message; null if it is missing.
    static Value MemberOf(const Value &form, std::string_view name);

private:
    bool disposed = false;
    std::map<std::string, std::any, std::less<>> context;
    HttpHeaders headers;
};

template <typename T>
using HttpBody = std::conditional_t<std::is_void_v<T>, Bytes, T>;
// Copies of a message share its body. Null if there is no body.
template <typename T = void>
using HttpBodyPtr = std::shared_ptr<const HttpBody<T>>;
// Makes the body each time it is read, so that a body which is never sent costs nothing.
template <typename T = void>
using HttpBodyFunc = std::function<HttpBody<T>()>;

// A message with its body: bytes, or a record of type T that the JSON layer writes and reads.
template <typename T = void>
class BaseHttpContent : public HttpMessage {
public:
    // The stored body, or the one that bodyFunc makes if none is stored. Null if there is neither.
    HttpBodyPtr<T> Body() const { return body ? body : BodyToSend(); }
    void SetBody(HttpBodyPtr<T> newBody) { body = std::move(newBody); }
    const HttpBodyFunc<T> &BodyFunc() const { return bodyFunc; }
    void SetBodyFunc(HttpBodyFunc<T> function) { bodyFunc = std::move(function); }
    HttpBodyPtr<T> BodyToSend() const { return bodyFunc ? std::make_shared<const HttpBody<T>>(bodyFunc()) : body; }

    std::string BodyAsString() const override {
        const HttpBodyPtr<T> shown = BodyToSend();
        if constexpr (std::is_void_v<T>)
            return BodyConverter(shown.get(), Headers());
        else
            return shown ? ToJson(*shown) : "";
    }
    void Dispose() override {
        if (Disposed())
            return;
        HttpMessage::Dispose();
        body = nullptr;
        bodyFunc = nullptr;
    }

protected:
    // The members "Headers" and "Body" of the form in which messages are stored.
    Dictionary WriteContent() const {
        Value form;
        if (const HttpBodyPtr<T> resolved = Body()) {
            if constexpr (std::is_void_v<T>)
                form = ToBase64(*resolved);
            else
                form = Detail::WriteRecord(FieldType::Of<T>(), resolved.get(), {});
        }
        return {{"Headers", Headers().ToValue()}, {"Body", form}};
    }
    void ReadContent(const Value &message) {
        SetHeaders(HttpHeaders::FromValue(MemberOf(message, "Headers")));
        const Value form = MemberOf(message, "Body");
        if (form.IsNull())
            return;
        const auto read = std::make_shared<HttpBody<T>>();
        if constexpr (std::is_void_v<T>)
            *read = FromBase64(form.AsText());
        else
            Detail::ReadRecord(FieldType::Of<T>(), read.get(), form);
        body = read;
    }

private:
    HttpBodyPtr<T> body;
    HttpBodyFunc<T> bodyFunc;
};

extern template class BaseHttpContent<>;

}
