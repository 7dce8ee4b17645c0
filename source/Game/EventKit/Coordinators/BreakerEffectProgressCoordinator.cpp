/*
 * Scores breaker blocks by the valid targets that their effects hit during a level. When an effect
 * completes, OnBoardEffectorComplete adds its points to potentialScoreDelta and notes each target
 * as pending. The target's own morph, break or detach command then takes it off that list and
 * counts one point up over the board. This display doesn't change the score. Points are reported
 * before the win and again at the win, when breakers left over have added their bonus.
 */
#include "Game/EventKit/Coordinators/BreakerEffectProgressCoordinator.h"

#include "Game/Events/LevelFlowEvents.h"
#include "Game/Hud/ScoreCounterBoardEffect.h"
#include "MatchGame/Commands/BlockCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace MatchGame;
using Norvex::ServiceRef;

// Null if there is no level manager or it has no board controller, so callers must check.
static IBoardController *PlayedLevel() {
    const ServiceRef<ILevelManager> levels;
    return levels ? levels->GetBoardController() : nullptr;
}

template <typename Visitor>
static void ForEachBreaker(const std::set<NameId> &names, Visitor visit) {
    // Looks at the current board only, while the command listeners cover all boards of the level.
    if (IBoardController *level = PlayedLevel())
        level->CurrentBoard()->Board().ForEachBlock([&](const BlockModel &block) {
            if (names.contains(block.name))
                visit(block);
        });
}

// Turns the designers' texts into sets of NameId, which the checks for each block use. Duplicate
// names have no effect.
void BreakerEffectProgressCoordinator::OnLoaded() {
    for (const std::string &name : breakerBlockNames)
        breakerBlockNameSet.emplace(name);
    for (const std::string &name : targetBlockNamesWhiteList)
        targetBlockNameSet.emplace(name);
}

void BreakerEffectProgressCoordinator::SetData(const BaseProgressCoordinatorDataContext &context) {
    // Goes first, because GetData below reads the settings that it stores.
    InLevelProgressCoordinator::SetData(context);
    if (boardEffectSpawner)
        boardEffectSpawner->Initialize(GetData<float>("scaleIncreasePercentPerPoint", -1),
                                       GetData<float>("maxScaleIncreasePercent", -1));
}

// --- Beginning and end of a level ---

template <typename Visitor>
void BreakerEffectProgressCoordinator::ForEachListener(Visitor visit) {
    // Subscribing and unsubscribing both go through here, so they always cover the same three
    // commands on each board. A new command needs only one more line.
    IBoardController *level = PlayedLevel();
    if (!level)
        return;
    for (BoardController *board : level->Boards()) {
        visit(board->Commands(), Delegate(this, &BreakerEffectProgressCoordinator::OnMorphBlock));
        visit(board->Commands(), Delegate(this, &BreakerEffectProgressCoordinator::OnBreakBlock));
        visit(board->Commands(), Delegate(this, &BreakerEffectProgressCoordinator::OnSeekerDetach));
    }
}

void BreakerEffectProgressCoordinator::SubscribeGameEvents(Norvex::BusHandlers &levelHandlers) {
    using Self = BreakerEffectProgressCoordinator;
    // Starts each level from zero. The maps are indexed by block key, so an old entry could
    // otherwise be taken for a block of the new level.
    potentialScoreDelta = reportedScoreDelta = 0;
    isInPostWinLevelFlow = false;
    remainingBreakerKeysAtWin.clear();
    breakerToRealScoreAdded.clear();
    breakerToFakeScoreAdded.clear();
    pendingTargetDictionary.clear();

    levelHandlers.Add<LevelPreWinEvent>(this, &Self::OnLevelPreWin);
    levelHandlers.Add<LevelWinEvent>(this, &Self::OnLevelWin);
    levelHandlers.Add<LevelLoseEvent>(this, &Self::OnLevelLost);
    levelHandlers.Add<LevelQuitEvent>(this, &Self::OnLevelLost);
    levelHandlers.Add<PostWinLevelFlow>(this, &Self::OnPostWinLevelFlow);
    levelHandlers.Add<BoardEffectorComplete>(this, &Self::OnBoardEffectorComplete);
    ForEachListener([](Executor &commands, const auto &listener) { commands.Subscribe(listener); });
}

void BreakerEffectProgressCoordinator::UnsubscribeGameEvents() {
    // Points that haven't been reported by now are dropped.
    potentialScoreDelta = 0;
    if (const std::string unseen = UnseenTargets(); !unseen.empty())
        Norvex::Services::GetLogger<BreakerEffectProgressCoordinator>().Warn(
            "Did not receive board effect callbacks for {0}", unseen);
    ForEachListener([](Executor &commands, const auto &listener) { commands.Unsubscribe(listener); });
}

// Lists the targets whose command never came. A broken target called Box appears as "Boxbrk, ".
std::string BreakerEffectProgressCoordinator::UnseenTargets() const {
    std::string unseen;
    for (const auto &[key, target] : pendingTargetDictionary)
        if (target.targetName)
            unseen += target.targetName.Text() + (target.isAlreadyBroken ? "brk" : "") +
                      (target.isInstigator ? "inst" : "") + ", ";
    return unseen;
}

void BreakerEffectProgressCoordinator::OnLevelPreWin() {
    remainingBreakerKeysAtWin.clear();
    // Notes the breakers that are on the board at the win. Only these can earn the bonus for
    // unused breakers or score in the flow after the win.
    ForEachBreaker(breakerBlockNameSet,
                   [this](const BlockModel &breaker) { remainingBreakerKeysAtWin.insert(breaker.key); });
    ReportNewScore();
}

void BreakerEffectProgressCoordinator::OnLevelWin() {
    AddScoreForUnusedBreakers();
    ReportNewScore();
}

void BreakerEffectProgressCoordinator::ReportNewScore() {
    // Reports only what is new. With 7 points in all and 4 reported, it reports 3 and remembers 7,
    // so a second call finds 0 and reports nothing.
    if (const int32_t score = potentialScoreDelta - std::exchange(reportedScoreDelta, potentialScoreDelta); score >= 1)
        AddAndReport(score);
}

void BreakerEffectProgressCoordinator::AddScoreForUnusedBreakers() {
    const int32_t score = std::max(UnusedBreakerScore(), 0);
    ForEachBreaker(breakerBlockNameSet, [&](const BlockModel &breaker) {
        // Pays only for breakers that were noted before the win and haven't gone off since. With 2
        // of them and a score of 3, 6 points are added.
        if (!remainingBreakerKeysAtWin.contains(breaker.key))
            return;
        potentialScoreDelta += score;
        if (boardEffectSpawner)
            boardEffectSpawner->AddScoreFromBlock(breaker.key, score, breaker.cubeKey);
    });
}

// --- Scoring ---

bool BreakerEffectProgressCoordinator::IsValidBreaker(NameId name, int32_t blockKey) const {
    // After the win, a breaker must be among those noted and not yet used, so breakers that appear
    // later don't score.
    return breakerBlockNameSet.contains(name) &&
           (!isInPostWinLevelFlow || remainingBreakerKeysAtWin.contains(blockKey));
}

bool BreakerEffectProgressCoordinator::IsValidTargetName(NameId name) const {
    // An empty white list admits all named blocks except breakers. A breaker is never a target,
    // even if the list names it.
    return name && !breakerBlockNameSet.contains(name) &&
           (targetBlockNameSet.empty() || targetBlockNameSet.contains(name));
}

void BreakerEffectProgressCoordinator::OnBoardEffectorComplete(BoardEffectorComplete &event) {
    const BlockModel *breaker = event.blockModel;
    if (!breaker || !IsValidBreaker(breaker->name, breaker->key))
        return;
    const int32_t key = breaker->key;
    // It has gone off, so it gets no bonus as an unused breaker.
    remainingBreakerKeysAtWin.erase(key);

    int32_t count = 0;
    for (const auto &[targetKey, target] : event.effectedBlocks) {
        if (!target || !IsValidTargetName(target->name))
            continue;
        // If another breaker hits the same target before its command arrives, this entry replaces
        // the first. Both hits score, but the board counts the target up for the later breaker
        // only.
        pendingTargetDictionary[targetKey] = {target->name, key, breaker->cubeKey, target->IsBroken(), false};
        ++count;
    }
    bool isSetOffByBreaker = false;
    if (event.breakContext) {
        const BreakContext::Instigator *instigators[] = {&event.breakContext->instigator,
                                                         &event.breakContext->secondaryInstigator};
        for (const BreakContext::Instigator *instigator : instigators)
            isSetOffByBreaker |= IsValidBreaker(*instigator);
        // Of the break's two instigators, only the first that is a valid target scores.
        const auto worthy = std::ranges::find_if(instigators, [&](const BreakContext::Instigator *instigator) {
            // A block among the affected ones was handled by the loop above and must not count
            // twice.
            return IsValidTargetName(instigator->name) && !event.effectedBlocks.contains(instigator->blockModelKey);
        });
        if (worthy != std::end(instigators)) {
            pendingTargetDictionary[(*worthy)->blockModelKey] = {(*worthy)->name, key, breaker->cubeKey, false, true};
            ++count;
        }
    }

    // Both totals are kept for each breaker over all its effects, and start at 0 with its first
    // one.
    int32_t &real = breakerToRealScoreAdded[key];
    int32_t &fake = breakerToFakeScoreAdded[key];
    real += count;
    // New hits first pay off the fake points, which were given in advance to reach DoubleBreakerMinScore.
    const int32_t paid = std::min(fake, count);
    fake -= paid;
    count -= paid;

    const int32_t finalScore = real + fake;
    if (isSetOffByBreaker) {
        // Tops a breaker set off by another up to the minimum. If that is 10 and 4 targets are
        // hit, 6 fake points are added and 10 count. If a second effect hits 3 more, they pay off
        // 3 fake points: real is 7, fake is 3, and nothing new counts.
        const int32_t topUp = std::max(DoubleBreakerMinScore() - finalScore, 0);
        fake += topUp;
        count += topUp;
        if (topUp > 0 && boardEffectSpawner)
            boardEffectSpawner->AddScoreFromBlock(key, topUp, breaker->cubeKey);
    }
    if (finalScore > 0 && boardEffectSpawner)
        boardEffectSpawner->SetFinalScoreFromBlock(key, finalScore, breaker->cubeKey);
    // By now, count holds only points that weren't given before.
    potentialScoreDelta += count;
}

// --- Counting up over the board ---

void BreakerEffectProgressCoordinator::OnMorphBlock(MorphBlock &command) { TryAddScoreForEffectedTarget(command.key); }
void BreakerEffectProgressCoordinator::OnBreakBlock(BreakBlock &command) {
    if (command.block)
        TryAddScoreForEffectedTarget(command.block->key);
}
void BreakerEffectProgressCoordinator::OnSeekerDetach(SeekerDetach &command) {
    TryAddScoreForEffectedTarget(command.key);
}

void BreakerEffectProgressCoordinator::TryAddScoreForEffectedTarget(int32_t blockKey) {
    // Taking the entry out makes a target count up once, even if several commands follow for it.
    // Blocks that no breaker hit have no entry and are ignored.
    const auto hit = pendingTargetDictionary.extract(blockKey);
    if (hit && boardEffectSpawner)
        boardEffectSpawner->AddScoreFromBlock(hit.mapped().breakerModelKey, 1, hit.mapped().breakerCubeKey);
}

void BreakerEffectProgressCoordinator::Describe(TypeDescription<BreakerEffectProgressCoordinator> type) {
    using Self = BreakerEffectProgressCoordinator;
    type.Base<BaseProgressCoordinatorComponent>()
        .Fields<&Self::id, &Self::breakerBlockNames, &Self::targetBlockNamesWhiteList, &Self::boardEffectSpawner>();
}
DESCRIBED_TYPE(BreakerEffectProgressCoordinator, "Tarrowby.BreakerEffectProgressCoordinator")

}
