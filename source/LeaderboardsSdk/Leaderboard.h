#pragma once

#include "CommonSdk/Utils/JsonConverters.h"
#include "Foundation/Types.h"
#include "Foundation/Value.h"

#include <map>
#include <optional>
#include <vector>

// What is exchanged with the leaderboards service. Dates and ranks are the numbers that the service gives, unchanged.
namespace Kelvane::LeaderboardsSdk {

enum class LeaderboardState : int32_t { Finished, InProgress, Upcoming };

// Writes and reads a state as "finished", "in-progress" or "upcoming".
struct LeaderboardStateConverter {
    static Value Write(LeaderboardState state);
    static LeaderboardState Read(const Value &value);
};

// One run of a leaderboard.
struct LeaderboardEvent {
    // The leaderboard's id.
    std::string Id;
    std::string EventId;
    CommonSdk::Converted<LeaderboardStateConverter> State;
    int64_t StartDate = 0;
    int64_t EndDate = 0;
    Dictionary Data = nullptr;

    static void Describe(TypeDescription<LeaderboardEvent> type);
};
using LeaderboardEvents = std::vector<LeaderboardEvent>;
using EventsByLeaderboard = std::map<std::string, LeaderboardEvents>;

struct LeaderboardEntry {
    int32_t Rank = 0;
    // The id of a player or a club.
    std::string Id;
    int64_t Score = 0;

    static void Describe(TypeDescription<LeaderboardEntry> type);
};

struct Pagination {
    int32_t Offset = 0;
    int32_t Limit = 0;
    int32_t Total = 0;

    static void Describe(TypeDescription<Pagination> type);
};

// One page of a leaderboard.
struct Leaderboard {
    std::vector<LeaderboardEntry> Entries;
    // The player's own entry, or that of the club which was named in the request.
    LeaderboardEntry Current;
    LeaderboardsSdk::Pagination Pagination;

    bool ContainsCurrent() const { return !Current.Id.empty(); }
    static void Describe(TypeDescription<Leaderboard> type);
};

// The players around one rank.
struct RankLeaderboard {
    std::string EventId;
    std::string Segment;
    int32_t Rank = 0;
    int32_t Window = 0;
    int32_t Total = 0;
    std::vector<LeaderboardEntry> Entries;

    static void Describe(TypeDescription<RankLeaderboard> type);
};

struct ClubInfo {
    std::optional<std::string> Id;
    std::optional<std::string> Segment;

    static void Describe(TypeDescription<ClubInfo> type);
};

// Points to add, for the player and perhaps for a club.
struct Score {
    int64_t Value = 0;
    std::optional<std::string> Segment;
    std::optional<ClubInfo> Club;

    static void Describe(TypeDescription<Score> type);
};

class ScoreBuilder {
public:
    static ScoreBuilder Create(int64_t value);
    ScoreBuilder &WithSegment(std::optional<std::string> segment);
    ScoreBuilder &WithClubId(std::optional<std::string> clubId);
    ScoreBuilder &WithClubSegment(std::optional<std::string> clubSegment);
    Score Build() const;

private:
    Score score;
    ClubInfo club;
};

struct TopEntry {
    int32_t Rank = 0;
    int64_t Score = 0;
    std::string PlayerId;
    std::string ClubId;

    static void Describe(TypeDescription<TopEntry> type);
};

// The best players or clubs of the event that began at this date.
struct EventTop {
    int64_t StartDate = 0;
    std::vector<TopEntry> Entries;

    static void Describe(TypeDescription<EventTop> type);
};

struct Tops {
    std::vector<EventTop> Players;
    std::vector<EventTop> Clubs;

    static void Describe(TypeDescription<Tops> type);
};

}
