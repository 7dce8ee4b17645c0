#pragma once

#include "Foundation/Asset.h"

#include <concepts>
#include <string>
#include <utility>
#include <vector>

namespace Tarrowby {

// A simulated rival whose score grows with the time that passes and with the player's points. Its event stores the
// score.
class ParameterizedLeaderboardBot {
public:
    // The limits of the random numbers by which each gain is multiplied.
    struct BotProgressMultipliersMinMaxRange {
        float minPointsPerSecondMultiplier = 0;
        float maxPointsPerSecondMultiplier = 0;
        float minPointsPerPlayerPointMultiplier = 0;
        float maxPointsPerPlayerPointMultiplier = 0;

        static void Describe(TypeDescription<BotProgressMultipliersMinMaxRange> type);
    };
    struct BotParams {
        // How hard the bot is to beat.
        float pointsMultiplier = 0;
    };
    // How many points a bot gets for each second, and for each point of the player. Fields named "...Chance" are
    // percentages.
    struct PlayerMultipliers {
        float PointsPerSecondElapsed = 0;
        float PointsPerPlayerPoint = 0;
        // The chance, in percent, that a point of the player also adds to the score of the bot.
        int32_t PlayerPointAccumulationChance = 0;
        // The chance that the bot loses points, for kinds of bots that can.
        int32_t ProgressLossChance = 0;

        std::string ToString() const;
    };

    virtual ~ParameterizedLeaderboardBot() = default;

    // Adds the points that the bot gets for `timeElapsed` seconds and for `pointsAdded` points of the player. Returns
    // the bot's new score.
    virtual float MakeProgress(int64_t timeElapsed, int32_t pointsAdded, int32_t maxPossibleScore);

    float CurrentScore() const { return currentScore; }
    int32_t CurrentScoreRoundedDown() const { return int32_t(currentScore); }
    void SetCurrentScore(float score) { currentScore = score; }
    void Reset() { currentScore = 0; }

    const BotParams &GetBotParams() const { return botParams; }
    void SetBotParams(const BotParams &params) { botParams = params; }
    const PlayerMultipliers &GetPlayerMultipliers() const { return playerMultipliers; }
    void SetPlayerMultipliers(const PlayerMultipliers &multipliers) { playerMultipliers = multipliers; }
    void SetBotProgressRandomizer(const BotProgressMultipliersMinMaxRange &range) {
        botProgressMultipliersMinMaxRange = range;
    }

private:
    int32_t CountPlayerPoints(int32_t pointsAdded) const;

    BotProgressMultipliersMinMaxRange botProgressMultipliersMinMaxRange;
    BotParams botParams;
    PlayerMultipliers playerMultipliers;
    float currentScore = 0;
};

// Holds an event's simulated rivals. Saving them is left to the event.
template <std::derived_from<ParameterizedLeaderboardBot> TBot>
class ParameterizedLeaderboardSimulator : public DataAsset {
public:
    static constexpr float DEFAULT_BOT_DIFFICULTY_MULTIPLIER = 1;
    using PlayerMultipliers = ParameterizedLeaderboardBot::PlayerMultipliers;
    using Setups = std::vector<std::pair<PlayerMultipliers, float>>;

    // Makes a bot for each entry, with its score.
    virtual void SetupLeaderboard(const Setups &setups) {
        CreateLeaderboard(int32_t(setups.size()));
        for (size_t i = 0; i < setups.size(); ++i) {
            bots[i].SetBotProgressRandomizer(defaultBotProgressMultipliersMinMaxRange);
            bots[i].SetBotParams({DEFAULT_BOT_DIFFICULTY_MULTIPLIER});
            bots[i].SetPlayerMultipliers(setups[i].first);
            bots[i].SetCurrentScore(setups[i].second);
        }
    }
    void SetupLeaderboard(const std::vector<PlayerMultipliers> &multipliers, int32_t defaultScore) {
        Setups setups;
        for (const PlayerMultipliers &one : multipliers)
            setups.emplace_back(one, float(defaultScore));
        SetupLeaderboard(setups);
    }
    void CreateLeaderboard(int32_t noOfBots) {
        bots.clear();
        bots.resize(size_t(noOfBots));
    }
    std::vector<TBot> &GetLeaderboard() { return bots; }
    const std::vector<TBot> &GetLeaderboard() const { return bots; }
    // Sets all scores to 0, or removes the bots.
    void ResetLeaderboard(bool removeBots) {
        for (TBot &bot : bots)
            bot.Reset();
        if (removeBots)
            bots.clear();
    }

    static void Describe(TypeDescription<ParameterizedLeaderboardSimulator> type) {
        type.template Base<DataAsset>()
            .template Field<&ParameterizedLeaderboardSimulator::defaultBotProgressMultipliersMinMaxRange>(
                "defaultBotProgressMultipliersMinMaxRange");
    }

private:
    ParameterizedLeaderboardBot::BotProgressMultipliersMinMaxRange defaultBotProgressMultipliersMinMaxRange;
    std::vector<TBot> bots;
};

}
