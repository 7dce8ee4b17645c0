#pragma once

#include "CommonSdk/Http/HttpRequest.h"
#include "CommonSdk/Utils/StreamExtensions.h"

namespace Kelvane::CommonSdk {

enum class MultipartSubtype : int32_t { Mixed, FormData };
// The name in the content type: "mixed", "form-data".
std::string_view RfcName(MultipartSubtype subtype);

namespace Detail {

// A POST request and the parts of its body that were added so far.
class MultipartRequest {
public:
    MultipartRequest(const Uri &uri, MultipartSubtype subtype)
        : subtype(subtype), builder(HttpRequestBuilder<>::Post(uri)) {}

    void SetHeader(std::string_view name, std::string_view value);
    void AddPart(std::string_view contentType, ByteView body);
    HttpRequestPtr<> Build();

private:
    struct PartThing {
        Bytes body;
        HttpHeaders headers;
    };

    MultipartSubtype subtype;
    std::vector<PartThing> parts;
    HttpRequestBuilder<> builder;
};

}

// Builds a POST request whose body has several parts (RFC 2046). Builder is the subclass.
template <typename Builder>
class AbstractMultipartRequestBuilder {
public:
    using Address = HttpRequestBuilder<>::Address;

    static constexpr std::string_view TextType = "text/plain; charset=UTF-8";
    static constexpr std::string_view JsonType = "application/json; charset=UTF-8";

    // Sets a header of the last part, or, before the first part, of the request. Throws an ArgumentError for line
    // breaks.
    Builder &Header(std::string_view name, std::string_view value) {
        request.SetHeader(name, value);
        return static_cast<Builder &>(*this);
    }
    Builder &Part(std::string_view contentType, ByteView body) {
        request.AddPart(contentType, body);
        return static_cast<Builder &>(*this);
    }
    Builder &Part(std::string_view contentType, Stream &body) { return Part(contentType, ToByteArray(body)); }
    Builder &StringPart(std::string_view text) { return Part(TextType, text); }
    template <typename T>
    Builder &JsonPart(const T &value) {
        return Part(JsonType, ToJson(value));
    }

    // Each request gets a new boundary.
    HttpRequestPtr<> Build() { return request.Build(); }

protected:
    AbstractMultipartRequestBuilder(const Uri &uri, MultipartSubtype subtype) : request(uri, subtype) {}

private:
    Detail::MultipartRequest request;
};

class MixedMultipartRequestBuilder : public AbstractMultipartRequestBuilder<MixedMultipartRequestBuilder> {
public:
    static MixedMultipartRequestBuilder Create(const Address &uri) { return {uri, MultipartSubtype::Mixed}; }

private:
    MixedMultipartRequestBuilder(const Uri &uri, MultipartSubtype subtype)
        : AbstractMultipartRequestBuilder(uri, subtype) {}
};

// The parts are named fields and files, as a web form sends them.
class FormDataMultipartRequestBuilder : public AbstractMultipartRequestBuilder<FormDataMultipartRequestBuilder> {
public:
    using Self = FormDataMultipartRequestBuilder;
    using FileName = std::optional<std::string_view>;

    static Self Create(const Address &uri) { return Self(uri); }

    Self &FormField(std::string_view name, std::string_view contentType, ByteView body, FileName filename = {}) {
        return Part(contentType, body).Named(name, filename);
    }
    Self &FormField(std::string_view name, std::string_view contentType, Stream &body, FileName filename = {}) {
        return Part(contentType, body).Named(name, filename);
    }
    Self &StringFormField(std::string_view name, std::string_view text, FileName filename = {}) {
        return StringPart(text).Named(name, filename);
    }
    template <typename T>
    Self &JsonFormField(std::string_view name, const T &value, FileName filename = {}) {
        return JsonPart(value).Named(name, filename);
    }

private:
    explicit FormDataMultipartRequestBuilder(const Uri &uri)
        : AbstractMultipartRequestBuilder(uri, MultipartSubtype::FormData) {}

    Self &Named(std::string_view name, FileName filename);
};

}
