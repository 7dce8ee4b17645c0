#pragma once

#include "CommonSdk/Http/HttpResponse.h"
#include "LeaguesSdk/LeagueDocuments.h"

namespace Kelvane::LeaguesSdk {

// Signs what changes something, and checks that an answer was signed for that very request. The time of a request is
// what ties the two together.
class IValidator {
public:
    using RequestBuilder = CommonSdk::HttpRequestBuilder<LeaguePatchContainer>;
    using Response = CommonSdk::HttpResponse<Value>;

    virtual ~IValidator() = default;

    virtual void AttachValidationHeaders(RequestBuilder &requestBuilder, const LeaguePatchContainer &body,
                                         const std::string &userId, const std::string &requestTime) = 0;
    // Throws where it is not.
    virtual void ValidateResponse(const Response &response, const std::string &requestTime) = 0;
};

// HMAC-SHA256 over the compact JSON, in headers both ways. A request's key is "player:game:version", an answer's the
// time of its request.
class HmacValidator : public IValidator {
public:
    static constexpr std::string_view HeaderHmac = "X-HMAC";
    static constexpr std::string_view HeaderDate = "X-DATE";
    static constexpr std::string_view HeaderGameVersion = "X-GAME-VERSION";

    HmacValidator(std::string gameId, std::string gameVersion)
        : gameId(std::move(gameId)), gameVersion(std::move(gameVersion)) {}

    void AttachValidationHeaders(RequestBuilder &requestBuilder, const LeaguePatchContainer &body,
                                 const std::string &userId, const std::string &requestTime) override;
    void ValidateResponse(const Response &response, const std::string &requestTime) override;

protected:
    struct ValidationData {
        std::optional<std::string> hmac;
        std::optional<std::string> date;
    };

    virtual ValidationData GetValidationData(const Response &response) const;
    virtual Value GetContentToValidate(const Response &response) const;

private:
    std::string GenerateRequestHmac(const LeaguePatchContainer &data, const std::string &userId) const;
    static std::string GenerateResponseHmac(const Value &data, const std::string &date);

    const std::string gameId;
    const std::string gameVersion;
};

// A browser hides the headers of answers, so there the service puts its signature into the body, under "meta".
class WebGLHmacValidator final : public HmacValidator {
public:
    static constexpr std::string_view HeaderWebGl = "X-WEB-GL";
    static constexpr std::string_view HeaderWebGlValue = "true";

    using HmacValidator::HmacValidator;

    void AttachValidationHeaders(RequestBuilder &requestBuilder, const LeaguePatchContainer &body,
                                 const std::string &userId, const std::string &requestTime) override;

private:
    ValidationData GetValidationData(const Response &response) const override;
    Value GetContentToValidate(const Response &response) const override;
};

}
