/*
 * Turns the seed's made-up people and teams into typed records and looks players up in them. File
 * does all the reading in its constructor, where a second entry with a taken id or account raises
 * a Seed::Fault. The service keeps the result constant, so the pointers that the lookups return
 * stay valid as long as the service itself.
 */
#include "StandIns/Backend/Accounts/People.h"

#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Hostside/Device/Folders.h"

namespace StandIns {

namespace {

constexpr std::string_view PEOPLE_FILE = "people";

constexpr Seed::Part PARTS_OF_FILE[] = {
    {"players", "anything"}, {"signIns", "anything"}, {"newcomers", "anything"}, {"teams", "anything"}};
// Only the name and the account are demanded here. The id isn't, since newcomers may lack one;
// File asks for it in "players" itself.
constexpr Seed::Part PARTS_OF_PERSON[] = {
    {"id", "a text"},   {"name", "a text", true}, {"account", "a text", true}, {"level", "a number"},
    {"team", "a text"}, {"friends", "a list"},    {"friends/*", "a text"},
};
constexpr Seed::Part PARTS_OF_TEAM[] = {
    {"id", "a text", true}, {"name", "a text", true}, {"icon", "a text"}, {"description", "a text"}};

std::string TextOrEmpty(const Dictionary &entry, std::string_view key) {
    return entry.Has(key) ? std::string(entry[key].AsText()) : "";
}

People::Person PersonFrom(const Seed &seed, const Value &entry) {
    const Dictionary tree = seed.CheckAll(entry, PARTS_OF_PERSON);
    People::Person person{.id = TextOrEmpty(tree, "id"),
                          .name = RequiredText(tree, "name"),
                          .account = RequiredText(tree, "account"),
                          .level = tree.Has("level") ? Convert<int32_t>(tree["level"]) : 1,
                          .team = TextOrEmpty(tree, "team")};
    for (const Value &id : tree.Has("friends") ? tree["friends"].AsList() : List())
        person.friends.emplace_back(id.AsText());
    return person;
}

People::Team TeamFrom(const Seed &seed, const Value &entry) {
    const Dictionary tree = seed.CheckAll(entry, PARTS_OF_TEAM);
    return {RequiredText(tree, "id"), RequiredText(tree, "name"), TextOrEmpty(tree, "icon"),
            TextOrEmpty(tree, "description")};
}

}

People::File::File(Seed &seed) {
    if (!seed.Read(std::string(PEOPLE_FILE), [&](const Value &file) { return seed.CheckAll(file, PARTS_OF_FILE); }))
        return;
    // Shared by the three lists of persons, so an id or account in one can't recur in another. The
    // key is part of each entry, so "id: 7" and "account: 7" don't clash.
    std::set<std::string> taken;
    const auto take = [&](std::string_view key, const std::string &value) {
        if (!taken.insert(Format("{0}: {1}", key, value)).second)
            throw Seed::Fault(Format("Another one has the {0} \"{1}\"", key, value), key);
    };
    const auto read = [&](std::string_view key) {
        return seed.ReadItems(std::string(PEOPLE_FILE), key, [&](const Value &entry) {
            Person person = PersonFrom(seed, entry);
            if (!person.id.empty())
                take("id", person.id);
            else if (key == "players")
                throw Seed::Fault("It needs \"id\"");
            take("account", person.account);
            return person;
        });
    };
    players = read("players");
    signIns = read("signIns");
    newcomers = read("newcomers");
    // Teams have ids of their own. Without this, a team with the id "7" would clash with a player
    // "7".
    taken.clear();
    teams = seed.ReadItems(std::string(PEOPLE_FILE), "teams", [&](const Value &entry) {
        Team team = TeamFrom(seed, entry);
        take("id", team.id);
        // Only the comparison ignores case and outer spaces: " Foxes" clashes with "foxes", but
        // the team keeps its name as written.
        take("name", ToLower(Trim(team.name)));
        return team;
    });
}

People::File People::File::OnPhone() {
    const std::string name = std::string(PEOPLE_FILE) + ".json";
    Seed seed(FileSet{{name, ReadFile(Folders::Content() / "backend" / name)}});
    return File(seed);
}

const People::Person *People::Find(std::string_view playerId) const {
    // Newcomers aren't searched. People in signIns may have an empty id, so without the check of
    // playerId a search for "" would return the first of them.
    for (const std::vector<Person> *persons : {&file.players, &file.signIns})
        if (const auto found = std::ranges::find(*persons, playerId, &Person::id);
            found != persons->end() && !playerId.empty())
            return &*found;
    return nullptr;
}

// "pid42" leads to Find("42"), and a bare "pid" to Find(""), which is null.
const People::Person *People::FindBySocialId(std::string_view socialId) const {
    return socialId.starts_with("pid") ? Find(socialId.substr(3)) : nullptr;
}

BACKEND_SERVICE(People)

}
