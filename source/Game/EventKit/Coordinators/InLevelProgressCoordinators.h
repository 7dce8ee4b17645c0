#pragma once

#include "Game/EventKit/Coordinators/CountingProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorIds.h"
#include "MatchGame/Levels/IBoardStatsCollector.h"

namespace MatchGame {
class ResolveEnd;
}

namespace Tarrowby {

struct BoosterUseCompletedEvent;

// Coordinators that count what happens on the board, also when the player plays an old level again. Most of them only
// count in levels that are won.

// Counts the pieces of one kind that broke in won levels. Its id joins the names of the kind and its variant, such as
// "PieceStrawberry".
class BlockCollectProgressCoordinator : public InLevelProgressCoordinator {
public:
    std::string Id() const override { return blockName + variantName; }
    int32_t DefaultScoreDelta() const override { return DefaultScoreDeltaOr(1); }

    static void Describe(TypeDescription<BlockCollectProgressCoordinator> type);

protected:
    void SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) override;
    virtual void OnLevelWin();

    static int32_t CountBroken(std::string_view block, std::string_view variant);

    std::string blockName;
    std::string variantName{MatchGame::IBoardStatsCollector::AnyVariant};
};

// Counts the pieces of several kinds together.
class MultiBlockCollectProgressCoordinator final : public BlockCollectProgressCoordinator {
public:
    struct BlockAndVariant {
        std::string blockName;
        std::string variantName{MatchGame::IBoardStatsCollector::AnyVariant};
        static void Describe(TypeDescription<BlockAndVariant> type);
    };

    static void Describe(TypeDescription<MultiBlockCollectProgressCoordinator> type);

protected:
    void OnLevelWin() override;

private:
    std::vector<BlockAndVariant> additionalBlocks;
};

// Counts how many blockers of one kind were collected in won levels.
class BlockersProgressCoordinator final : public InLevelProgressCoordinator {
public:
    static Owned<BlockersProgressCoordinator> For(std::string blockerName);
    std::string Id() const override { return blockerName; }
    int32_t DefaultScoreDelta() const override { return DefaultScoreDeltaOr(1); }

    static void Describe(TypeDescription<BlockersProgressCoordinator> type);

protected:
    void SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) override;

private:
    void OnLevelWin();

    std::string blockerName;
};

// Reports after every move how many explosive pieces broke in that move. The callback given to
// SubscribeToTempScoreUpdates also gets the count so far while the move is in progress.
class ExplosiveBlockLiveCollectProgressCoordinator final : public InLevelProgressCoordinator {
public:
    std::string Id() const override { return std::string(ProgressCoordinatorIds::EXPLOSIVE_BLOCK_LIVE_COLLECT); }
    int32_t DefaultScoreDelta() const override { return DefaultScoreDeltaOr(0); }

    void SubscribeToTempScoreUpdates(ScoreUpdateCallback callback);
    void UnsubscribeFromTempScoreUpdates();

    static void Describe(TypeDescription<ExplosiveBlockLiveCollectProgressCoordinator> type);

protected:
    void SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) override;
    void UnsubscribeGameEvents() override;

private:
    void OnResolveEnd(MatchGame::ResolveEnd &command);
    void SubscribeTempProgressEvents();
    void UnsubscribeTempProgressEvents() { tempLevelHandlers.Remove(); }
    void OnBoardStatsUpdated();
    // Called when a level begins.
    void Reset() { previousExplosiveness = previousTempProgress = 0; }

    int32_t previousExplosiveness = 0;
    int32_t previousTempProgress = 0;
    ScoreUpdateCallback tempProgressUpdateCallback;
    Norvex::BusHandlers tempHandlers;
    Norvex::BusHandlers tempLevelHandlers;
};

// Counts how often one booster was used. Uses in a lost level are reported with the next win.
class BoosterUseProgressCoordinator final : public PotentialScoreCoordinator<InLevelProgressCoordinator> {
public:
    std::string Id() const override { return boosterId; }

    static void Describe(TypeDescription<BoosterUseProgressCoordinator> type);

protected:
    void SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) override;

private:
    void OnBoosterUseCompleted(BoosterUseCompletedEvent &event);
    void OnLevelWin() { ReportTotal(); }

    std::string boosterId;
};

// Counts how often pets used their powers in won levels.
class PetPowerUsageProgressCoordinator final : public InLevelProgressCoordinator {
public:
    std::string Id() const override { return std::string(ProgressCoordinatorIds::PET_POWER_USAGE); }
    int32_t DefaultScoreDelta() const override { return DefaultScoreDeltaOr(1); }

    static void Describe(TypeDescription<PetPowerUsageProgressCoordinator> type);

protected:
    void SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) override;

private:
    void OnLevelWin();
};

}
