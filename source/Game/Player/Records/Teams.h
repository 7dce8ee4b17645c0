#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// The player's team, as the clubs service last told of it, and how far he has got in the guides to teams and leagues.
// Times are Unix milliseconds.
class Teams final : public StateComponent {
public:
    class TeamMemberUser : public Norvex::IStateWrapper {
    public:
        using IStateWrapper::IStateWrapper;

        // 0 is the leader, 3 a member.
        int32_t Rank() const {
            return static_cast<int32_t>(ReadStored<int64_t>(dict, "rank", 3, IfMissing::WriteBack));
        }
        void SetRank(int32_t value) const { Set("rank", int64_t(value)); }
        STORED_KEY(JoinedAt, "joinAt", int64_t, 0, WriteBack);
        STORED_DICTIONARY(Data, "data");
    };

    // A team as the clubs service describes it: the player's, or another one that isn't in his saved state. Visibility,
    // JoinPermission and Region are the service's own numbers.
    class TeamInfo : public Norvex::IStateWrapper {
    public:
        using IStateWrapper::IStateWrapper;

        // The player's id in the clubs service.
        STORED_KEY(UserId, "userId", std::string, "", WriteBack);
        STORED_KEY(Id, "id", std::string, "", WriteBack);
        STORED_KEY(CreatedBy, "createdBy", std::string, "", WriteBack);
        STORED_KEY(CreatedAt, "createdAt", int64_t, 0, WriteBack);
        STORED_KEY(Name, "name", std::string, "", WriteBack);
        STORED_KEY(Image, "image", std::string, "", WriteBack);
        STORED_KEY(Motto, "motto", std::string, "", WriteBack);
        STORED_KEY(Description, "description", std::string, "", WriteBack);
        STORED_KEY(Visibility, "visibility", int32_t, 1, WriteBack);
        STORED_KEY(JoinPermission, "joinPermission", int32_t, 0, WriteBack);
        STORED_KEY(Language, "language", std::string, "", WriteBack);
        STORED_KEY(Country, "country", std::string, "", WriteBack);
        STORED_KEY(Region, "region", int32_t, 0, WriteBack);
        STORED_KEY(MaxCapacity, "maxCapacity", int32_t, 0, WriteBack);
        STORED_DICTIONARY(Users, "users");

        bool HasClub() const { return !Id().empty(); }
        TeamMemberUser GetTeamMemberUser(const std::string &id) const { return TeamMemberUser(Users(), id); }
    };

    Teams();

    // Null until the service was asked, and empty without a team. It is sent with the client's requests.
    STORED_GETTER(ClubId, "clubId", StoredText, std::nullopt, WriteBack);
    void SetClubId(const StoredText &value) const;
    STORED_KEY(ClubSize, "clubSize", int32_t, 0, WriteBack);
    TeamInfo GetTeamInfo() const { return TeamInfo(dict, "teamInfo"); }
    STORED_KEY(GiftRequestTS, "giftRequestTs", int64_t, 0, WriteBack);
    // Accepted gifts that are still to be paid out, by the ids of their requests.
    STORED_DICTIONARY(TakenGifts, "takenGifts");
    STORED_KEY(SearchByDeviceLanguage, "searchByDeviceLanguage", bool, SearchesByLanguageAtFirst(), WriteBack);

    // The version of the guide to teams that the player has finished. The next fields are the step that he has reached
    // in the running one, and when and how often its popup was shown.
    STORED_GETTER(FTUERequestTrackNumber, "ftueRequestTrackNumber", int32_t, 0, WriteBack);
    void SetFTUERequestTrackNumber(int32_t number) const { Set("ftueRequestTrackNumber", number); }
    STORED_GETTER(FTUEProcessTrackNumber, "ftueProcessTrackNumber", int32_t, 0, WriteBack);
    void SetFTUEProcessTrackNumber(int32_t number) const { SetAndSend("ftueProcessTrackNumber", number); }
    STORED_GETTER(FTUELastShownTs, "ftueLastShownTs", int64_t, 0, WriteBack);
    void SetFTUELastShownTs(int64_t value) const { SetAndSend("ftueLastShownTs", value); }
    STORED_GETTER(FTUESurfaceCount, "ftueSurfaceCount", int32_t, 0, WriteBack);
    void SetFTUESurfaceCount(int32_t value) const { SetAndSend("ftueSurfaceCount", value); }
    STORED_AND_SENT(FTUELeaguesRequestTrackNumber, "ftueLeaguesRequestTrackNumber", int32_t, 0, WriteBack);
    STORED_AND_SENT(FTUELeaguesProcessTrackNumber, "ftueLeaguesProcessTrackNumber", int32_t, 0, WriteBack);

private:
    static bool SearchesByLanguageAtFirst();
    void SetAndSend(std::string_view key, Value value) const;
};

// Where one team stands in a season.
class TeamData : public Norvex::IStateWrapper {
public:
    using IStateWrapper::IStateWrapper;

    STORED_KEY(Rank, "r", std::string, "0", WriteBack);
    STORED_KEY(Icon, "ic", std::string, "", WriteBack);
    STORED_KEY(Name, "n", std::string, "", WriteBack);
    STORED_KEY(RewardIcon, "rwd_ic", std::string, "", WriteBack);
    STORED_KEY(Score, "s", int32_t, 0, WriteBack);
    // 1 for a team that the tools have made.
    STORED_KEY(Debug, "db", int32_t, 0, WriteBack);
};

// A season of the league, or the player's result in it: Leagues stores both as such records. Asking for a record
// creates it.
class SeasonData : public Norvex::IStateWrapper {
public:
    using IStateWrapper::IStateWrapper;

    STORED_KEY(SeasonEndAt, "end", int64_t, 0, WriteBack);
    STORED_KEY(Score, "s", int32_t, 0, WriteBack);
    // The part of the score that was won on this device. When the states of two devices are merged, only this part is
    // added to the other device's score: the leagues' service tells both the rest.
    STORED_KEY(WonScore, "w", int32_t, 0, LeaveMissing);
    STORED_KEY(RewardsClaimed, "rc", bool, false, WriteBack);
    STORED_KEY(Tier, "t", int32_t, 0, WriteBack);
    STORED_KEY(GroupId, "gid", std::string, "", WriteBack);
    TeamData GetTeamData(const std::string &teamId) const { return TeamData(dict, teamId); }
};

// The seasons by their ids, and the player's results in them by the keys that GetKey makes.
class Leagues final : public StateComponent {
public:
    Leagues() : StateComponent("leagues") {}

    static std::string GetKey(const std::string &seasonId, const std::string &teamId, const std::string &playerId) {
        return seasonId + "_" + teamId + "_" + playerId;
    }
    std::vector<std::string> GetKeys() const { return StoredKeysOf(dict); }
    SeasonData GetSeasonData(const std::string &id) const { return SeasonData(dict, id); }
    SeasonData operator[](const std::string &id) const { return GetSeasonData(id); }
    // Deletes the season's data, and sends the change to the backend at once.
    void DeleteSeasonData(std::string_view id) const;
};

// The teams of each season, as the state of the LeaguesModel keeps them.
class LeaguesSeasonsData final : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    explicit LeaguesSeasonsData(const Dictionary &modelState)
        : AbstractUntypedDictionaryWrapper(modelState, "leaguesSeasons") {}

    SeasonData GetSeasonData(const std::string &seasonId) const { return SeasonData(dict, seasonId); }
    SeasonData operator[](const std::string &seasonId) const { return GetSeasonData(seasonId); }
};

}
