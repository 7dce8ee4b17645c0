/*
 * Defines two small messages, one for what happens in the game and one for what the backend
 * reports. Both are told apart by a Type that is free text, so the constants are names to compare
 * it with and not a closed set.
 */
#pragma once

#include "Foundation/Value.h"

#include <string>

namespace gs {

// Something that happens in the game, which services hear of through the system services.
struct GSEvent {
    // Compared as exact text, and the spellings follow no common pattern, so use the constants and
    // not a literal.
    static constexpr std::string_view MAP_READY = "mapReady";
    static constexpr std::string_view PLAY_SCREEN = "playScreen";
    static constexpr std::string_view FIXUP = "gsFixup";
    static constexpr std::string_view CONFIG_CHANGE = "OnConfigChange";
    static constexpr std::string_view RECOVERED = "OnStateRecovered";
    static constexpr std::string_view STORAGE_LOW = "gsStorageLow";
    static constexpr std::string_view STORAGE_FAILURE = "gsStorageFailure";
    static constexpr std::string_view STORAGE_AVAILABLE = "gsStorageAvailable";
    static constexpr std::string_view STORAGE_INITIALIZED = "gsStorageInitialized";

    std::string Type;
};

// Something that has happened to the player on the backend.
struct GSServerEvent {
    static constexpr std::string_view CLAN_CONNECT = "PELLOQ_CLAN_CONNECT";
    static constexpr std::string_view CLAN_CHANGE = "PELLOQ_CLAN_CHANGE";
    static constexpr std::string_view CLAN_DISCONNECT = "PELLOQ_CLAN_DISCONNECT";
    static constexpr std::string_view CLAN_USER_CHANGE = "PELLOQ_CLAN_USER_CHANGE";
    static constexpr std::string_view FB_TRANS_COMPLETE = "PELLOQ_FB_TRANS_COMPLETE";

    std::string Type;
    // Null unless the sender sets it, so a reader has to allow for an event without data.
    Dictionary Data = nullptr;
};

}
