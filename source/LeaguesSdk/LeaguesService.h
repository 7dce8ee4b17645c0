#pragma once

#include "CommonSdk/Settings/Prefs.h"
#include "CommonSdk/Utils/JsonConverters.h"
#include "LeaguesSdk/LeaguesException.h"
#include "LeaguesSdk/Seasons.h"
#include "SocialFrameSdk/SocialInjector.h"

namespace Kelvane::LeaguesSdk {

using CommonSdk::FuturePtr;
class IValidator;

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.LeaguesSdk";
    static constexpr std::string_view Version = "1.6.1";
    static constexpr int64_t BuildTime = 1740512161597;
};

// The seasons of the player who is logged in. A refusal is a LeaguesException; nothing is cached or sent again.
class ILeaguesService {
public:
    virtual ~ILeaguesService() = default;

    virtual FuturePtr<TierAttributes> GetCurrentTier(const std::string &teamId) = 0;
    virtual FuturePtr<SeasonAttributes> GetSeason(const std::string &seasonId) = 0;
    // The score is the player's total in that season and team.
    virtual FuturePtr<LeagueGroup> UpdateUserScore(const std::string &seasonId, const std::string &teamId,
                                                   int32_t score) = 0;
    // The result is false if the service refuses the data.
    virtual FuturePtr<bool> SetUserData(const std::string &seasonId, const Dictionary &blob) = 0;
    // configIdentifier may be blank. additionalContext may be null, and must hold neither "currentTeamId" nor
    // "configIdentifier".
    virtual FuturePtr<UserSeasons> GetUserSeasons(const std::string &teamId, bool includeNextSeason,
                                                  bool includeCurrentSeason, int32_t previousSeasonsLimit,
                                                  const std::string &configIdentifier,
                                                  const Dictionary &additionalContext, bool previousSeasonsForTeam) = 0;
};

class LeaguesSettings final : public CommonSdk::ServiceSettings {
public:
    // The URL of the service. All environments except production use the staging service. Chosen at the first call.
    Uri Endpoint() const;
    Uri ServiceEndpoint() const override { return Endpoint(); }

private:
    mutable Uri knownEndpoint;
};
using LeaguesSettingsBuilder = SocialFrameSdk::SocialSettingsBuilder<LeaguesSettings>;

// Examples of preferences, which the client never reads.
class LeaguesPrefs final : public CommonSdk::AbstractPrefs<LeaguesPrefs> {
public:
    static constexpr std::string_view PrefsKey = "Leagues";
    static void Describe(TypeDescription<LeaguesPrefs> type);

    CommonSdk::Converted<CommonSdk::TimeSpanConverter> exampleTimespan = TimeSpan::FromMilliseconds(5250);
    bool exampleBool = false;
};

class LeaguesInjector : public SocialFrameSdk::SocialInjector<ILeaguesService, LeaguesSettings> {
public:
    explicit LeaguesInjector(std::shared_ptr<Settings> settings);

    CommonSdk::Holder<IValidator> Validator;

protected:
    std::shared_ptr<ILeaguesService> CreateService() override;
};

class LeaguesService final : public ILeaguesService,
                             public SocialFrameSdk::SocialClient,
                             public SocialFrameSdk::EntryPoints<LeaguesInjector> {
public:
    static void Init(const std::shared_ptr<Settings> &settings = nullptr);

    LeaguesService(SocialFrameSdk::ClientParts parts, std::shared_ptr<IValidator> validator);

    FuturePtr<TierAttributes> GetCurrentTier(const std::string &teamId) override;
    FuturePtr<SeasonAttributes> GetSeason(const std::string &seasonId) override;
    FuturePtr<LeagueGroup> UpdateUserScore(const std::string &seasonId, const std::string &teamId,
                                           int32_t score) override;
    FuturePtr<bool> SetUserData(const std::string &seasonId, const Dictionary &blob) override;
    FuturePtr<UserSeasons> GetUserSeasons(const std::string &teamId, bool includeNextSeason, bool includeCurrentSeason,
                                          int32_t previousSeasonsLimit, const std::string &configIdentifier,
                                          const Dictionary &additionalContext, bool previousSeasonsForTeam) override;

private:
    // Returns a handler that logs this text, followed by the failure.
    CommonSdk::IFuture<>::ErrorHandler Noting(std::string whatFailed) const;

    const std::shared_ptr<IValidator> validator;
};

}
