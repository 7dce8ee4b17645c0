#pragma once

#include "Engine/State/UntypedDictionaryHelper.h"

namespace Tarrowby {

// Reads settings that stand in a list with an entry for each bot. Whatever is missing reads as the default.
struct LeaderboardConfigHelper {
    static const List &EmptyBotData();

    // Returns one setting of a bot. botConfig may be null, and so may config below.
    template <typename T>
    static T BotConfigData(const List &botConfig, int32_t botIndex, std::string_view key,
                           const std::type_identity_t<T> &defaultValue) {
        return Norvex::UntypedDictionaryHelper::Get<T>(EntryOf(botConfig, botIndex), key, defaultValue);
    }
    template <typename T>
    static T LeaderboardConfigData(const Dictionary &config, std::string_view key,
                                   const std::type_identity_t<T> &defaultValue) {
        return Norvex::UntypedDictionaryHelper::Get<T>(config, key, defaultValue);
    }
    static int32_t NumBots(const List &botConfig) { return botConfig ? int32_t(botConfig.Count()) : 0; }

private:
    static Dictionary EntryOf(const List &botConfig, int32_t botIndex);
};

}
