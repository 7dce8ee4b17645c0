/*
 * Answers "quests.userState" with the tree of the game that the request names. A tree from
 * SetState is looked up in the database first, then the one read from the seed at construction.
 * The caller's id plays no part, so all players get the same answer.
 */
#include "StandIns/Backend/Protocol/OtherGames.h"

#include "StandIns/Backend/Protocol/Trees.h"

namespace StandIns {

OtherGames::OtherGames(Frame &frame) : Service(frame), seeded(frame.Seed().ReadFolder("games")) {
    database.Define("CREATE TABLE IF NOT EXISTS otherGames(game TEXT PRIMARY KEY, tree JSON)");
    frame.Get<Gateway>().OnOperation("quests.userState", std::bind_front(&OtherGames::UserState, this));
}

void OtherGames::SetState(std::string_view game, const Dictionary &tree) {
    database.Run("REPLACE INTO otherGames VALUES(?, ?)", {game, tree});
}

Dictionary OtherGames::UserState(const Call &call) {
    const std::string game = RequiredText(call.parameters, "gid");
    Value tree = database.Cell("SELECT tree FROM otherGames WHERE game = ?", {game});
    // The seed only fills in for a game without a row, so what SetState has stored wins.
    if (const auto state = seeded.find(game); tree.IsNull() && state != seeded.end())
        tree = state->second;
    if (tree.IsNull())
        throw OperationRefusal(404, "The player has not played that game");
    return {{"userState", tree}};
}

BACKEND_SERVICE(OtherGames)

}
