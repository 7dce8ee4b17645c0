#pragma once

#include "CommonSdk/Data/SettingSlip.h"

// Looks through what producers change of the live configuration, before it goes out to all players: one value that
// can't be read ends the reading of its whole root, and with some nobody gets on (AbstractConfigRoot::Check).
namespace Tarrowby::LiveChanges {

struct Slip {
    // The one that is to blame.
    size_t change = 0;
    std::string problem;
    // It changes nothing, and does no harm.
    bool isIdle = false;
};

// Of an action's "deltas", such as [["game.maxEpisodes", 9], ["miniGame.enabled"]], which change the live configuration
// of the backend's seed. They are judged together: some are only right beside others.
std::vector<Slip> FindSlips(const List &deltas);

// Of a root of the backend's seed, which is laid over the game's own. Their paths begin there.
std::vector<Kelvane::CommonSdk::SettingSlip> FindSlipsInRoot(const std::string &root, const Value &seeded);

// What nothing reads in one of the game's own roots, or why nobody could get on with it, and which of its files brings
// that in.
struct OwnSlip {
    std::string file;
    Kelvane::CommonSdk::SettingSlip slip;
};
std::vector<OwnSlip> FindSlipsInOwnRoots();

}
