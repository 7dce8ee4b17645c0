#pragma once

#include "Foundation/Value.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

namespace Tarrowby {

class LevelAnalyticsEventsHandler;
struct RoundEndEvent;

// Supplies what analytics report about the level. There is a provider for each place where the player can be. The
// defaults here are for a player who has nothing to do with a level.
class ILevelDataProvider {
public:
    using OptionalInt = std::optional<int32_t>;
    using BoosterCounts = std::optional<std::map<std::string, int32_t>>;

    virtual ~ILevelDataProvider() = default;

    // One id that tells both the world and the level.
    virtual Value RoomID() const { return int32_t(0); }
    // Which attempt at the level this is.
    virtual OptionalInt Round() const { return {}; }

    virtual Value StarsWon() const { return {}; }
    virtual Value Score() const { return {}; }
    virtual Value ResultType(const RoundEndEvent &) const { return {}; }

    virtual int32_t PregameBoostersUsed() const { return 0; }
    virtual int32_t IngameBoostersUsed() const { return 0; }
    virtual int32_t PostgameBoostersUsed() const { return 0; }
    // The boosters that were suggested in this round, and those of them that were used.
    virtual BoosterCounts RecommendedBoosters() const { return {}; }
    virtual BoosterCounts RecommendedBoostersUsed() const { return {}; }
    virtual List DesperateBuyInfo() const { return nullptr; }

    virtual OptionalInt InitMoves() const { return {}; }
    virtual OptionalInt TotalMoves() const { return {}; }
    virtual OptionalInt MovesLeft() const { return {}; }
    // How much of each goal is done, in percent.
    virtual OptionalInt G1() const { return {}; }
    virtual OptionalInt G2() const { return {}; }
    virtual OptionalInt G3() const { return {}; }
    virtual OptionalInt G4() const { return {}; }

    virtual OptionalInt TutorialScreens() const { return {}; }
    virtual OptionalInt BreakerTap() const { return {}; }
    virtual OptionalInt MatchSquare() const { return {}; }
    virtual OptionalInt Match4() const { return {}; }
    virtual OptionalInt MatchBomb() const { return {}; }
    virtual OptionalInt Match5() const { return {}; }
    virtual OptionalInt Combinations() const { return {}; }
    virtual OptionalInt Matches() const { return {}; }
    virtual OptionalInt Explosiveness() const { return {}; }
    virtual Value BlocksCollected() const { return {}; }
    virtual Value ObjectivesCollected() const { return {}; }
    virtual Value BreakersUsed() const { return {}; }

    // The name of the level's file, and a hash of its content.
    virtual std::string LevelVersion() const { return {}; }
    virtual std::string LevelHash() const { return {}; }
    virtual std::optional<std::vector<std::string>> LevelTypeTags() const { return {}; }
    // How the colours of the board's pieces are distributed.
    virtual std::string RCWInfo() const { return {}; }
};

// Supplies the data while the player is in a level.
class InLevelDataProvider final : public ILevelDataProvider {
public:
    static constexpr std::string_view RainbowRunPrefix = "r_";
    static constexpr std::string_view TierChallengePrefix = "bc_";
    static constexpr std::string_view BiscaneWalkPrefix = "vw_";

    // "3_5" is the fifth level of the third episode. After an error, which is logged, the text is empty.
    Value RoomID() const override;
    OptionalInt Round() const override;

    Value StarsWon() const override;
    Value Score() const override;
    Value ResultType(const RoundEndEvent &event) const override;

    int32_t PregameBoostersUsed() const override;
    int32_t IngameBoostersUsed() const override;
    int32_t PostgameBoostersUsed() const override;
    BoosterCounts RecommendedBoosters() const override;
    BoosterCounts RecommendedBoostersUsed() const override;
    List DesperateBuyInfo() const override;

    OptionalInt InitMoves() const override;
    OptionalInt TotalMoves() const override;
    OptionalInt MovesLeft() const override;
    OptionalInt G1() const override { return RoundedGoal(0); }
    OptionalInt G2() const override { return RoundedGoal(1); }
    OptionalInt G3() const override { return RoundedGoal(2); }
    OptionalInt G4() const override { return RoundedGoal(3); }

    OptionalInt TutorialScreens() const override;
    OptionalInt BreakerTap() const override;
    OptionalInt MatchSquare() const override;
    OptionalInt Match4() const override;
    OptionalInt MatchBomb() const override;
    OptionalInt Match5() const override;
    OptionalInt Combinations() const override;
    OptionalInt Matches() const override;
    OptionalInt Explosiveness() const override;
    Value BlocksCollected() const override;
    Value ObjectivesCollected() const override;
    Value BreakersUsed() const override;

    std::string LevelVersion() const override;
    std::string LevelHash() const override;
    std::optional<std::vector<std::string>> LevelTypeTags() const override;
    std::string RCWInfo() const override;

private:
    static std::string FindRoom();
    static OptionalInt RoundedGoal(int32_t index);
};

class OutOfLevelDataProvider : public ILevelDataProvider {};

// Supplies the data while the player is choosing a level.
class PreLevelDataProvider final : public OutOfLevelDataProvider {
public:
    Value RoomID() const override { return inLevelProvider.RoomID(); }
    OptionalInt Round() const override { return inLevelProvider.Round(); }

private:
    InLevelDataProvider inLevelProvider;
};

}
