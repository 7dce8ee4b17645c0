#pragma once

#include "AuthSdk/IAuthService.h"
#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Http/JsonHttpService.h"
#include "CommonSdk/Logging/Logger.h"
#include "SocialFrameSdk/ServiceError.h"

#include <filesystem>

// What the clients of the social services have in common: they speak JSON as the player who is logged in. A client only
// adds its operations and records; WendalShortUrlSdk is a short example.
//
// SocialInjector.h has the clients' settings, injector, Init and Service.
namespace Kelvane::SocialFrameSdk {

using CommonSdk::FuturePtr;

struct ClientParts {
    Uri endpoint;
    std::shared_ptr<CommonSdk::IExecutor> executor;
    std::shared_ptr<AuthSdk::IAuthService> authService;
    CommonSdk::JsonSettings serializerSettings;
};

// Tells which statuses are a success.
using Accepted = bool (*)(int32_t status);
template <int32_t... statuses>
bool Only(int32_t status) {
    return ((status == statuses) || ...);
}
inline bool AnySuccess(int32_t status) { return status >= 200 && status < 300; }

class SocialClient : public Target {
protected:
    SocialClient(ClientParts parts, std::string_view logCategory);

    CommonSdk::IExecutor &Executor() const { return *parts.executor; }
    CommonSdk::Logger &Log() const { return log; }
    // For requests that don't go through Send.
    CommonSdk::JsonHttpService &Http() { return http; }
    // If nobody is logged in, this fails or waits, depending on the account client's settings.
    FuturePtr<std::string> PlayerId() const;

    // Returns a URL below the endpoint. Each part is escaped; missing parts are left out. Throws an ArgumentError for
    // "." and "..", which would lead elsewhere.
    Uri Address(const std::vector<std::optional<std::string>> &pathParts) const {
        return AddressBelow(parts.endpoint, pathParts);
    }
    static Uri AddressBelow(const Uri &endpoint, const std::vector<std::optional<std::string>> &pathParts);

    // Once there is a player, sends the request that makeRequest returns. If makeRequest has a parameter, it gets the
    // player's id. The future has the response, whatever its status, and fails if makeRequest throws. Res is as for
    // JsonHttpService::Request.
    template <typename Res = void, typename MakeRequest>
    auto Send(MakeRequest makeRequest) {
        return PlayerId()->Then(WhileAlive([this, makeRequest = std::move(makeRequest)](const std::string &playerId) {
            if constexpr (std::invocable<const MakeRequest &>)
                return http.template Request<Res>(makeRequest());
            else
                return http.template Request<Res>(makeRequest(playerId));
        }));
    }

    // Like Send, but makes the request at once, without waiting for the player's id.
    template <typename Res = void, typename MakeRequest>
    auto SendAtOnce(MakeRequest makeRequest) {
        return CommonSdk::CompletedFuture(Executor())->Then([this, makeRequest = std::move(makeRequest)] {
            return http.template Request<Res>(makeRequest());
        });
    }

    // Sends a request. The future has the record from the answer, or true if Res is void. If the status isn't accepted,
    // it fails with a Refusal made of the answer's body. Other failures are logged, too.
    template <typename Res, typename Refusal, typename MakeRequest>
    auto Call(MakeRequest makeRequest, Accepted accepted = &Only<200>) {
        return Send<Res>(std::move(makeRequest))
            ->Catch(Delegate(this, &SocialClient::HandleException))
            ->Then([accepted](const CommonSdk::HttpResponsePtr<Res> &response) {
                if (!accepted(response->StatusCode()))
                    throw Refusal(RawText(*response));
                if constexpr (std::is_void_v<Res>)
                    return true;
                else
                    return *response->Body();
            });
    }

    // Wraps a continuation that uses the client: after the client's end, it fails instead of running.
    template <typename F>
    auto WhileAlive(F continuation) {
        return [self = Ref(this), continuation = std::move(continuation)](const auto &value) {
            if (!self)
                throw CommonSdk::FutureCancelledException();
            return continuation(value);
        };
    }

    // Time-outs and a missing login are warnings, all else is an error.
    void HandleException(const std::exception_ptr &error) { LogFailure(error, MessageOf(error)); }
    void LogFailure(const std::exception_ptr &error, const std::string &message);

    template <typename Res>
    static std::string_view RawText(const CommonSdk::HttpResponse<Res> &response) {
        if constexpr (std::is_void_v<Res>)
            return response.Body() ? ByteView(*response.Body()).Text() : "";
        else
            return response.RawBody() ? ByteView(*response.RawBody()).Text() : "";
    }

private:
    const ClientParts parts;
    CommonSdk::JsonHttpService http;
    CommonSdk::Logger &log;
};

}
