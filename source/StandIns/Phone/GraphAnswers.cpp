/*
 * Answers the game's Graph requests from the people in People::File. AnswerGraphRequest splits the
 * text into a GraphQuery and hands it to a PeopleGraph made for this one request, which looks up a
 * person, lists friends or works through a batch of such queries. An unknown object and a thrown
 * Error both become a dictionary with an "error" entry, so the caller gets a reply of the same
 * form either way.
 */
#include "StandIns/Phone/GraphAnswers.h"

#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/Uri.h"
#include "Hostside/Web/ServerRoot.h"
#include "StandIns/Backend/Social/Pictures.h"

namespace StandIns {

namespace {

// A request such as "/me/friends?fields=id,name&limit=5".
struct GraphQuery {
    // Without a "?", the whole text is the path.
    explicit GraphQuery(std::string_view text) : path(text.substr(0, text.find('?'))) {
        // The minimum keeps substr within the text when there is no query: "/me" has 3 characters,
        // so it starts at 3 and not at 4, which would throw.
        for (const std::string &pair : Split(text.substr(std::min(path.size() + 1, text.size())), '&')) {
            // Splits at the first "=" only, so a value may contain more of them. Values are
            // unescaped after splitting, so an escaped "&" doesn't end its value. Pairs without
            // "=" are dropped.
            if (const size_t equals = pair.find('='); equals != pair.npos)
                parameters[pair.substr(0, equals)] = Uri::UnescapeDataString(pair.substr(equals + 1));
        }
    }
    std::string Parameter(const std::string &name, std::string fallback) const {
        return parameters.contains(name) ? parameters.at(name) : fallback;
    }

    std::string path;
    std::map<std::string, std::string> parameters;
};

Dictionary GraphError(std::string_view message) {
    return {{"error", Dictionary{{"type", "GraphMethodException"}, {"message", message}}}};
}

Dictionary FieldsOfPerson(const People::Person &person, const GraphQuery &query) {
    const Dictionary picture{{"width", 128},
                             {"height", 128},
                             {"is_silhouette", false},
                             {"url", Pictures::AddressOf(ServerRoot::Address(), person.account)}};
    // A name without a space is its own first name, since substr then takes all of it.
    const Dictionary all{{"name", person.name},
                         {"first_name", person.name.substr(0, person.name.find(' '))},
                         {"picture", Dictionary{{"data", picture}}}};
    const Dictionary asked{{"id", person.account}};
    for (const std::string &field : Split(query.Parameter("fields", "name"), ',')) {
        // A field may have its options: "picture.width(128)".
        const std::string name = Trim(field.substr(0, field.find('.')));
        // Fields that aren't known are left out without an error. The id is given whether asked
        // for or not.
        if (all.Has(name))
            asked.Set(name, all[name]);
    }
    return asked;
}

// Answers queries about the people in People::File, as the person who is logged in sees them.
class PeopleGraph {
public:
    explicit PeopleGraph(const People::Person &me) : me(me) {
        const People::File people = People::File::OnPhone();
        // Players and those who can sign in are searched as one list, players first.
        everybody = people.players;
        std::ranges::copy(people.signIns, std::back_inserter(everybody));
    }

    Dictionary Get(const GraphQuery &query) const {
        if (query.path == "/me/friends")
            return Friends(query);
        const auto person = std::ranges::find_if(everybody, [&](const People::Person &each) {
            return query.path == "/me" ? each.account == me.account : query.path == "/" + each.account;
        });
        return person == everybody.end() ? GraphError("There is no such object") : FieldsOfPerson(*person, query);
    }

    List Batch(const List &requests) const {
        const List answers;
        for (const Value &request : requests) {
            const Dictionary answer = Get(GraphQuery(request.AsDictionary()["relative_url"].AsText()));
            // The body is JSON as text within the answer, so the receiver must parse it again. An
            // unknown object gives 400 for its own entry, and the other requests are still
            // answered.
            answers.Add(Dictionary{{"code", answer.Has("error") ? 400 : 200}, {"body", Json::Stringify(answer)}});
        }
        return answers;
    }

private:
    Dictionary Friends(const GraphQuery &query) const {
        const auto limit = Parse<uint32_t>(query.Parameter("limit", "25"));
        const List friends;
        for (const People::Person &person : everybody) {
            // Friends are matched by id, whereas paths name people by account.
            if (friends.Count() < limit && std::ranges::count(me.friends, person.id) > 0)
                friends.Add(FieldsOfPerson(person, query));
        }
        // The total counts all friends, not just those listed: with 8 friends and a limit of 5, at
        // most 5 are listed and the total is 8.
        return {{"data", friends}, {"summary", Dictionary{{"total_count", me.friends.size()}}}};
    }

    // Only a reference, so the person must outlive this object.
    const People::Person &me;
    std::vector<People::Person> everybody;
};

}

Value AnswerGraphRequest(const People::Person &me, std::string_view text, Norvex::HTTPMethod method) {
    try {
        // Parsing stands inside the try block, so an Error from a malformed request is answered as
        // well.
        const GraphQuery query(text);
        if (method == Norvex::HTTPMethod::GET)
            return PeopleGraph(me).Get(query);
        if (method == Norvex::HTTPMethod::POST && query.parameters.contains("batch"))
            return PeopleGraph(me).Batch(Json::Parse(query.parameters.at("batch")).AsList());
        return GraphError("The request is not known");
    } catch (const Error &error) {
        return GraphError(error.Message());
    }
}

}
