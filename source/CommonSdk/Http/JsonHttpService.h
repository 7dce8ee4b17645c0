#pragma once

#include "CommonSdk/Http/HttpService.h"

namespace Kelvane::CommonSdk {

namespace Detail {

template <typename Res>
struct AnswerOf {
    using Type = Res;
    static constexpr bool mayBeAbsent = false;
};
template <typename Res>
struct AnswerOf<std::optional<Res>> {
    using Type = Res;
    static constexpr bool mayBeAbsent = true;
};

// Who reads a response: JsonHttpService or a function of JsonHttpServiceExtensions. They log under different names and
// fail with different exceptions.
enum class JsonReading { Service, Extension };

// Fills the record from the body. Returns false if the response has no body and needs none.
bool ReadJsonAnswer(const HttpResponse<> &response, JsonReading reading, bool mayBeAbsent,
                    const std::function<void(std::string_view text)> &populate);

template <typename Res>
HttpFuture<typename AnswerOf<Res>::Type> Deserialize(const HttpFuture<> &future, const JsonSettings &settings,
                                                     JsonReading reading) {
    using Record = typename AnswerOf<Res>::Type;
    return future->Then([settings, reading](const HttpResponsePtr<> &response) {
        auto builder = HttpResponseBuilder<Record>::From(*response);
        Record record{};
        const auto populate = [&](std::string_view text) { Populate(text, record); };
        if (response->IsSuccess() && ReadJsonAnswer(*response, reading, AnswerOf<Res>::mayBeAbsent, populate))
            builder.Body(std::move(record));
        return builder.Build();
    });
}

}

// HTTP with described records as bodies.
//
//     http.Request<FriendsResponse>(HttpRequestBuilder<>::Get(address).Build())
//     http.Request<Invite>(HttpRequestBuilder<InviteRequest>::Post(address).Body(invite).Build())
//     http.Request(HttpRequestBuilder<Report>::Post(address).Body(report).Build())
//
// Without a record type for the response, its body is the raw bytes. With one, only a response with a status of 200 to
// 299 has a body; if that is empty or null, the future fails with an HttpServiceException. Ask for a
// std::optional<Record> to allow this: the result is still a response of Record, but without a body.
class ITypedHttpService {
public:
    virtual ~ITypedHttpService() = default;

    template <typename Res = void, typename Req>
    HttpFuture<typename Detail::AnswerOf<Res>::Type> Request(const HttpRequestPtr<Req> &request) {
        auto builder = HttpRequestBuilder<>::From(*request);
        if (!request->Headers().ContainsKey("Accept"))
            builder.Header("Accept", "application/json");
        if constexpr (!std::is_void_v<Req>) {
            if (!request->Headers().ContainsKey("Content-Type"))
                builder.Header("Content-Type", "application/json");
            if (request->BodyFunc() || request->Body())
                builder.Body([request, settings = BodySettings()] {
                    return ByteView(ToJson(*request->BodyToSend(), AdvancedFormatting::None, settings)).Copy();
                });
        }
        if constexpr (std::is_void_v<Res>)
            return Send(builder.Build());
        else
            return Detail::Deserialize<Res>(Send(builder.Build()), SerializerSettings(), Detail::JsonReading::Service);
    }

private:
    virtual HttpFuture<> Send(const HttpRequestPtr<> &request) = 0;
    virtual const JsonSettings &SerializerSettings() const = 0;
    // The settings for writing request bodies. Only namesEnums comes from SerializerSettings; empty fields are always
    // written.
    JsonSettings BodySettings() const;
};

class JsonHttpService : public ITypedHttpService {
public:
    explicit JsonHttpService(std::shared_ptr<IHttpService> service, JsonSettings serializerSettings = {})
        : service(std::move(service)), serializerSettings(std::move(serializerSettings)) {}

private:
    HttpFuture<> Send(const HttpRequestPtr<> &request) override { return service->Request(request); }
    const JsonSettings &SerializerSettings() const override { return serializerSettings; }

    std::shared_ptr<IHttpService> service;
    JsonSettings serializerSettings;
};

}
