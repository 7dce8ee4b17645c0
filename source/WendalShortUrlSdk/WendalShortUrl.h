/*
 * Sets up a client with a single operation, which turns a link into a short one. The injector
 * builds the client from the shared parts alone: unlike the profile and social graph clients, it
 * has no persister and keeps nothing between calls. Callers work with the interface and receive
 * the result through a future.
 */
#pragma once

#include "SocialFrameSdk/SocialInjector.h"

// The client of the service that makes long links short.
namespace Kelvane::WendalShortUrlSdk {

using CommonSdk::FuturePtr;

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.WendalShortUrlSdk";
    static constexpr std::string_view Version = "1.0.0-SNAPSHOT";
    static constexpr int64_t BuildTime = 1723838749954;
};
using GenericException = SocialFrameSdk::GenericExceptionOf<KelvaneBuildInfo>;
using WendalShortUrlExceptionDetails = SocialFrameSdk::ExceptionDetails;

// The body of the POST. Its key is the lower-case "url", set in Describe, so the member can be
// renamed without changing the message.
struct ShortenUrlRequest {
    std::string Url;
    static void Describe(TypeDescription<ShortenUrlRequest> type);
};
struct ShortenUrlResponse {
    // Stays empty when the answer does not fill it, and Shorten then hands on the empty string.
    std::string Result;
    static void Describe(TypeDescription<ShortenUrlResponse> type);
};

class IWendalShortUrl {
public:
    virtual ~IWendalShortUrl() = default;
    // The result is empty if the answer has no link.
    virtual FuturePtr<std::string> Shorten(const ShortenUrlRequest &request) = 0;
};

struct WendalShortUrlSettings : SocialFrameSdk::SocialSettings {
    WendalShortUrlSettings() : SocialSettings("shorturl", "") {}
};
using WendalShortUrlSettingsBuilder = SocialFrameSdk::SocialSettingsBuilder<WendalShortUrlSettings>;

// The inherited constructors are enough, as there is no persister to prepare.
class WendalShortUrlInjector final : public SocialFrameSdk::SocialInjector<IWendalShortUrl, WendalShortUrlSettings> {
public:
    using SocialInjector::SocialInjector;

private:
    std::shared_ptr<IWendalShortUrl> CreateService() override;
};

class WendalShortUrl final : public IWendalShortUrl,
                             public SocialFrameSdk::SocialClient,
                             public SocialFrameSdk::EntryPoints<WendalShortUrlInjector> {
public:
    explicit WendalShortUrl(SocialFrameSdk::ClientParts parts);

    FuturePtr<std::string> Shorten(const ShortenUrlRequest &request) override;
};

}
