/*
 * Stores a record for each player who has called one of the operations in the constructor's list,
 * and looks up the records of others by id. Change and LookUp both read through Of, which falls
 * back to the name of a made-up person.
 */
#include "StandIns/Backend/Protocol/Displays.h"

#include "StandIns/Backend/Accounts/People.h"
#include "StandIns/Backend/Protocol/PlayerStates.h"
#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

Displays::Displays(Frame &frame) : Service(frame) {
    database.Define("CREATE TABLE IF NOT EXISTS displays(id TEXT PRIMARY KEY, record JSON)");
    Gateway &gateway = frame.Get<Gateway>();
    // One handler serves them all, as it goes by the parameters given and not by the operation's
    // name.
    for (const char *name : {"id.refresh", "id.name", "id.image", "id.data", "id.setDisplay"})
        gateway.OnOperation(name, std::bind_front(&Displays::Change, this));
    gateway.OnOperation("id.display", std::bind_front(&Displays::LookUp, this));
}

Dictionary Displays::Of(std::string_view id) {
    if (const Value record = database.Cell("SELECT record FROM displays WHERE id = ?", {id}); !record.IsNull())
        return record.AsDictionary();
    const People::Person *person = frame.Get<People>().FindBySocialId(id);
    return person ? Dictionary{{"n", person->name}} : Dictionary();
}

Dictionary Displays::Change(const Call &call) {
    const std::string socialId = frame.Get<PlayerStates>().SocialIdOf(call.player);
    // A record that was saved under the client id is no longer used here once the player has a
    // social id.
    const std::string id = socialId.empty() ? call.player : socialId;
    // Starts from the present record, so a call that gives only "i" keeps the name.
    const Dictionary record = Of(id);
    for (const std::string_view key : {"n", "i", "d"})
        if (const Value given = ValueAt(call.parameters, key); !given.IsNull())
            record.Set(key, given);
    database.Run("REPLACE INTO displays VALUES(?, ?)", {id, record});
    return record;
}

Dictionary Displays::LookUp(const Call &call) {
    const Dictionary found;
    for (const Value &id : call.parameters["ids"].AsList())
        if (const Dictionary record = Of(id.AsText()); !record.IsEmpty())
            found.Set(id.AsText(), record);
    return {{"d", found}};
}

BACKEND_SERVICE(Displays)

}
