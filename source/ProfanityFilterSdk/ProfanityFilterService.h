/*
 * Assembles the moderation client from its settings, an injector and the service class. The
 * injector's CreateService hands its parts to the service's constructor, which moves them on to
 * SocialClient. Callers see the result only as an IProfanityFilterService. The private methods
 * form a funnel, in which the public checks end in Check and the public reports in Report.
 */
#pragma once

#include "ProfanityFilterSdk/IProfanityFilterService.h"
#include "SocialFrameSdk/SocialInjector.h"

namespace Kelvane::ProfanityFilterSdk {

// PluginCore has a struct of the same name. The namespaces keep the two apart, so each library
// registers its own.
struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.ProfanityFilterSdk";
    static constexpr std::string_view Version = "1.3.1";
    static constexpr int64_t BuildTime = 1740514199891;
};

// Fixes only the two texts that select the service, and leaves the rest to the base class.
struct ProfanityFilterSettings : SocialFrameSdk::SocialSettings {
    ProfanityFilterSettings() : SocialSettings("profanity-filter", "v1") {}
};
using ProfanityFilterSettingsBuilder = SocialFrameSdk::SocialSettingsBuilder<ProfanityFilterSettings>;

class ProfanityFilterInjector
    : public SocialFrameSdk::SocialInjector<IProfanityFilterService, ProfanityFilterSettings> {
public:
    using SocialInjector::SocialInjector;

protected:
    // Returns a new service at each call, so any sharing has to happen in the caller.
    std::shared_ptr<IProfanityFilterService> CreateService() override;
};

// The client of the service that moderates texts. It keeps nothing, and logs nothing.
class ProfanityFilterService final : public IProfanityFilterService,
                                     public SocialFrameSdk::SocialClient,
                                     public SocialFrameSdk::EntryPoints<ProfanityFilterInjector> {
public:
    explicit ProfanityFilterService(SocialFrameSdk::ClientParts parts);

    FuturePtr<ValidationResult> CheckUserName(const std::string &userName) override;
    FuturePtr<ValidationResult> CheckGuildName(const std::string &guildName) override;
    FuturePtr<ValidationResult> CheckGuildDescription(const std::string &guildDescription) override;
    FuturePtr<ValidationResult> CheckChatMessage(const std::string &message) override;

    FuturePtr<> ReportUsername(const std::string &text, const std::string &reason,
                               const std::string &offenderPlayerId) override;
    FuturePtr<> ReportChatMessage(const std::string &text, const std::string &reason, const std::string &messageId,
                                  const std::string &channelId, const std::string &offenderPlayerId) override;
    FuturePtr<> ReportGuildName(const std::string &text, const std::string &reason,
                                const std::string &offenderGuildId) override;
    FuturePtr<> ReportGuildDescription(const std::string &text, const std::string &reason,
                                       const std::string &offenderGuildId) override;

private:
    using Path = std::vector<std::optional<std::string>>;
    // Only declared here, which is enough because the methods below take it by reference. The
    // definition stays in the source file.
    struct Subject;

    // The flag picks the path: true for a guild's name, false for a player's. The wording of the
    // result is the same for both.
    FuturePtr<ValidationResult> CheckValidName(const std::string &name, bool guildName);
    FuturePtr<ValidationResult> CheckLongText(const Subject &subject, const Path &path, const std::string &text);
    // Defined in the source file, next to its callers. A call from another source file would not
    // link unless the definition moved here.
    template <typename MakeRequest>
    FuturePtr<ValidationResult> Check(const Subject &subject, const std::string &text, MakeRequest makeRequest);

    // Tests the three texts that both guild reports share, so the public methods only add the
    // category.
    FuturePtr<> ReportGuild(const std::string &text, const std::string &reason, const std::string &offenderGuildId,
                            const std::string &category);
    // Sends the fields as they are, so callers must have tested them before.
    FuturePtr<> Report(const Path &path, const Dictionary &report);
};

}
