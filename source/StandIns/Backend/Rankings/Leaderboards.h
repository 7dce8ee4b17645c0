#pragma once

#include "StandIns/Backend/LiveEvents/Calendar.h"

namespace StandIns {

// The leaderboards of the calendar's events. Scores add up while an event runs. Ranks count from 0; of equal scores,
// the one reached earlier comes first. Made-up rivals that the calendar gives an event play in its segment "global".
class Leaderboards : public Service {
public:
    // One ranking: that of the "players" or the "clubs" in a segment of an event.
    struct Table {
        std::string leaderboard;
        std::string event;
        std::string type = "players";
        std::string segment = "global";
    };

    explicit Leaderboards(Frame &frame);

    void AddScore(const Table &table, const std::string &id, int64_t points);
    // The "Authorization" of the tools that make up and remove players. It is chosen at random when it is first needed.
    std::string AdminAuthorization();

private:
    struct Event {
        const Calendar::Entry *entry;
        std::string leaderboard;
        std::string id;
        int64_t number;
        int64_t start;
        int64_t end;
        Dictionary data;
    };

    Answer GetEvents();
    Answer GetPage(const Table &table, const std::string &current, const Request &request);
    Answer GetWindow(const Table &table, int64_t rank, const Request &request);
    Answer GetWindowAround(const std::string &player, const Request &request);
    Answer PostScore(const std::string &player, const Request &request);
    Answer GetTops(const Request &request);

    Answer AddFakePlayers(const Request &request);
    Answer SetFakeScore(const Request &request);
    Answer RemovePlayer(const Request &request);

    // The event or entry that the request names; an unknown one is refused with 404.
    Event EventOf(const Request &request);
    const Calendar::Entry *EntryNamedIn(const Request &request);
    Table TableOf(const Request &request, std::string type);
    std::vector<Event> EventsOf(const Calendar::Entry &entry);
    std::string_view StateOf(const Event &event);

    static int32_t RivalCount(const Event &event);
    // Stores the scores that the rivals have by now.
    void LetRivalsScore(const Event &event);
    void SetRivalScores(const Event &event, const List &rivals, int64_t time);

    List Entries(const Table &table, int64_t offset, int64_t limit);
    // Null for somebody without a score.
    Dictionary EntryFor(const Table &table, const std::string &id);
    Value Total(const Table &table);
    List TopsOf(const Calendar::Entry &leaderboard, const std::string &type);
};

}
