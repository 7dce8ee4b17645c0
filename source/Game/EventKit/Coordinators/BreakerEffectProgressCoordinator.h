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

// Scores special pieces, the breakers, by what they hit: a point for each target, and for the piece that set the
// breaker off. One that another breaker set off is worth at least "doubleBreakerMinScore", and each that is left at the
// win "unusedBreakerScore". Only a won level counts.
//
// What the moves have scored counts from the winning one on, and what the celebration adds once that has ended.
//
// The points are known as soon as a move is made. The counters over the board count them up as the targets are seen to
// break.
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
    // A hit that has scored, and is not seen yet.
    struct PendingTarget {
        MatchGame::NameId targetName;
        int32_t breakerModelKey = 0;
        Vector3Int breakerCubeKey;
        bool isAlreadyBroken = false;
        // It set the breaker off.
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
    // The hits that nobody has seen yet, for the log.
    std::string UnseenTargets() const;

    std::string id;
    std::vector<std::string> breakerBlockNames;
    // Empty for every piece that is no breaker.
    std::vector<std::string> targetBlockNamesWhiteList;
    // None shows no counters.
    Ref<ScoreCounterBoardEffectSpawner> boardEffectSpawner;

    NameSet breakerBlockNameSet;
    NameSet targetBlockNameSet;
    int32_t potentialScoreDelta = 0;
    // What of it counts already.
    int32_t reportedScoreDelta = 0;
    bool isInPostWinLevelFlow = false;
    // By the keys of their blocks: the breakers that were there when the level was won and have not fired since; what
    // the hits of each were worth, and what it was topped up by; and the targets.
    std::set<int32_t> remainingBreakerKeysAtWin;
    std::map<int32_t, int32_t> breakerToRealScoreAdded;
    std::map<int32_t, int32_t> breakerToFakeScoreAdded;
    std::map<int32_t, PendingTarget> pendingTargetDictionary;
};

}
