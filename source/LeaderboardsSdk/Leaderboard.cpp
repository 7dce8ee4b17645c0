/*
 * Converts leaderboard records to and from JSON and builds the scores to be sent. States travel as
 * names, which the converter finds by their position in a table. ScoreBuilder gathers the club's
 * parts separately and attaches a club only if one of them was set. Together with OmitNull, this
 * keeps unused parts out of the JSON.
 */
#include "LeaderboardsSdk/Leaderboard.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Kelvane::LeaderboardsSdk {

using CommonSdk::OmitNull;

// The position of a name is the number of its state, so InProgress, which is 1, is "in-progress".
// The table and the enum must keep the same order and length.
static constexpr std::array<std::string_view, 3> STATE_NAMES{"finished", "in-progress", "upcoming"};

// A number outside the enum makes at() throw std::out_of_range; a negative one becomes a huge
// index and fails likewise.
Value LeaderboardStateConverter::Write(LeaderboardState state) { return STATE_NAMES.at(size_t(state)); }

// The name must match exactly, including case: "upcoming" is found at index 2 and gives Upcoming,
// while "Upcoming" throws.
LeaderboardState LeaderboardStateConverter::Read(const Value &value) {
    const auto name = std::ranges::find(STATE_NAMES, Convert<std::string>(value));
    if (name == STATE_NAMES.end())
        throw FormatError("That is no state of a leaderboard");
    return LeaderboardState(name - STATE_NAMES.begin());
}

ScoreBuilder ScoreBuilder::Create(int64_t value) {
    ScoreBuilder builder;
    builder.score.Value = value;
    return builder;
}

// Passing no value clears a segment that was set before.
ScoreBuilder &ScoreBuilder::WithSegment(std::optional<std::string> segment) {
    score.Segment = std::move(segment);
    return *this;
}

// The id waits in a separate ClubInfo until Build decides whether the score gets a club.
ScoreBuilder &ScoreBuilder::WithClubId(std::optional<std::string> clubId) {
    club.Id = std::move(clubId);
    return *this;
}

ScoreBuilder &ScoreBuilder::WithClubSegment(std::optional<std::string> clubSegment) {
    club.Segment = std::move(clubSegment);
    return *this;
}

// Works on a copy, so the builder can be changed and used again without affecting earlier scores.
// Create(50) with club id "c1" gives 50 points and a club without a segment; without either club
// part, Club stays missing. An empty string counts as set, since only presence is tested.
Score ScoreBuilder::Build() const {
    Score built = score;
    if (club.Id || club.Segment)
        built.Club = club;
    return built;
}

void LeaderboardEvent::Describe(TypeDescription<LeaderboardEvent> type) {
    type.Field<&LeaderboardEvent::Id>("id")
        .Field<&LeaderboardEvent::EventId>("eventId")
        .Field<&LeaderboardEvent::State>("state")
        .Field<&LeaderboardEvent::StartDate>("startDate")
        .Field<&LeaderboardEvent::EndDate>("endDate")
        .Field<&LeaderboardEvent::Data>("data");
}

void LeaderboardEntry::Describe(TypeDescription<LeaderboardEntry> type) {
    type.Field<&LeaderboardEntry::Rank>("rank").Field<&LeaderboardEntry::Id>("id").Field<&LeaderboardEntry::Score>(
        "score");
}

void Pagination::Describe(TypeDescription<Pagination> type) {
    type.Field<&Pagination::Offset>("offset").Field<&Pagination::Limit>("limit").Field<&Pagination::Total>("total");
}

// ContainsCurrent() relies on the id read here: an empty one means that the page has no current
// entry.
void Leaderboard::Describe(TypeDescription<Leaderboard> type) {
    type.Field<&Leaderboard::Entries>("entries")
        .Field<&Leaderboard::Current>("current")
        .Field<&Leaderboard::Pagination>("pagination");
}

void RankLeaderboard::Describe(TypeDescription<RankLeaderboard> type) {
    type.Field<&RankLeaderboard::EventId>("eventId")
        .Field<&RankLeaderboard::Segment>("segment")
        .Field<&RankLeaderboard::Rank>("rank")
        .Field<&RankLeaderboard::Window>("window")
        .Field<&RankLeaderboard::Total>("total")
        .Field<&RankLeaderboard::Entries>("entries");
}

// Only the segment is marked to be omitted when null. The id is not, even for a club that has just
// a segment.
void ClubInfo::Describe(TypeDescription<ClubInfo> type) {
    type.Field<&ClubInfo::Id>("id").Field<&ClubInfo::Segment>("segment", OmitNull());
}

// The points are called "score" on the wire, so a score of 50 without segment or club is written
// with that one field.
void Score::Describe(TypeDescription<Score> type) {
    type.Field<&Score::Value>("score")
        .Field<&Score::Segment>("segment", OmitNull())
        .Field<&Score::Club>("club", OmitNull());
}

// Both lists of Tops use this record, so it has room for a player's id and a club's.
void TopEntry::Describe(TypeDescription<TopEntry> type) {
    type.Field<&TopEntry::Rank>("rank")
        .Field<&TopEntry::Score>("score")
        .Field<&TopEntry::PlayerId>("playerId")
        .Field<&TopEntry::ClubId>("clubId");
}

void EventTop::Describe(TypeDescription<EventTop> type) {
    type.Field<&EventTop::StartDate>("startDate").Field<&EventTop::Entries>("entries");
}

void Tops::Describe(TypeDescription<Tops> type) { type.Field<&Tops::Players>("players").Field<&Tops::Clubs>("clubs"); }

// These names belong to the enum's description and differ from the wire names in STATE_NAMES. A
// new state needs an entry in both.
DESCRIBED_ENUM(LeaderboardState, "Kelvane.LeaderboardsSdk.LeaderboardState", {"Finished", LeaderboardState::Finished},
               {"InProgress", LeaderboardState::InProgress}, {"Upcoming", LeaderboardState::Upcoming})

}
