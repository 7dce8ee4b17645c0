/*
 * Finds the entry of one bot in a list of settings, and gives null for a bad index or an entry
 * that is no dictionary.
 */
#include "Game/EventKit/Rivals/LeaderboardConfigHelper.h"

#include "Foundation/ProcessState.h"

namespace Tarrowby {

static constinit ProcessWide<List> emptyBotData;

const List &LeaderboardConfigHelper::EmptyBotData() { return emptyBotData.Get(); }

Dictionary LeaderboardConfigHelper::EntryOf(const List &botConfig, int32_t botIndex) {
    if (botIndex < 0 || botIndex >= NumBots(botConfig))
        return nullptr;
    const Value entry = botConfig[size_t(botIndex)];
    return entry.IsDictionary() ? entry.AsDictionary() : nullptr;
}

}
