/*
 * Sets the weights by which the board's colour factory draws colours, from up to three sources in
 * the level's data. Initialize collects the sources, Finalize sets the weights for the start, and
 * Apply adjusts them until the game is over. Both write the weights into the factory's entries
 * first and then call ReinitializeColorFactory, which passes on the current dynamicRatio. The base
 * weights in the state are what each scaling starts from.
 */
#include "MatchGame/Mechanics/Difficulty/DynamicColorWeights.h"

#include "MatchGame/Levels/LevelTuning.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace MatchGame {

void DynamicColorWeights::Initialize() {
    const auto *table = Board().TryGetDefinitionOfType<DynamicColorWeightsByParamConfigDefinition>();
    state = {.dtsTuningData = simulator->GetTuningData<LevelStartDTSTuningData>(),
             .tuningData = simulator->GetTuningData<DynamicColorWeightsTuningData>(),
             .dcwByParamConfig = table && table->enabled && !table->dynamicColorData.empty() ? table : nullptr};
    // One source is enough, but there must be a factory that draws by weight. The emptied state
    // otherwise keeps Finalize and Apply from using ColorFactory(), which may be null.
    isEnabled = (state.dtsTuningData || state.tuningData || state.dcwByParamConfig) && ColorFactory();
    if (!isEnabled)
        state = {};
    else if (state.dcwByParamConfig && state.dcwByParamConfig->type == ParamType::GoalCount)
        state.totalGoals = MeasureGoals().remaining;
}

void DynamicColorWeights::Finalize(Queue &) {
    bool didChange = ApplyDCWByParam();
    const LevelStartDTSTuningData *dts = state.dtsTuningData;
    // Comes after the table, so these weights replace those of its first row. Without a list for
    // this board, usingDTS stays false and ApplyDTS does nothing.
    if (dts && dts->enableColorWeights &&
        IsInside(simulator->BoardIndex(), static_cast<int>(dts->colorWeights.size()))) {
        state.usingDTS = didChange = true;
        UpdateColorWeights(dts->colorWeights[simulator->BoardIndex()]);
    }
    // The ratio comes last: a table rules it out even while none of its rows applies yet.
    state.usingPlayerRatio = !state.usingDTS && !state.dcwByParamConfig && state.tuningData;
    if (state.usingPlayerRatio)
        state.dynamicRatio = state.tuningData->dynamicRatio;
    if (didChange || state.dynamicRatio != 0)
        ReinitializeColorFactory();
}

bool DynamicColorWeights::Apply(Queue &) {
    if (!simulator->GetBoolData(Simulator::DataKey::GameOver)) {
        // The table goes first, so that ApplyDTS scales the weights of a new row. ApplyDTS is on
        // the left of the condition because it must run even if there is a new row.
        const bool hasNewRow = ApplyDCWByParam();
        if (ApplyDTS() || hasNewRow)
            ReinitializeColorFactory();
    } else if (state.dynamicRatio > 0 || state.usingDTS) {
        // Drops the ratio to 0. The cleared state also makes the condition above false from the
        // next call on.
        state = {.tuningData = state.tuningData};
        ReinitializeColorFactory();
    }
    return false;
}

RandomBlockModelFactory *DynamicColorWeights::ColorFactory() const {
    return dynamic_cast<RandomBlockModelFactory *>(Board().ColorFactory());
}

DynamicColorWeights::GoalProgress DynamicColorWeights::MeasureGoals() const {
    GoalProgress progress;
    const BlockGoalSet *goals = simulator->GetBlockGoalSet();
    if (!goals)
        return progress;
    const auto &overrides = settings.breakGoalOverrides;
    for (const BlockGoal &goal : goals->Goals()) {
        // Searches from the back, so the last of several overrides for one detector wins. A goal
        // without a detector matches none and counts normally.
        const auto last = std::find_if(overrides.rbegin(), overrides.rend(), [&](const auto &entry) {
            return entry.blockDetector && entry.blockDetector == goal.blockDetector;
        });
        if (last == overrides.rend())
            progress.remaining += goal.count;
        else if (const Mechanic *mechanic = simulator->Mechanics().Find(IdOf(last->mechanic));
                 mechanic && last->useMechanicProgressIndex)
            progress.extra += mechanic->CurrentProgressIndex();
    }
    return progress;
}

int32_t DynamicColorWeights::ChooseParamRow() const {
    const auto &rows = state.dcwByParamConfig->dynamicColorData;
    if (state.dcwByParamConfig->type == ParamType::MoveCount) {
        // Needs an exact match: with rows for moves 0, 5 and 10, move 7 gives -1, and the row of
        // move 5 stays in use.
        const auto row = std::ranges::find(rows, simulator->IncrementMoveCount(), [](auto &r) { return r.param; });
        return row != rows.end() ? static_cast<int32_t>(row - rows.begin()) : -1;
    }
    const GoalProgress goals = MeasureGoals();
    const int32_t progress = goals.extra + state.totalGoals - goals.remaining;
    // Takes the row before the first one still ahead, so the rows must ascend by param. With
    // params 0, 10 and 20, 30 goals at the start and 18 left, progress is 12 and row 1 applies.
    // Beyond the last param the last row applies.
    const auto ahead = std::ranges::find_if(rows, [&](const auto &row) { return row.param > progress; });
    return static_cast<int32_t>(ahead - rows.begin()) - 1;
}

bool DynamicColorWeights::ApplyDCWByParam() {
    const int32_t row = state.dcwByParamConfig ? ChooseParamRow() : -1;
    // Writing the same row again would undo the scaling by ApplyDTS.
    if (row < 0 || row == state.currentDCWByParamIndex)
        return false;
    state.currentDCWByParamIndex = row;
    UpdateColorWeights(state.dcwByParamConfig->dynamicColorData[row].colorWeights);
    return true;
}

// Scales the two heaviest colours. The earlier of two with equal weights counts as heavier.
bool DynamicColorWeights::ApplyDTS() {
    const bool isControlled = state.usingDTS && state.dtsTuningData->enablePid;
    const IDifficultyController *controller = isControlled ? perMoveDTS.In(*simulator) : nullptr;
    if (!controller || controller->PID() == 0)
        return false;
    RandomBlockModelFactory::Entry *first = nullptr;
    RandomBlockModelFactory::Entry *second = nullptr;
    for (RandomBlockModelFactory::Entry &entry : ColorFactory()->Entries()) {
        if (entry.enabled && (!first || entry.weight > first->weight))
            second = std::exchange(first, &entry);
        else if (entry.enabled && (!second || entry.weight > second->weight))
            second = &entry;
    }
    const auto scale = [&](RandomBlockModelFactory::Entry *entry, float factor) {
        // Starts from the base weight, so factors don't build up over the moves: a base of 40 at
        // 0.5 gives 20 each time. The cast drops fractions, so 25 at 0.75 gives 18.
        if (entry)
            entry->weight = static_cast<int32_t>(factor * static_cast<float>(BaseWeightOf(*entry)));
    };
    // Without a matching range, factor 1 puts both back to their base weights.
    const ColorWeightThresholdData *range = FindThreshold(state.dtsTuningData->colorWeightDataList, controller->PID());
    scale(first, range ? range->FirstWeightScale : 1);
    scale(second, range ? range->SecondWeightScale : 1);
    return true;
}

void DynamicColorWeights::UpdateColorWeights(std::span<const int32_t> weights) {
    // This is a view of the list, not a copy, so the tuning data or table must outlive it.
    // BaseWeightOf reads it in the loop below.
    state.baseColorWeights = weights;
    for (RandomBlockModelFactory::Entry &entry : ColorFactory()->Entries()) {
        if (entry.enabled && IsInside(entry.block->FirstVariantIndex(), settings.maxColors))
            entry.weight = BaseWeightOf(entry);
    }
}

int32_t DynamicColorWeights::BaseWeightOf(const RandomBlockModelFactory::Entry &entry) const {
    const int32_t color = entry.block->FirstVariantIndex();
    // With maxColors 6 and a list of four weights, colours 0 to 3 get their own, while 4 and 5 get
    // 0.
    const int32_t given = std::min(settings.maxColors, static_cast<int32_t>(state.baseColorWeights.size()));
    return IsInside(color, given) ? state.baseColorWeights[color] : 0;
}

std::string DynamicColorWeights::TuningDetails() const {
    if (!isEnabled || !simulator || simulator->GetBoolData(Simulator::DataKey::GameOver))
        return "Dynamic Color Weights: DISABLED";
    if (state.usingDTS)
        return "Dynamic Color Weights (DTS):";
    const DynamicColorWeightsTuningData *tuning = state.tuningData;
    // usingPlayerRatio implies that tuning isn't null, as Finalize sets it only then.
    return Format("Dynamic Color Weights (DCW): DRT%: {0}% ATT: {1} TGP: {2}\n{3}", state.dynamicRatio,
                  tuning ? std::to_string(tuning->attempts) : "", tuning ? std::to_string(tuning->timeGap) : "",
                  state.usingPlayerRatio ? tuning->details : "");
}

void DynamicColorWeightsSettings::BreakGoalOverride::Describe(TypeDescription<BreakGoalOverride> type) {
    using Self = BreakGoalOverride;
    type.Fields<&Self::blockDetector, &Self::mechanic, &Self::useMechanicProgressIndex>();
}
void DynamicColorWeightsSettings::Describe(TypeDescription<DynamicColorWeightsSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&DynamicColorWeightsSettings::maxColors, &DynamicColorWeightsSettings::breakGoalOverrides>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<DynamicColorWeights>, "MatchGame.DynamicColorWeightsDefinition")

}
