#pragma once

#include "Game/EventKit/Coordinators/CountingProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorIds.h"
#include "Game/EventKit/IEventTraits.h"
#include "Game/Player/AtStake.h"

namespace Tarrowby {

// The data for a WinStreakProgressCoordinator. StateData is the event whose state holds the streak.
struct WinStreakProgressCoordinatorDataContext : BaseProgressCoordinatorDataContext {
    WinStreakProgressCoordinatorDataContext(Dictionary data, Ref<IHasStateData> stateData)
        : BaseProgressCoordinatorDataContext(std::move(data)), StateData(std::move(stateData)) {}

    Ref<IHasStateData> StateData;
};
struct LoseStreakProgressCoordinatorDataContext : BaseProgressCoordinatorDataContext {
    LoseStreakProgressCoordinatorDataContext(Dictionary data, Ref<IHasStateData> stateData)
        : BaseProgressCoordinatorDataContext(std::move(data)), StateData(std::move(stateData)) {}

    Ref<IHasStateData> StateData;
};

// The base of coordinators for won or lost levels in a row. The event's state holds the streak, but 0 during a level,
// so that a level that never ends breaks it. During the level, CachedStreak() returns the streak.
class StreakProgressCoordinator : public CountingProgressCoordinator {
public:
    int32_t PotentialScoreDelta() const override { return CanMakeProgressOnLevelWin() ? 1 : 0; }
    int32_t DefaultScoreDelta() const override { return DefaultScoreDeltaOr(1); }

protected:
    explicit StreakProgressCoordinator(std::string_view stateKey) : stateKey(stateKey) {}

    // Reads the streak from the event's state, unless a level is being played.
    void Follow(const Ref<IHasStateData> &event);
    void Listen(Norvex::BusHandlers &handlers) override;
    virtual void OnLevelWon() = 0;
    virtual void OnLevelLost() = 0;

    int32_t StoredStreak() const { return stateData ? AtStake::Get<int32_t>(*stateData, stateKey, 0) : 0; }
    void StoreStreak(int32_t streak);
    int32_t CachedStreak() const { return cachedStreak; }
    // Sets the streak here and in the event's state.
    void SetStreak(int32_t streak) {
        cachedStreak = streak;
        StoreStreak(streak);
    }

private:
    void OnLevelLoadComplete();
    void OnLevelUnloadComplete() { isInPlay = false; }

    const std::string_view stateKey;
    Ref<IHasStateData> stateData;
    int32_t cachedStreak = 0;
    bool isInPlay = false;
};

// Counts wins, and keeps how many came in a row.
class WinStreakProgressCoordinator : public StreakProgressCoordinator {
public:
    WinStreakProgressCoordinator() : StreakProgressCoordinator("currentWinStreak") {}

    std::string Id() const override { return std::string(ProgressCoordinatorIds::WIN_STREAK); }
    using StreakProgressCoordinator::SetData;
    void SetData(const BaseProgressCoordinatorDataContext &context) override;

    // The streak in the event's state.
    int32_t CurrentWinStreak() const { return StoredStreak(); }
    void SetCurrentWinStreak(int32_t value) { StoreStreak(value); }
    void DebugSetWinStreak(int32_t winStreak) { SetStreak(winStreak); }

    static void Describe(TypeDescription<WinStreakProgressCoordinator> type);

protected:
    // Called when a level that counts is won. HandleLevelLost is called when it is lost or left.
    virtual void HandleOnLevelWon();
    virtual void HandleLevelLost();

private:
    void OnLevelWon() final;
    void OnLevelLost() final;
};

// Counts losses, and begins anew after a win.
class LoseStreakProgressCoordinator final : public StreakProgressCoordinator {
public:
    LoseStreakProgressCoordinator() : StreakProgressCoordinator("currentLoseStreak") {}

    std::string Id() const override { return std::string(ProgressCoordinatorIds::LOSE_STREAK); }
    using StreakProgressCoordinator::SetData;
    void SetData(const BaseProgressCoordinatorDataContext &context) override;

    int32_t CurrentLoseStreak() const { return StoredStreak(); }
    void SetCurrentLoseStreak(int32_t value) { StoreStreak(value); }

    static void Describe(TypeDescription<LoseStreakProgressCoordinator> type);

private:
    void OnLevelWon() override;
    void OnLevelLost() override;
};

}
