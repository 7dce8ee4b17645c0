#pragma once

#include "Foundation/Conversion.h"

// Through these interfaces, a leaderboard of simulated rivals (bots) reads its settings and stores its state. The event
// implements them, and stores the values as it likes. For a value that is missing or doesn't convert, the caller gets
// the default that he has passed.
namespace Tarrowby {

// Provides the settings of each bot, by the bot's index in the configuration.
class IBotConfig {
public:
    virtual ~IBotConfig() = default;
    virtual Value BotConfigData(int32_t botIndex, std::string_view key, const Value &defaultValue) const = 0;
    template <typename T>
    T BotConfigData(int32_t botIndex, std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return TryConvert<T>(BotConfigData(botIndex, key, Value(defaultValue))).value_or(defaultValue);
    }
};

// Stores the state of each bot, by the bot's index in the leaderboard.
class IBotState {
public:
    virtual ~IBotState() = default;
    virtual Value GetBotStateData(int32_t botIndex, std::string_view key, const Value &defaultValue) const = 0;
    virtual void SetBotStateData(int32_t botIndex, std::string_view key, const Value &value) = 0;
    template <typename T>
    T GetBotStateData(int32_t botIndex, std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return TryConvert<T>(GetBotStateData(botIndex, key, Value(defaultValue))).value_or(defaultValue);
    }
};

class ILeaderboardConfig {
public:
    virtual ~ILeaderboardConfig() = default;
    virtual Value LeaderboardConfigData(std::string_view key, const Value &defaultValue) const = 0;
    virtual int32_t NumBotsConfig() const = 0;
    template <typename T>
    T LeaderboardConfigData(std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return TryConvert<T>(LeaderboardConfigData(key, Value(defaultValue))).value_or(defaultValue);
    }
};

class ILeaderboardState {
public:
    virtual ~ILeaderboardState() = default;
    virtual Value GetLeaderboardStateData(std::string_view key, const Value &defaultValue) const = 0;
    virtual void SetLeaderboardStateData(std::string_view key, const Value &value) = 0;
    template <typename T>
    T GetLeaderboardStateData(std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return TryConvert<T>(GetLeaderboardStateData(key, Value(defaultValue))).value_or(defaultValue);
    }
};

}
