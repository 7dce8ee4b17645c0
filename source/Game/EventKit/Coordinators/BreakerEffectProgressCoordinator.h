#pragma once

#include "Game/EventKit/Coordinators/CountingProgressCoordinators.h"
#include "MatchGame/Board/BreakContext.h"

#include <map>
#include <set>

namespace MatchGame {
class BlockModel;
class BreakBlock;
class MorphBlock;
class SeekerDetach;
struct BoardEffectorComplete;
}

namespace Tarrowby {

class ScoreCounterBoardEffectSpawner;

// Gives a point for each target that a breaker hits, and one for the piece that set the breaker off. A breaker that was
// set off by another one brings at least "doubleBreakerMinScore", and one that is left unused "unusedBreakerScore".
//
// Only a won level counts. The points of its moves are reported at the win, those of the celebration when that has
// ended.
//
// PotentialScoreDelta has the points as soon as a move is made. The counters over the board follow as the targets are
// seen to break.
class BreakerEffectProgressCoordinator : public InLevelProgressCoordinator {
public:
    std::string Id() const override { return id; }
    int32_t PotentialScoreDelta() const override { return potentialScoreDelta; }
    using InLevelProgressCoordinator::SetData;
    void SetData(const BaseProgressCoordinatorDataContext &context) override;

    static void Describe(TypeDescription<BreakerEffectProgressCoordinator> type);

protected:
    void OnLoaded() override;
    void SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) override;
    void UnsubscribeGameEvents() override;

    int32_t DoubleBreakerMinScore() const { return GetData<int32_t>("doubleBreakerMinScore", 0); }
    int32_t UnusedBreakerScore() const { return GetData<int32_t>("unusedBreakerScore", 0); }

private:
    using NameSet = std::set<MatchGame::NameId>;
    // A hit that has scored, but that the board hasn't shown yet.
    struct PendingTarget {
        MatchGame::NameId targetName;
        int32_t breakerModelKey = 0;
        Vector3Int breakerCubeKey;
        bool isAlreadyBroken = false;
        // Whether this piece set the breaker off, instead of being hit by it.
        bool isInstigator = false;
    };

    bool IsValidBreaker(MatchGame::NameId name, int32_t blockKey) const;
    bool IsValidBreaker(const MatchGame::BreakContext::Instigator &instigator) const {
        return IsValidBreaker(instigator.name, instigator.blockModelKey);
    }
    bool IsValidTargetName(MatchGame::NameId name) const;

    void OnLevelPreWin();
    void OnPostWinLevelFlow() { isInPostWinLevelFlow = true; }
    void OnLevelWin();
    void OnLevelLost() { potentialScoreDelta = 0; }
    void ReportNewScore();
    void AddScoreForUnusedBreakers();
    void OnBoardEffectorComplete(MatchGame::BoardEffectorComplete &event);

    template <typename Visitor>
    void ForEachListener(Visitor visit);
    void OnMorphBlock(MatchGame::MorphBlock &command);
    void OnBreakBlock(MatchGame::BreakBlock &command);
    void OnSeekerDetach(MatchGame::SeekerDetach &command);
    void TryAddScoreForEffectedTarget(int32_t blockKey);
    // Lists the targets that have scored, but that the player hasn't seen break, for the log.
    std::string UnseenTargets() const;

    std::string id;
    std::vector<std::string> breakerBlockNames;
    // If empty, every piece that is no breaker is a target.
    std::vector<std::string> targetBlockNamesWhiteList;
    // Shows the score counters over the board; null for no counters.
    Ref<ScoreCounterBoardEffectSpawner> boardEffectSpawner;

    NameSet breakerBlockNameSet;
    NameSet targetBlockNameSet;
    int32_t potentialScoreDelta = 0;
    // The part of the score that is reported already.
    int32_t reportedScoreDelta = 0;
    bool isInPostWinLevelFlow = false;
    // The keys of the breakers that were left at the win and haven't fired since. The next two maps have each breaker's
    // real points, and the fake ones that top them up to DoubleBreakerMinScore().
    std::set<int32_t> remainingBreakerKeysAtWin;
    std::map<int32_t, int32_t> breakerToRealScoreAdded;
    std::map<int32_t, int32_t> breakerToFakeScoreAdded;
    std::map<int32_t, PendingTarget> pendingTargetDictionary;
};

}
