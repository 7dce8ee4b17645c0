#pragma once

#include "LeaderboardsSdk/Leaderboard.h"
#include "SocialFrameSdk/ServiceAddress.h"
#include "SocialFrameSdk/SocialInjector.h"

namespace Kelvane::LeaderboardsSdk {

using CommonSdk::FuturePtr;

struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.LeaderboardsSdk";
    static constexpr std::string_view Version = "0.4.0";
    static constexpr int64_t BuildTime = 1779213907397;
};

// Ranks players and clubs by the scores that they add during an event. Each operation is one request; nothing is cached
// or sent again. Wrong arguments fail as a bad request without being sent.
//
// Of a LeaderboardEvent, only the two ids are used. A missing segment stands for "global"; an empty one is an error.
class ILeaderboardsService {
public:
    using Text = std::optional<std::string>;

    virtual ~ILeaderboardsService() = default;

    virtual FuturePtr<EventsByLeaderboard> GetLeaderboardsEvents() = 0;
    virtual FuturePtr<LeaderboardEvents> GetLeaderboardEvents(const std::string &leaderboardId) = 0;

    virtual FuturePtr<Leaderboard> GetPlayersLeaderboard(const LeaderboardEvent &event, const Text &segment,
                                                         uint32_t offset, uint32_t limit) = 0;
    virtual FuturePtr<RankLeaderboard> GetPlayersLeaderboardByRank(const LeaderboardEvent &event, uint32_t rank,
                                                                   const Text &segment, uint32_t window) = 0;
    virtual FuturePtr<RankLeaderboard> GetPlayersLeaderboardForPlayer(const LeaderboardEvent &event,
                                                                      const Text &segment, uint32_t window) = 0;
    // Ranks the clubs of the event. Also returns the entry of clubId, unless that is empty.
    virtual FuturePtr<Leaderboard> GetClubsLeaderboard(const LeaderboardEvent &event, const Text &segment,
                                                       uint32_t offset, uint32_t limit, const Text &clubId) = 0;

    virtual FuturePtr<> AddScore(const LeaderboardEvent &event, const Score &score) = 0;

    virtual FuturePtr<Tops> GetTops(const std::string &leaderboardId) = 0;
    virtual FuturePtr<std::vector<EventTop>> GetTopPlayers(const std::string &leaderboardId) = 0;
    virtual FuturePtr<std::vector<EventTop>> GetTopClubs(const std::string &leaderboardId) = 0;
};

class LeaderboardsSettings final : public CommonSdk::ServiceSettings {
public:
    // Always generated; an endpoint that was set is ignored.
    Uri ServiceEndpoint() const override { return GenerateServiceUrl("leaderboards", ""); }
};
using LeaderboardsSettingsBuilder = SocialFrameSdk::SocialSettingsBuilder<LeaderboardsSettings>;

class LeaderboardsInjector : public SocialFrameSdk::SocialInjector<ILeaderboardsService, LeaderboardsSettings> {
public:
    explicit LeaderboardsInjector(std::shared_ptr<Settings> settings);

    CommonSdk::Holder<CommonSdk::JsonHttpService> JsonHttpService;
    const CommonSdk::Holder<ILeaderboardsService> &LeaderboardsService() const { return service; }

protected:
    virtual std::shared_ptr<CommonSdk::JsonHttpService> CreateJsonHttpService();
    std::shared_ptr<ILeaderboardsService> CreateService() override;
};

class LeaderboardsService final : public ILeaderboardsService,
                                  public SocialFrameSdk::EntryPoints<LeaderboardsInjector> {
public:
    static constexpr std::string_view LeaderboardTypePlayers = "players";
    static constexpr std::string_view LeaderboardTypeClubs = "clubs";
    static constexpr uint32_t MinimumRankWindow = 1;
    static constexpr uint32_t MaximumRankWindow = 50;

    static void Init(const std::shared_ptr<Settings> &settings = nullptr);

    LeaderboardsService(Uri endpoint, std::shared_ptr<CommonSdk::IExecutor> executor,
                        std::shared_ptr<CommonSdk::JsonHttpService> http);

    const Uri &Endpoint() const { return endpoint; }

    FuturePtr<EventsByLeaderboard> GetLeaderboardsEvents() override;
    FuturePtr<LeaderboardEvents> GetLeaderboardEvents(const std::string &leaderboardId) override;
    FuturePtr<Leaderboard> GetPlayersLeaderboard(const LeaderboardEvent &event, const Text &segment, uint32_t offset,
                                                 uint32_t limit) override;
    FuturePtr<RankLeaderboard> GetPlayersLeaderboardByRank(const LeaderboardEvent &event, uint32_t rank,
                                                           const Text &segment, uint32_t window) override;
    FuturePtr<RankLeaderboard> GetPlayersLeaderboardForPlayer(const LeaderboardEvent &event, const Text &segment,
                                                              uint32_t window) override;
    FuturePtr<Leaderboard> GetClubsLeaderboard(const LeaderboardEvent &event, const Text &segment, uint32_t offset,
                                               uint32_t limit, const Text &clubId) override;
    FuturePtr<> AddScore(const LeaderboardEvent &event, const Score &score) override;
    FuturePtr<Tops> GetTops(const std::string &leaderboardId) override { return GetTops(leaderboardId, ""); }
    FuturePtr<std::vector<EventTop>> GetTopPlayers(const std::string &leaderboardId) override;
    FuturePtr<std::vector<EventTop>> GetTopClubs(const std::string &leaderboardId) override;
    // Returns the best players or the best clubs; with an empty type both.
    FuturePtr<Tops> GetTops(const std::string &leaderboardId, std::string_view leaderboardType);

private:
    FuturePtr<Leaderboard> GetLeaderboard(const LeaderboardEvent &event, std::string_view type, const Text &segment,
                                          uint32_t offset, uint32_t limit, const Text &targetId);
    FuturePtr<RankLeaderboard> GetPlayersRankLeaderboard(const LeaderboardEvent &event, const Text &segment,
                                                         uint32_t window, std::optional<uint32_t> rank);

    // Returns the URL of `rest` below the event. An empty eventId stands for the whole leaderboard, and an empty
    // leaderboardId for all leaderboards.
    Uri Address(const std::string &leaderboardId, const std::string &eventId, const SocialFrameSdk::PathParts &rest,
                const SocialFrameSdk::QueryParameters &query = {}) const;
    template <typename Record>
    FuturePtr<Record> Get(const Uri &address, std::string_view errorMessage);
    // Runs the operation, and returns a future with its result. If it throws, the future fails with that error.
    template <typename F>
    auto Checked(F operation);

    const Uri endpoint;
    const std::shared_ptr<CommonSdk::IExecutor> executor;
    const std::shared_ptr<CommonSdk::JsonHttpService> http;
};

}
