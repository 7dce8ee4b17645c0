#pragma once

#include "CommonSdk/Data/SettingSlip.h"

// Checks producers' changes to the live configuration before they go out to all players: a single value that can't be
// read ends the reading of its whole root, and some values would keep everybody from playing
// (AbstractConfigRoot::Check).
namespace Tarrowby::LiveChanges {

struct Slip {
    // The index of the change that is to blame.
    size_t change = 0;
    std::string problem;
    // Whether the change is harmless, but has no effect.
    bool isIdle = false;
};

// Finds slips in an action's "deltas", such as [["game.maxEpisodes", 9], ["miniGame.enabled"]]. They change the live
// configuration in content/backend/config/, and are judged together, since some are only valid along with others.
std::vector<Slip> FindSlips(const List &deltas);

// Finds slips in `seeded`, the live changes to a configuration root such as "theme". The slips' paths leave out the
// root's name.
std::vector<Kelvane::CommonSdk::SettingSlip> FindSlipsInRoot(const std::string &root, const Value &seeded);

// A slip in the game's own configuration: a setting that nothing reads, a value that can't be read, or one that makes
// play impossible.
struct OwnSlip {
    std::string file;
    Kelvane::CommonSdk::SettingSlip slip;
};
std::vector<OwnSlip> FindSlipsInOwnRoots();

}
