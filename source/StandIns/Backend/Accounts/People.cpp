#include "StandIns/Backend/Accounts/People.h"

#include "StandIns/Backend/Protocol/Trees.h"

#include "Foundation/Conversion.h"

namespace StandIns {

namespace {

List SeededList(const Value &tree, std::string_view key) {
    const Value list = tree.IsNull() ? Value() : EntryOf(tree.AsDictionary(), key);
    return list.IsNull() ? List() : list.AsList();
}

std::string TextOrEmpty(const Dictionary &entry, std::string_view key) {
    return entry.Has(key) ? RequiredText(entry, key) : "";
}

}

People::People(Frame &frame) : Service(frame) {
    const Value seed = frame.Seed().Tree("people");
    players = PersonsIn(seed, "players");
    signIns = PersonsIn(seed, "signIns");
    for (const Value &each : SeededList(seed, "teams")) {
        const Dictionary team = each.AsDictionary();
        teams.push_back({RequiredText(team, "id"), RequiredText(team, "name"), TextOrEmpty(team, "icon"),
                         TextOrEmpty(team, "description")});
    }
}

std::vector<People::Person> People::PersonsIn(const Value &seed, std::string_view key) {
    std::vector<Person> persons;
    for (const Value &each : SeededList(seed, key)) {
        const Dictionary entry = each.AsDictionary();
        Person person{.id = TextOrEmpty(entry, "id"),
                      .name = RequiredText(entry, "name"),
                      .account = RequiredText(entry, "account"),
                      .level = entry.Has("level") ? Convert<int32_t>(EntryOf(entry, "level")) : 1,
                      .team = TextOrEmpty(entry, "team")};
        for (const Value &id : SeededList(each, "friends"))
            person.friends.emplace_back(id.AsText());
        persons.push_back(std::move(person));
    }
    return persons;
}

const People::Person *People::Find(std::string_view playerId) const {
    for (const std::vector<Person> *persons : {&players, &signIns})
        if (const auto found = std::ranges::find(*persons, playerId, &Person::id);
            found != persons->end() && !playerId.empty())
            return &*found;
    return nullptr;
}

const People::Person *People::FindBySocialId(std::string_view socialId) const {
    return socialId.starts_with("pid") ? Find(socialId.substr(3)) : nullptr;
}

BACKEND_SERVICE(People)

}
