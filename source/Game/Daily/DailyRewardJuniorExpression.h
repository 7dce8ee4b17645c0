#pragma once

#include "Game/Daily/DailyRewardThemeDataAccessor.h"
#include "Game/Daily/IDailyRewardService.h"

#include "Engine/Utilities/Randomizer.h"

namespace Tarrowby {

// What Junior, the chef's apprentice, makes of the player's streak: a pose and a phrase.
class DailyRewardJuniorExpression {
public:
    enum class Pose : int32_t { Idle, Mixing, Celebrating, Sad };

    // The times at which his greeting changes, in seconds after the player's midnight.
    static constexpr int32_t SecondsToday2Am = 7200;
    static constexpr int32_t SecondsToday6Am = 21600;
    static constexpr int32_t SecondsToday12Pm = 43200;
    static constexpr int32_t SecondsToday4Pm = 57600;
    static constexpr int32_t SecondsToday9Pm = 75600;

    explicit DailyRewardJuniorExpression(DailyRewardThemeDataAccessor &theme) : theme(&theme) {}

    // Returns the pose and the phrase, in the player's language.
    std::pair<Pose, std::string> GetJuniorExpression(bool purchasedDailyDouble);

    // Tell Junior that the player has continued his streak after a missed day, or ended it.
    void ContinuedStreak() { continuedStreak = true; }
    void EndedStreak() { endedStreak = true; }

private:
    std::string AlreadyCollectedKey();
    std::pair<Pose, std::string> FirstLogin(const IDailyRewardService &reward, bool purchasedDailyDouble);
    bool TossCoin() { return randomizer.CreateInt(0, 100) >= 50; }

    DailyRewardThemeDataAccessor *theme;
    Norvex::Randomizer randomizer{Norvex::Randomizer::RandomSeed()};
    bool continuedStreak = false;
    bool endedStreak = false;
};

}
