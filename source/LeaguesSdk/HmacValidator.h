#pragma once

#include "CommonSdk/Http/HttpResponse.h"
#include "LeaguesSdk/LeagueDocuments.h"

namespace Kelvane::LeaguesSdk {

// Signs requests that change something, and checks the signatures of the answers. An answer has the time of its
// request, which shows that the two belong together.
class IValidator {
public:
    using RequestBuilder = CommonSdk::HttpRequestBuilder<LeaguePatchContainer>;
    using Response = CommonSdk::HttpResponse<Value>;

    virtual ~IValidator() = default;

    virtual void AttachValidationHeaders(RequestBuilder &requestBuilder, const LeaguePatchContainer &body,
                                         const std::string &userId, const std::string &requestTime) = 0;
    // Throws if the answer is not valid.
    virtual void ValidateResponse(const Response &response, const std::string &requestTime) = 0;
};

// An HMAC-SHA256 over the compact JSON, sent in a header. The key is "player:game:version" for a request, and the
// request's time for its answer.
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

// For the web: a browser hides the headers of answers, so the service puts its signature into the body, under "meta".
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
