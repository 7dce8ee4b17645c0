/*
 * Works out from the clock what made-up players do in clubs: when they last visited, and who has
 * joined a club by now. Join compares the newcomers that are due with those recorded in
 * clubNewcomers, and adds the difference. Visit and Join change the club that is passed in but do
 * not store it; that is left to the caller.
 */
#include "StandIns/Backend/Clubs/MadeUpMembers.h"

#include "StandIns/Backend/Clubs/ClubDocuments.h"
#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"

namespace StandIns {

// The result must remain part of the club, since Join adds members through it.
static Dictionary PartOf(const Dictionary &club, std::string_view key) {
    return club["attributes"].AsDictionary()[key].AsDictionary();
}

MadeUpMembers::MadeUpMembers(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS clubNewcomers(club TEXT, player TEXT)");
}

static std::string LastVisitOf(const People::Person &person, int64_t now) {
    constexpr int64_t day = 86'400'000;
    // Spreads the visits over today and the eight days before, by level: a person of level 14 was
    // last here five days ago.
    return ToText(now / day - person.level % 9);
}

Dictionary MadeUpMembers::EntryOf(const People::Person &person, bool leads, int64_t joinedAt) {
    const Dictionary data{
        {"n", person.name}, {"ul", person.level}, {"ll", LastVisitOf(person, frame.Now().UnixMilliseconds())}};
    return {{"rank", leads ? "Leader" : "Member"}, {"joinedAt", joinedAt}, {"data", data}};
}

const People::Person *MadeUpMembers::Find(std::string_view player) const {
    const std::vector<People::Person> &players = frame.Get<People>().Players();
    const auto found = std::ranges::find(players, player, &People::Person::id);
    return found == players.end() ? nullptr : &*found;
}

void MadeUpMembers::Visit(const Dictionary &club) {
    const int64_t now = frame.Now().UnixMilliseconds();
    for (const auto &[player, member] : PartOf(club, "users"))
        if (const People::Person *person = Find(player))
            member.AsDictionary()["data"].AsDictionary().Set("ll", LastVisitOf(*person, now));
}

std::vector<std::string> MadeUpMembers::In(const std::vector<std::string> &members) {
    std::vector<std::string> madeUp = members;
    std::erase_if(madeUp, [this](const std::string &player) { return !Find(player); });
    return madeUp;
}

bool MadeUpMembers::Join(const Dictionary &club) {
    constexpr int64_t pause = 120'000, most = 5;
    const std::string id = RequiredText(club, "id");
    const Dictionary meta = club["meta"].AsDictionary();
    const int64_t foundedAt = Convert<int64_t>(meta["createdAt"]);
    const bool isOpen = club["attributes"].AsDictionary()["joinPermission"] == "Public";
    if (!isOpen || Find(meta["createdBy"].AsText()))
        return false;

    // Five minutes after the founding, two are due; from ten minutes on it stays at five.
    const int64_t due = std::min((frame.Now().UnixMilliseconds() - foundedAt) / pause, most);
    // Counts arrivals, not present members, so a newcomer who has left or was thrown out is not
    // replaced.
    int64_t come = Convert<int64_t>(database.Cell("SELECT count(*) FROM clubNewcomers WHERE club = ?", {id}));
    bool hasChanged = false;
    for (; come < due; ++come) {
        const People::Person *newcomer = NextNewcomer(club);
        if (!newcomer)
            break;
        // Dated to when the newcomer was due, the third one six minutes after the founding. The
        // entry must be set before the next round, or NextNewcomer would pick the same person
        // again.
        PartOf(club, "users").Set(newcomer->id, EntryOf(*newcomer, false, foundedAt + (come + 1) * pause));
        database.Run("INSERT INTO clubNewcomers VALUES(?, ?)", {id, newcomer->id});
        hasChanged = true;
    }
    return hasChanged;
}

// Finds somebody without a team, who has not been thrown out of this one.
const People::Person *MadeUpMembers::NextNewcomer(const Dictionary &club) {
    for (const People::Person &person : frame.Get<People>().Players()) {
        // An empty club in clubUsers means no team. The check of "users" below is needed too, for
        // those whom Join has added to the dictionary only.
        const bool isBusy =
            bool(database.Row("SELECT club FROM clubUsers WHERE player = ? AND club != ''", {person.id}));
        if (!isBusy && !PartOf(club, "users").Has(person.id) && !PartOf(club, "banned").Has(person.id))
            return &person;
    }
    return nullptr;
}

BACKEND_SERVICE(MadeUpMembers)

}
