/*
 * Recolours freshly spawned blocks to create or prevent matches, as triggered activation points or
 * a demand for cascades require. Initialize and Finalize set up the level. Apply acts on the
 * spawned blocks of each refill, but calls StartMove just once in a move, to trigger points and
 * count down their moves. Triggered points wait in points.activationPointApplyDataList, where
 * Apply serves the first that has cascades left, through Plant or Spoil. EvaluateActivationPoints
 * also leaves the justCascaded flag and the index of the point for the block injector.
 */
#include "MatchGame/Mechanics/Difficulty/Cascades/CascadesGenerator.h"

#include "MatchGame/Mechanics/Difficulty/Cascades/CascadesGeneratorV2.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace MatchGame {

namespace {

// Used when the server's difficulty or bought moves set off cascades, instead of a configured activation point.
const ActivationPoint demandedPoint{.numMoves = CascadesGenerator::DEFAULT_MOVES_REMAINING,
                                    .maxCascadingPieces = CascadesGenerator::DEFAULT_MAX_CASCADING_PIECES};

// How many moves or goals are left, in percent of all and as a count. Thresholds for this have the same form.
struct Remainder {
    int32_t pct;
    int32_t count;
};

// A percentage of 1 or more takes precedence over the count, and a threshold with neither is never
// passed. Equality is not enough: with a threshold of 40% and direction -1, 39% left passes but
// 40% doesn't.
bool HasPassed(const Remainder &left, const Remainder &threshold, int32_t direction) {
    if (direction == 0 || (threshold.pct < 1 && threshold.count < 1))
        return false;
    const auto order = threshold.pct >= 1 ? left.pct <=> threshold.pct : left.count <=> threshold.count;
    return direction > 0 ? order > 0 : order < 0;
}

std::string ThresholdText(std::string_view pctLabel, std::string_view countLabel, const Remainder &threshold) {
    if (threshold.pct >= 1)
        return Format("{0}:{1}% ", pctLabel, threshold.pct);
    return threshold.count >= 1 ? Format("{0}:{1}% ", countLabel, threshold.count) : "";
}

}

std::string CascadesGenerator::ActivationPointApplyData::ToString() const {
    return Format("[CS#={0}, TRN={1}, MXP={2}]", cascadesRemaining, movesRemaining,
                  activationPointData ? activationPointData->maxCascadingPieces : 0);
}

void CascadesGenerator::Initialize() {
    auto *tuning = simulator->GetTuningData<CascadesGeneratorTuningData>();
    StartLevel(tuning ? &tuning->desperateBuyCascades : nullptr);
    // Replacing the whole struct forgets which points were activated, so that each can trigger
    // again in the new level.
    points = {.tuningData = tuning,
              .indirectShapes = SelectShapes(settings.indirectMatchShapes, settings.indirectShapeSetSelector)};
    const bool hasPoints =
        tuning && (!tuning->activationPointList.empty() || !tuning->conditionalActivationPointLists.empty());
    // UsingDTS is enough without any points, because cascades can also be demanded. The last test
    // covers a CascadesGeneratorV2 that was initialized earlier; OnTuningEnabled covers one that
    // comes later.
    isEnabled = (UsingDTS() || (hasPoints && simulator->InitialMoveCount() >= 1)) &&
                !simulator->TuningEnabled(CascadesGeneratorV2::NAME);
}

// GoalsLeft reads points.tuningData, so Initialize has to run first. The total is at least 1 even
// if the level has no goals.
void CascadesGenerator::Finalize(Queue &) { Help().totalGoals = std::max(1, GoalsLeft()); }

void CascadesGenerator::CopyState(const Mechanic &source) {
    AbstractCascadesGenerator::CopyState(source);
    // The pointers to activation points stay valid in the copy, because they refer to the tuning
    // data or to demandedPoint, not into the source's vectors.
    points = static_cast<const CascadesGenerator &>(source).points;
}

void CascadesGenerator::OnTuningEnabled(const std::vector<std::string> &tuningEnabledSet) {
    if (std::ranges::find(tuningEnabledSet, CascadesGeneratorV2::NAME) != tuningEnabledSet.end())
        isEnabled = false;
}

int32_t CascadesGenerator::GoalsLeft() const {
    return simulator->TotalGoalCount(points.tuningData && points.tuningData->blockerHitCount);
}

bool CascadesGenerator::Apply(Queue &) {
    // Cleared before any early return, so that the flag can't outlast the run that set it and make
    // the injector restart its list.
    Help().justCascaded = false;
    const bool goesOnAfterBuying = points.tuningData && points.tuningData->postDBenabled;
    if (IsGameOver() || (Help().isDesperateBuy && !goesOnAfterBuying))
        return false;
    WatchMoves();
    if (simulator->GetSpawnedBlocks().empty())
        return false;
    // One move can cause several refills. Only the first one that gets here starts the move, so
    // the others don't use up movesRemaining.
    if (Help().processedMove != simulator->CurrentMoveCount())
        StartMove();
    if (!Pending() || !MatchShapes())
        return false;

    for (CascadePlanter::Group &group : planter.Begin(*simulator)) {
        // Pending is asked again each time, because a point can be used up within a group and the
        // next one may have the other sign.
        for (bool goesOn = true; goesOn && !group.empty() && Pending();)
            goesOn = Pending()->activationPointData->maxCascadingPieces >= 0 ? Plant(group, *Pending()) : Spoil(group);
    }
    return false;
}

// Looks for new activation points only while none is active. A point that is used up is removed at the next move.
void CascadesGenerator::StartMove() {
    Help().processedMove = simulator->CurrentMoveCount();
    std::vector<ActivationPointApplyData> &active = points.activationPointApplyDataList;
    if (active.empty()) {
        if (const std::optional<int32_t> demanded = TakeDemandedCascades())
            Activate(demandedPoint, *demanded);
        else if (points.tuningData)
            EvaluateActivationPoints();
    }
    // Erasing comes before counting down, so a point with numMoves 2 works for two moves: its
    // count drops to 1, then to 0, and the third move removes it. As the list wasn't empty at the
    // check above, new points can trigger in the fourth move at the earliest. A negative numMoves
    // never reaches 0 and so sets no limit.
    std::erase_if(active, [](const auto &data) { return data.cascadesRemaining == 0 || data.movesRemaining == 0; });
    for (ActivationPointApplyData &data : active)
        data.movesRemaining--;
}

void CascadesGenerator::EvaluateActivationPoints() {
    const Remainder moves{MovesPct(), simulator->CurrentMoveCount()};
    const int32_t goalsLeft = GoalsLeft();
    const Remainder goals{GoalsPct(goalsLeft), goalsLeft};
    CascadesGeneratorTuningData &tuning = *points.tuningData;
    // Kept once it is chosen: cascadedIndex refers to this list, and would name a different point
    // if the list were switched during the level.
    if (!points.selectedActivationPointList)
        points.selectedActivationPointList = simulator->IsClone() ? &tuning.ActivationPointsFor(moves.count)
                                                                  : &tuning.SelectActivationPointList(moves.count);

    CascadeHelp &help = Help();
    for (const ActivationPoint &point : *points.selectedActivationPointList) {
        if (std::ranges::find(points.activatedData, &point) != points.activatedData.end())
            continue;
        // A pending doIgbCascade lets a point skip its thresholds. Otherwise both must be passed,
        // and since HasPassed rejects an unset threshold, the point needs one for goals and one
        // for moves.
        if (point.activateOnIGB && help.doIgbCascade)
            boosterCooldown.Start(*simulator, tuning.igbCooldown);
        else if (!HasPassed(goals, {point.goalsPct, point.goalsCount}, point.goalsDirection) ||
                 !HasPassed(moves, {point.movesPct, point.movesCount}, point.movesDirection))
            continue;
        // Recorded even if numCascades is 0 and Activate adds nothing: the point is still spent,
        // and its spawnBlocks can still be injected. If several points trigger together,
        // cascadedIndex keeps the last.
        points.activatedData.push_back(&point);
        help.activations++;
        help.justCascaded = true;
        help.cascadedIndex = static_cast<int32_t>(&point - points.selectedActivationPointList->data());
        Activate(point, point.numCascades);
    }
    help.doIgbCascade = false;
}

void CascadesGenerator::Activate(const ActivationPoint &point, int32_t cascades) {
    // Only the address of the point is stored, so the point must outlive the entry; don't pass a
    // temporary.
    if (cascades >= 1)
        points.activationPointApplyDataList.push_back({cascades, point.numMoves, &point});
}

CascadesGenerator::ActivationPointApplyData *CascadesGenerator::Pending() {
    for (ActivationPointApplyData &data : points.activationPointApplyDataList) {
        // There is no test of movesRemaining, because StartMove has already counted the current
        // move: 0 means that this move is the last.
        if (data.cascadesRemaining >= 1)
            return &data;
    }
    return nullptr;
}

bool CascadesGenerator::Plant(CascadePlanter::Group &group, ActivationPointApplyData &pending) {
    const ActivationPoint &point = *pending.activationPointData;
    const MatchShapesDefinition *shapes = point.indirectMatch ? IndirectMatchShapes() : MatchShapes();
    // Only nullopt is a failure; a shape that needed 0 recoloured blocks would count as a cascade
    // too. The limit applies to each shape anew.
    if (!shapes || !planter.Plant(group, *shapes, point.maxCascadingPieces))
        return false;
    CountInducedCascade();
    pending.cascadesRemaining--;
    return true;
}

// Recolours blocks of the group that would match, one after another, until enough matches were prevented. Returns
// whether it prevented any.
bool CascadesGenerator::Spoil(CascadePlanter::Group &group) {
    bool didChange = false;
    // Goes backwards because the planter removes a spoilt member from the group. The group shrinks
    // by at most one in each step, as member does, so the index stays inside.
    for (size_t member = group.size(); member-- > 0;) {
        ActivationPointApplyData *pending = Pending();
        if (!pending || pending->activationPointData->maxCascadingPieces >= 0)
            break;
        // Dropping the sign gives the smallest match to prevent: -4 becomes a minShapeSize of 4.
        if (!planter.Spoil(group, member, *MatchShapes(), -pending->activationPointData->maxCascadingPieces))
            continue;
        didChange = true;
        CountInducedCascade();
        pending->cascadesRemaining--;
    }
    return didChange;
}

AbstractCascadesGenerator::Spawns CascadesGenerator::CascadedSpawns() const {
    const std::vector<ActivationPoint> *list = points.selectedActivationPointList;
    if (!list || !IsInside(CascadedIndex(), static_cast<int>(list->size())))
        return {};
    return {(*list)[CascadedIndex()].spawnBlocks, (*list)[CascadedIndex()].maxSpawnBlocks};
}

std::vector<AbstractCascadesGenerator::Spawns> CascadesGenerator::AllSpawns() const {
    std::vector<Spawns> all;
    if (!points.tuningData)
        return all;
    const auto add = [&](const std::vector<ActivationPoint> &list) {
        for (const ActivationPoint &point : list)
            all.push_back({point.spawnBlocks, point.maxSpawnBlocks});
    };
    // Covers the conditional lists too, as the injector prepares its factories before a list has
    // been selected.
    add(points.tuningData->activationPointList);
    for (const ConditionalActivationPointList &list : points.tuningData->conditionalActivationPointLists)
        add(list.activationPointList);
    return all;
}

std::optional<int32_t> CascadesGenerator::SpawnBlockCooldown() const {
    return points.tuningData ? std::optional(points.tuningData->spawnBlockCooldown) : std::nullopt;
}

std::string CascadesGenerator::TuningDetails() const {
    if (!isEnabled || !simulator || IsGameOver())
        return "CSG V3: DISABLED";
    std::string details = Format(
        "CSG V3: {0}: MVP:{1}% GLP:{2}% MV:{3} GL:{4}\nActivated: ", points.tuningData ? points.tuningData->id : "",
        MovesPct(), GoalsPct(GoalsLeft()), simulator->CurrentMoveCount(), GoalsLeft());
    for (const ActivationPointApplyData &data : points.activationPointApplyDataList) {
        const ActivationPoint &point = *data.activationPointData;
        details +=
            ThresholdText("[MVP", "[MVC", {point.movesPct, point.movesCount}) +
            ThresholdText("GLP", "GLC", {point.goalsPct, point.goalsCount}) +
            Format("MCP:{0} RC:{1} RM:{2}] ", point.maxCascadingPieces, data.cascadesRemaining, data.movesRemaining);
    }
    return details + Format("\nTotalInduced: {0}", InducedCascadeNum());
}

void CascadesGenerator::Settings::Describe(TypeDescription<Settings> type) {
    type.Base<CascadesGeneratorSettingsBase>()
        .Fields<&Settings::indirectMatchShapes, &Settings::indirectShapeSetSelector>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<CascadesGenerator>, "MatchGame.CascadesGeneratorDefinition")

}
