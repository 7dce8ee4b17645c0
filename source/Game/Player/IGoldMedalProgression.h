#pragma once

#include <cstdint>
#include <optional>

// Gold medals and diamond stars, which a world's levels may offer. Without a levelId, the current level is meant.
namespace Tarrowby {

enum class GoldMedalStateEnum : int32_t { NotAttempted, Attempted, Failed, Success };
enum class DiamondStarsStateEnum : int32_t { NotAttempted, Attempted, PassedDiamondCondition, Success };

// The gold medals of one world. While their event runs, a win at the first attempt at a level earns one.
class IGoldMedalData {
public:
    virtual ~IGoldMedalData() = default;
    virtual GoldMedalStateEnum GetCurrentGoldMedalState(std::optional<int32_t> levelId = {}) const = 0;
    virtual void ChangeState(GoldMedalStateEnum value, std::optional<int32_t> levelId = {}) = 0;
    virtual bool HasGoldMedal(std::optional<int32_t> levelId = {}) const = 0;
    virtual int32_t GoldMedalCount() const = 0;
    virtual void SetGoldMedalCount(int32_t value) = 0;
    virtual bool IsGoldMedalActive() const = 0;

    bool ShowGoldMedalCelebration = false;
};

class IGoldMedalProgression {
public:
    virtual ~IGoldMedalProgression() = default;
    virtual IGoldMedalData &GoldMedalData() = 0;
};

// Diamond stars. No world has them yet.
class IDiamondStarsData {
public:
    virtual ~IDiamondStarsData() = default;
    virtual DiamondStarsStateEnum GetCurrentDiamondStarsState(std::optional<int32_t> levelId = {}) const = 0;
    virtual void ChangeState(DiamondStarsStateEnum value, std::optional<int32_t> levelId = {}) = 0;
    virtual bool HasDiamondStars(std::optional<int32_t> levelId = {}) const = 0;
    virtual int32_t DiamondStarsCount() const = 0;
    virtual void SetDiamondStarsCount(int32_t value) = 0;
    virtual bool IsDiamondStarsActive() const = 0;

    bool ShowDiamondStarsCelebration = false;
};

class IDiamondStarsProgression {
public:
    virtual ~IDiamondStarsProgression() = default;
    virtual IDiamondStarsData &DiamondStarsData() = 0;
};

}
