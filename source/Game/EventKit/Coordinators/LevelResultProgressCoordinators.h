#pragma once

#include "Game/EventKit/Coordinators/CountingProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorIds.h"

#include <optional>

namespace Tarrowby {

// Counts won levels. It also reports the old total when a level that would have counted is lost.
class SimpleLevelWinProgressCoordinator : public PotentialScoreCoordinator<CountingProgressCoordinator> {
public:
    std::string Id() const override { return std::string(ProgressCoordinatorIds::LEVEL_WIN); }

    static void Describe(TypeDescription<SimpleLevelWinProgressCoordinator> type);

protected:
    void Listen(Norvex::BusHandlers &handlers) override;
    virtual void OnLevelLoadComplete() { RefreshPotentialScoreDelta(); }
    // Called for a won level that counts.
    virtual void HandleOnLevelWon();

    // The points for a win in the current attempt.
    virtual int32_t Award() const { return DefaultScoreDelta(); }
    void RefreshPotentialScoreDelta() { potentialScoreDelta = CanMakeProgressOnLevelWin() ? Award() : 0; }
    // The number of attempts at the current level, including this one.
    static std::optional<int32_t> Attempts();

private:
    void OnLevelWon();
    void OnLevelLost();
};

// Counts only levels that are won within a number of attempts.
class AttemptLevelWinProgressCoordinator : public SimpleLevelWinProgressCoordinator {
public:
    std::string Id() const override { return attemptCoordinatorId; }
    void CallbackIncrementedScore(int32_t levelWinDelta) { AddAndReport(levelWinDelta); }

    static void Describe(TypeDescription<AttemptLevelWinProgressCoordinator> type);

protected:
    int32_t Award() const override;

private:
    int32_t maxAttempts = 1;
    std::string attemptCoordinatorId;
};

class IFirstWinMultiplierTracking {
public:
    virtual ~IFirstWinMultiplierTracking() = default;
    // Whether the last win was worth more than usual.
    virtual bool FirstWinMultiplierActive() const = 0;
};

// Gives points for won levels, depending on the attempt. With the settings { "default": 10, "1": 30, "2": 20 }, a win
// at the first attempt gives 30.
class BonusLevelWinProgressCoordinator : public SimpleLevelWinProgressCoordinator, public IFirstWinMultiplierTracking {
public:
    std::string Id() const override { return std::string(ProgressCoordinatorIds::BONUS_LEVEL_WIN); }
    using SimpleLevelWinProgressCoordinator::SetData;
    void SetData(const BaseProgressCoordinatorDataContext &context) override;
    bool FirstWinMultiplierActive() const override { return firstWinMultiplierActive; }
    void CallbackIncrementedScore(int32_t levelWinDelta) { AddAndReport(levelWinDelta); }

    static void Describe(TypeDescription<BonusLevelWinProgressCoordinator> type);

protected:
    int32_t Award() const override;
    void HandleOnLevelWon() override;

private:
    bool firstWinMultiplierActive = false;
};

// Counts levels that were lost or left.
class SimpleLevelLoseProgressCoordinatorComponent final
    : public PotentialScoreCoordinator<CountingProgressCoordinator> {
public:
    std::string Id() const override { return std::string(ProgressCoordinatorIds::LEVEL_LOSE); }

    static void Describe(TypeDescription<SimpleLevelLoseProgressCoordinatorComponent> type);

protected:
    void Listen(Norvex::BusHandlers &handlers) override;

private:
    void OnLevelLoadComplete() { potentialScoreDelta = CanMakeProgressOnLevelWin() ? DefaultScoreDelta() : 0; }
    void OnLevelLost();
};

}
