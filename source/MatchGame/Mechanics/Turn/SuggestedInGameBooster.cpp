/*
 * Surveys the board after a turn and works out whether a single hit, row or column would finish
 * the goals. BeginSurvey prepares one record for each goal, Examine matches blocks to goals and
 * finds what a booster would hit for them, and Count adds the result to the record's rows and
 * columns. OnResolveEnd then compares these sums with what the goals still need. All running
 * totals live in the Survey, which is built afresh each time, so nothing carries over between
 * turns.
 */
#include "MatchGame/Mechanics/Turn/SuggestedInGameBooster.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// Searches from the back, so the last of several entries for a block wins. The result points into
// the given vector.
template <typename Entry>
static const Entry *LastEntryFor(NameId block, const std::vector<Entry> &entries) {
    const auto found =
        std::find_if(entries.rbegin(), entries.rend(), [&](const Entry &entry) { return IdOf(entry.block) == block; });
    return found == entries.rend() ? nullptr : &*found;
}

void SuggestedInGameBooster::OnResolveEnd(Queue &queue, bool resolveDidChange) {
    const BlockGoalSet *goals = simulator->GetBlockGoalSet();
    if (!queue.IsRecording() || !isEnabled || !resolveDidChange || !goals ||
        simulator->GetBoolData(Simulator::DataKey::GameOver))
        return;

    std::vector<int32_t> depths;
    for (const Ref<BoardDepthId> &id : settings.targetDepths) {
        if (id)
            AddDepth(depths, id->depth);
    }
    // Must come before the blocks are examined, as Examine indexes goalData by the goal's
    // position.
    Survey survey = BeginSurvey(*goals);
    Board().ForEachBlock([&](BlockModel &block) {
        if (std::ranges::find(depths, block.Depth()) != depths.end())
            Examine(block, *goals, survey);
    });

    int32_t remaining = 0;
    int32_t need = 0;
    for (const GoalHelperData &goal : survey.goalData) {
        remaining += goal.remaining;
        need += goal.remaining + goal.goalCountModifier;
    }
    // The first test keeps goals that are already met from leading to a suggestion. With 2 and 1
    // remaining and a modifier of 1, need is 4, so blocks worth 3 in all rule out every row and
    // column at once.
    const bool isAllThere = need > 0 && survey.have >= need;
    queue.Enqueue<SuggestedInGameBoosterInfo>(
        InSeries, remaining == 1 && survey.have > 0,
        isAllThere && OneLineIsEnough(survey, &GoalHelperData::countByRows, Board().Size().y),
        isAllThere && OneLineIsEnough(survey, &GoalHelperData::countByColumns, Board().Size().x), 0u);
}

SuggestedInGameBooster::Survey SuggestedInGameBooster::BeginSurvey(const BlockGoalSet &goals) const {
    Survey survey;
    // The map holds pointers into the settings, so a survey must not outlive them.
    for (const BlockDetector::Substitute &substitute : settings.blockDetectorSubtitutes) {
        for (const Ref<BlockDetector> &detector : substitute.blockDetectors)
            survey.substitutes.emplace(IdOf(detector), &substitute.blocks);
    }
    for (const BlockGoal &goal : goals.Goals()) {
        // Clamped because OnResolveEnd adds the goals up: one at -2 would otherwise hide two of
        // the three that another still needs.
        survey.goalData.push_back({.remaining = std::max(Remaining(goal), 0),
                                   .countByRows = std::vector<int32_t>(Board().Size().y),
                                   .countByColumns = std::vector<int32_t>(Board().Size().x)});
    }
    return survey;
}

// The last entry that fits the goal and whose mechanic is on the board decides: a progress of 7
// out of 10 leaves 3. The result can be negative, which BeginSurvey evens out.
int32_t SuggestedInGameBooster::Remaining(const BlockGoal &goal) const {
    int32_t remaining = goal.count;
    for (const Settings::GoalCountSubstitution &entry : settings.goalCountSubstitutes) {
        const Mechanic *mechanic = simulator->Mechanics().Find(IdOf(entry.mechanic));
        if (mechanic && entry.detector == goal.blockDetector)
            remaining = mechanic->TotalProgressIndex() - mechanic->CurrentProgressIndex();
    }
    return remaining;
}

void SuggestedInGameBooster::Examine(BlockModel &block, const BlockGoalSet &goals, Survey &survey) const {
    NameId modifier;
    // Takes the first goal that detects the block, so no block counts towards two goals.
    const auto goal = std::ranges::find_if(goals.Goals(), [&](const BlockGoal &candidate) {
        return candidate.blockDetector && candidate.blockDetector->Detect(block, modifier, &survey.substitutes);
    });
    if (goal == goals.Goals().end() || goal->count == 0)
        return;
    GoalHelperData &data = survey.goalData[goal - goals.Goals().begin()];
    const auto *thresholdOverride = LastEntryFor(block.name, settings.thresholdOverrides);
    const int32_t threshold = thresholdOverride ? thresholdOverride->hpThreshold : 1;
    BlockModel *target = data.remaining > 0 ? FindTarget(block, modifier, threshold) : nullptr;
    if (!target)
        return;

    const auto *substitution = LastEntryFor(target->name, settings.blockSubstitutes);
    const BlockDefinition *substitute = substitution ? substitution->substitute.Get() : nullptr;
    // A blocked tile rules out only the block itself, not a shield that is hit in its place.
    const bool isBlocked = target == &block && Board().TileModelContains(block.cubeKey, Properties::Key::IsTileBlocked);
    // With a substitute the target needn't be breakable itself, as Count checks the blocks to hit
    // cell by cell.
    if (!isBlocked && (substitute || CanTarget(*target)))
        survey.have += Count(*target, substitute, threshold, data);
}

BlockModel *SuggestedInGameBooster::FindTarget(BlockModel &block, NameId modifier, int32_t threshold) const {
    const ModifierVariant *layer = modifier == NameId() ? nullptr : block.GetModifier(modifier);
    // If the goal wants a modifier that the block has, only that layer's hit points matter.
    // Otherwise any modifier on the block rules it out, as do too many hit points: with a
    // threshold of 1, a block with 2 is no target.
    if (layer ? layer->variant.hp > threshold : block.HasModifier() || block.GetHp(true) > threshold)
        return nullptr;
    if (!ContainsName(settings.checkInterception, block.name))
        return &block;
    const int32_t depth = Board().GetIntFromTileModel(block.cubeKey, Properties::Key::InterceptDepth, true);
    BlockModel *interceptor = Board().TryGetBlockModel(Vector3Int(block.GridKey(), depth));
    if (!interceptor)
        return &block;
    // The shield is measured by the general hpThreshold, not by the override for the block's kind.
    return interceptor->GetHp(true) > settings.hpThreshold ? nullptr : interceptor;
}

bool SuggestedInGameBooster::CanTarget(BlockModel &block) const {
    using Key = Properties::Key;
    if (Board().GetBool(block, Key::BreakableBooster))
        return true;
    // The second way is through a cover at this mechanic's own depth. Both sides must allow it:
    // the block has to be breakable from another depth, and the cover has to pass breaks on. A
    // block at that depth can't be its own cover.
    BlockModel *cover = Board().TryGetBlockModel(Vector3Int(block.GridKey(), Depth()));
    return Board().GetBool(block, Key::BreakableFromOtherDepth) && cover && cover != &block &&
           Board().GetBool(*cover, Key::BreakableBooster) && Board().GetBool(*cover, Key::BreakOtherDepth) &&
           Board().GetIntFromTileModel(cover->cubeKey, Key::InterceptDepth, true) <= Depth();
}

int32_t SuggestedInGameBooster::Count(BlockModel &target, const BlockDefinition *substitute, int32_t threshold,
                                      GoalHelperData &goal) const {
    using Field = BlockDataField::Key;
    // Starts at -1 because the goal's remaining count already allows for one hit. A GoalCount of 4
    // with 1 done gives 2 extra hits.
    int32_t extra = -1;
    if (target.HasDataField(Field::GoalCount))
        extra += target.GetDataField(Field::GoalCount, false) - target.GetDataField(Field::CurrentGoalCount, false);
    int32_t worth = substitute ? 0 : threshold;
    const Vector2Int corner = target.GridKey();
    const bool countsEveryCell = substitute || Board().GetBool(target, Properties::Key::BreakAtEveryGridPos);

    // The grid key is the corner with the lowest x and the highest y, so a 2 by 2 block at (3, 5)
    // covers columns 3 and 4 and rows 5 and 4. Cells beyond the board's edge are left out.
    for (int32_t y = corner.y; y > corner.y - target.GridSize().y && y >= 0; --y) {
        for (int32_t x = corner.x; x < corner.x + target.GridSize().x && x < Board().Size().x; ++x) {
            if (substitute) {
                BlockModel *standIn = Board().TryGetBlockModel(Vector3Int(x, y, substitute->DefaultDepth()));
                // Counted before the checks below, so a block that can't be hit still raises the
                // need. Of three blocks with one out of reach, the worth is 2 at a threshold of 1,
                // but the goal's modifier grows by 2.
                extra += standIn ? 1 : 0;
                if (!standIn || !CanTarget(*standIn) || standIn->GetHp(true) > threshold)
                    continue;
                worth += threshold;
            }
            // A block that breaks as a whole counts once in each row and column it touches, so
            // rows are counted only in its first column and columns only in its top row. If every
            // cell counts, a block two cells wide adds twice the threshold to a row.
            if (countsEveryCell || x == corner.x)
                goal.countByRows[y] += threshold;
            if (countsEveryCell || y == corner.y)
                goal.countByColumns[x] += threshold;
        }
    }
    goal.goalCountModifier += std::max(extra, 0);
    return worth;
}

// One and the same line must satisfy every goal. A goal that needs nothing more passes with a
// count of 0.
bool SuggestedInGameBooster::OneLineIsEnough(const Survey &survey, std::vector<int32_t> GoalHelperData::*counts,
                                             int32_t lines) {
    for (int32_t line = 0; line < lines; ++line) {
        const auto isMet = [&](const GoalHelperData &goal) {
            return (goal.*counts)[line] >= goal.remaining + goal.goalCountModifier;
        };
        if (std::ranges::all_of(survey.goalData, isMet))
            return true;
    }
    return false;
}

void SuggestedInGameBoosterSettings::BlockSubstitution::Describe(TypeDescription<BlockSubstitution> type) {
    type.Fields<&BlockSubstitution::block, &BlockSubstitution::substitute>();
}
void SuggestedInGameBoosterSettings::ThresholdOverride::Describe(TypeDescription<ThresholdOverride> type) {
    type.Fields<&ThresholdOverride::block, &ThresholdOverride::hpThreshold>();
}
void SuggestedInGameBoosterSettings::GoalCountSubstitution::Describe(TypeDescription<GoalCountSubstitution> type) {
    type.Fields<&GoalCountSubstitution::detector, &GoalCountSubstitution::mechanic>();
}
void SuggestedInGameBoosterSettings::Describe(TypeDescription<SuggestedInGameBoosterSettings> type) {
    using Self = SuggestedInGameBoosterSettings;
    type.Base<MechanicSettings>()
        .Fields<&Self::hpThreshold, &Self::checkInterception, &Self::blockSubstitutes, &Self::blockDetectorSubtitutes,
                &Self::thresholdOverrides, &Self::goalCountSubstitutes, &Self::targetDepths>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<SuggestedInGameBooster>, "MatchGame.SuggestedInGameBoosterDefinition")

}
