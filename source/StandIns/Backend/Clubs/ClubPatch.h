#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <vector>

namespace StandIns {

// Makes one player's changes to a club, in place. A change that breaks a rule throws a ClubRefusal.
//
// Admins and above invite, answer requests, and expel, ban or rank those below them. Super-admins and leaders also edit
// the club. What counts is the player's rank before the changes.
class ClubPatch {
public:
    // The attributes of a club that has no name and no members yet.
    static Dictionary NewAttributes();

    // isGuarded tells whether the player has sent the club's current entity tag. Times are Unix milliseconds.
    ClubPatch(Dictionary attributes, std::string player, int64_t now, bool isGuarded = false);

    // Makes the player the leader of a new club. Ignores those of the wanted attributes that clubs don't have.
    void Found(const Dictionary &wanted);
    void Apply(const List &operations);

private:
    enum class Rank { Leader, SuperAdmin, Admin, Member, NonMember };
    using Steps = std::vector<std::string>;

    void Apply(std::string_view verb, const Steps &path, const Value &value);
    void Finish();

    void Join(const std::string &id, const Dictionary &value);
    void Remove(const std::string &id, const Dictionary &value);
    void Request(const std::string &id, const Dictionary &value);
    void DropRequest(const std::string &id, const Dictionary &value);
    void Invite(const std::string &id, const Dictionary &value);
    void DropInvite(const std::string &id, const Dictionary &value);
    void Ban(const std::string &id, const Dictionary &value);
    void Unban(const std::string &id, const Dictionary &value);
    void SetRank(const std::string &id, std::string_view name);
    void SetAttribute(std::string_view key, const Value &value);
    void SetMetadata(std::string_view key, const Value &value);
    void ReplaceData(const Value &data);

    Dictionary Entries(std::string_view key) const { return attributes[key].AsDictionary(); }
    Dictionary Member(std::string_view id) const;
    Rank RankOf(std::string_view id) const;
    bool Admits(std::string_view joinPermission) const { return attributes["joinPermission"] == joinPermission; }
    void RequireRank(Rank lowest) const;
    void RequireSelf(std::string_view id) const;
    void RequireBelow(std::string_view id) const;

    const Dictionary attributes;
    const std::string player;
    const int64_t now;
    const bool isGuarded;
    const Rank rank;
};

}
