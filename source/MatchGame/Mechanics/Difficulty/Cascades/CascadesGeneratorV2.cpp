/*
 * Compares the goals left with a curve over the moves left, and plants cascades when the player
 * has fallen behind it. Apply calls Arm at most once in a move. When the previous output has run
 * out, Arm takes a demand or evaluates the curve, and it then loads curve.cascadesRemaining.
 * PlantCascades works this number off, over several refills or moves if necessary.
 */
#include "MatchGame/Mechanics/Difficulty/Cascades/CascadesGeneratorV2.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace MatchGame {

std::string CascadesGeneratorV2::ActivationCurveOutput::ToString() const {
    return Format("[CS#={0}, TRN={1}, MXP={2}]", cascadesCount, movesRemaining, maxCascadingPieces);
}

void CascadesGeneratorV2::Initialize() {
    const auto *tuning = simulator->GetTuningData<CascadesGeneratorV2TuningData>();
    StartLevel(tuning ? &tuning->desperateBuyCascades : nullptr);
    Help().totalGoals = std::max(1, simulator->TotalGoalCount(false));
    // Points reads curve.tuningData, so this must precede the test for an empty curve.
    curve = {.tuningData = tuning};
    isEnabled = UsingDTS() || (!Points().empty() && simulator->InitialMoveCount() >= 1);
    if (isEnabled)
        simulator->AddTuningEnabled(std::string(NAME));
}

void CascadesGeneratorV2::CopyState(const Mechanic &source) {
    AbstractCascadesGenerator::CopyState(source);
    curve = static_cast<const CascadesGeneratorV2 &>(source).curve;
}

std::span<const CascadesGeneratorV2::Point> CascadesGeneratorV2::Points() const {
    return curve.tuningData ? curve.tuningData->activationCurve : std::span<const Point>();
}

bool CascadesGeneratorV2::Apply(Queue &) {
    WatchMoves();
    Help().justCascaded = false;
    if (IsGameOver() || simulator->GetSpawnedBlocks().empty())
        return false;
    // Leftover cascades block a new arming. As processedMove is updated below even then, planting
    // the last of them in this move doesn't arm again before the next.
    if (Help().processedMove != simulator->CurrentMoveCount() && curve.cascadesRemaining == 0)
        Arm();
    Help().processedMove = simulator->CurrentMoveCount();
    if (curve.cascadesRemaining > 0 && MatchShapes())
        PlantCascades();
    return false;
}

void CascadesGeneratorV2::Arm() {
    ActivationCurveOutput &output = curve.activationCurveOutput;
    if (output.movesRemaining == 0) {
        if (const std::optional<int32_t> demanded = TakeDemandedCascades())
            Demand(output, *demanded);
        else
            EvaluateActivationCurve(MovesPct(), GoalsPct(simulator->TotalGoalCount(false)));
    }
    // With a count of 2 and 3 moves, three armings load 2 cascades each before the curve is
    // evaluated again. Moves that only work off leftovers don't lower movesRemaining.
    if (output.cascadesCount > 0 && output.movesRemaining > 0) {
        output.movesRemaining--;
        curve.cascadesRemaining = output.cascadesCount;
    }
}

void CascadesGeneratorV2::Demand(ActivationCurveOutput &output, int32_t cascades) {
    output.cascadesCount = cascades;
    if (cascades <= 0)
        return;
    output.movesRemaining = DEFAULT_MOVES_REMAINING;
    output.maxCascadingPieces = DEFAULT_MAX_CASCADING_PIECES;
}

void CascadesGeneratorV2::EvaluateActivationCurve(int32_t movesPct, int32_t goalsPct) {
    ActivationCurveOutput &output = curve.activationCurveOutput;
    // The early returns below rely on this reset: cascadesCount and movesRemaining are 0, so Arm
    // loads nothing and evaluates again at its next call.
    output = {.interpolatedGoalPct = -1};
    const std::span<const Point> points = Points();
    // Finds the point of the curve that the player reaches next as his moves run out. After the last point, the index
    // is -1, and the curve goes on in a straight line unless limitCascades is set.
    const auto reached = std::ranges::find_if(points, [&](const Point &point) { return point.movesPct <= movesPct; });
    const auto index = static_cast<int32_t>(reached != points.end() ? reached - points.begin() : -1);
    // Index 0 has no earlier point to interpolate from. With limitCascades, a section gives
    // nothing if it or a later one has already given cascades.
    if (points.size() < 2 || index == 0 || (curve.tuningData->limitCascades && curve.lastCascadedCurve >= index))
        return;
    const size_t end = index > 0 ? static_cast<size_t>(index) : points.size() - 1;
    const Point &from = points[end - 1];
    const Point &to = points[end];

    // Say the section runs from 60% moves and 80% goals to 20% and 40%. At 50% moves, span is 40,
    // way is 10 and wayPct is 25, so 70% of the goals may be left. A player with 75% left is
    // behind, and gets the values of the nearer point, the first.
    const int64_t span = int64_t(from.movesPct) - to.movesPct;
    const int64_t way = int64_t(from.movesPct) - movesPct;
    // The span can be 0 only past the end of the curve, if its last two points share a movesPct.
    // Elsewhere from lies above the current percentage and to doesn't.
    const int64_t wayPct = span != 0 ? way * 100 / span : 0;
    output.interpolatedGoalPct =
        static_cast<int32_t>(from.goalsPct - (int64_t(from.goalsPct) - to.goalsPct) * wayPct / 100);
    const bool isNearerToEnd = way > span - way;
    const Point &chosen = isNearerToEnd ? to : from;

    CascadeHelp &help = Help();
    // The exchange comes first, so the request is used up even if the chosen point ignores it and
    // the goals decide.
    if (std::exchange(help.doIgbCascade, false) && chosen.activateOnIGB)
        boosterCooldown.Start(*simulator, curve.tuningData->igbCooldown);
    else if (output.interpolatedGoalPct >= goalsPct)
        return;
    output.cascadesCount = chosen.numCascades;
    output.movesRemaining = chosen.numMoves;
    if (curve.tuningData->capCascadingPieces)
        output.maxCascadingPieces = chosen.maxCascadingPieces;
    curve.lastCascadedCurve = index;
    help.cascadedIndex = isNearerToEnd ? index : index - 1;
    help.justCascaded = true;
    help.activations++;
}

void CascadesGeneratorV2::PlantCascades() {
    int32_t pieces = curve.activationCurveOutput.maxCascadingPieces;
    for (CascadePlanter::Group &group : planter.Begin(*simulator)) {
        // The piece limit is shared by all groups of the refill: of 5 pieces, a shape that
        // recolours 2 leaves 3. UNLIMITED is negative, so it is never lowered and never equals 0.
        while (pieces != 0 && curve.cascadesRemaining > 0 && !group.empty()) {
            const std::optional<int32_t> recolored = planter.Plant(group, *MatchShapes(), pieces);
            if (!recolored)
                break;
            if (pieces > 0)
                pieces -= *recolored;
            CountInducedCascade();
            curve.cascadesRemaining--;
        }
    }
}

AbstractCascadesGenerator::Spawns CascadesGeneratorV2::CascadedSpawns() const {
    if (!IsInside(CascadedIndex(), static_cast<int>(Points().size())))
        return {};
    const Point &point = Points()[CascadedIndex()];
    return {point.spawnBlocks, point.maxSpawnBlocks};
}

std::vector<AbstractCascadesGenerator::Spawns> CascadesGeneratorV2::AllSpawns() const {
    std::vector<Spawns> all;
    for (const Point &point : Points())
        all.push_back({point.spawnBlocks, point.maxSpawnBlocks});
    return all;
}

std::optional<int32_t> CascadesGeneratorV2::SpawnBlockCooldown() const {
    return curve.tuningData ? std::optional(curve.tuningData->spawnBlockCooldown) : std::nullopt;
}

std::string CascadesGeneratorV2::TuningDetails() const {
    if (!isEnabled || !simulator || IsGameOver())
        return "CSG V2: DISABLED";
    ActivationCurveOutput output = curve.activationCurveOutput;
    // Demand changes only the local copy here, so that showing the details doesn't alter the
    // generator's output.
    if (UsingDTS())
        Demand(output, ApplyPid());
    return Format("CSG V2: {0}: MV:{1}% GL:{2}% ({3}): {4}, CRV#={5}\nTotalInduced: {6}",
                  curve.tuningData ? curve.tuningData->id : "", MovesPct(), GoalsPct(simulator->TotalGoalCount(false)),
                  output.interpolatedGoalPct, output.ToString(), curve.lastCascadedCurve, InducedCascadeNum());
}

DESCRIBED_TYPE(MechanicDefinitionOf<CascadesGeneratorV2>, "MatchGame.CascadesGeneratorV2Definition")

}
