/*
 * Lets a candy ball that is hit by a swap roll on until something stops it, and then breaks it.
 * OnBreakBlock only records the push, and the next Apply rolls the balls. Each call of Advance
 * makes one move, either with Step to the next cell or with PassPortal to another portal, where
 * the direction can change. A ball hit by a booster or a power breaks at once without rolling. For
 * boosters this needs OnBooster to note the targets before their breaks arrive.
 */
#include "MatchGame/Mechanics/Movers/CandyBall.h"

#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// Returns the direction away from the other cell of the swap.
Directions::Key DirectionOfPush(const BreakContext &context) {
    using enum Directions::Key;
    // A ball at (3, 2) that is swapped with (2, 2) gets the way (1, 0) and is pushed E. There must
    // be at least two match positions, which OnBreakBlock checks.
    const Vector3Int &own = context.target->cubeKey;
    const Vector3Int way = own - context.matchPositions[context.matchPositions[0] == own ? 1 : 0];
    return way.y < 0 ? S : way.x > 0 ? E : way.x < 0 ? W : N;
}

}

void CandyBall::Initialize() {
    // While the mechanic is disabled, OnBreakBlock records no pushes, so Advance can use
    // candyballBlock without a check.
    if (settings.candyballBlock)
        PairPortals();
    else
        isEnabled = false;
}

// --- Hits ---

void CandyBall::OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) {
    BlockModel *ball = context.target;
    // A ball with a recorded push ignores further hits until Apply has dealt with all pushes, so
    // the break at the end of its roll can't push it again.
    if (!isEnabled || !ball || ball->name != IdOf(settings.candyballBlock) || ball->HasModifier() ||
        std::ranges::count(state.candyBallsToMove, ball->Id(), &CandyBallState::Push::ball) > 0)
        return;
    // The booster entry is used up and the id is noted before the break, so that a break reported
    // back for the same ball doesn't count as a booster or power hit again.
    if (std::erase(state.currentBoosterTargets, ball->Id()) > 0 || IsPowerBreak(context)) {
        state.brokenAtOnce.push_back(ball->Id());
        BreakForGood(*ball, delay, queue);
    } else if (context.type == BreakContext::Type::Single && context.matchPositions.size() >= 2) {
        state.candyBallsToMove.push_back({ball->Id(), DirectionOfPush(context), delay});
    }
}

bool CandyBall::IsPowerBreak(const BreakContext &context) const {
    // Match positions rule out a power break, so a swap made while PowerActing is set still lets
    // the ball roll.
    return settings.powerBreaksEnabled && context.matchPositions.empty() &&
           std::ranges::count(state.brokenAtOnce, context.target->Id()) == 0 &&
           simulator->GetBoolData(Simulator::DataKey::PowerActing);
}

void CandyBall::OnBooster(Queue &, BoosterContext &context) {
    if (!isEnabled || !settings.breakOnBoosterHit || !context.BreaksAnyBlocks())
        return;
    // Blocks of other kinds are noted too, as OnBreakBlock compares the name.
    for (const BlockModel *target : context.Targets) {
        if (target && !target->HasModifier())
            state.currentBoosterTargets.push_back(target->Id());
    }
}

// --- Rolling ---

bool CandyBall::Apply(Queue &queue) {
    if (simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    // Both lists are cleared even if no ball has been pushed. Otherwise an unused booster target
    // would turn a later swap into an immediate break.
    state.brokenAtOnce.clear();
    state.currentBoosterTargets.clear();
    if (state.candyBallsToMove.empty())
        return false;
    // Hitting blocks on the way may lead back to OnBreakBlock and add pushes. The index and the
    // copied push stay valid when the list grows, and the added balls still roll in this loop.
    for (size_t i = 0; i < state.candyBallsToMove.size(); i++) {
        const CandyBallState::Push push = state.candyBallsToMove[i];
        BlockModel *ball = Board().Find(push.ball);
        if (!ball || !Board().IsOnBoard(*ball))
            continue;
        Roll roll{*ball, push.direction, push.delay, simulator->NewQueue(Queue::Order::Series)};
        queue.Enqueue(roll.queue, InParallel);
        usedPortals.clear();
        // The recorded delay is only for the first move, as later ones follow it in the roll's own
        // series queue. A ball that can't move at all uses it for its break.
        while (Advance(roll))
            roll.delay = 0;
        Animate(*ball, settings.breakAnims, roll.direction, roll.delay, roll.queue);
        BreakForGood(*ball, roll.delay, roll.queue);
    }
    state.candyBallsToMove.clear();
    return true;
}

bool CandyBall::Advance(Roll &roll) {
    const Vector2Int cell = roll.ball.GridKey();
    const BlockModel *exit = OnPortal(roll.ball, roll.direction);
    // Walls aren't checked on the way into a portal. Each portal cell can be entered once per
    // roll, or a loop of portals could keep the ball moving for ever.
    if (exit ? std::ranges::count(usedPortals, cell) > 0 : IsBlocked(cell, roll.direction))
        return false;
    const Vector2Int target = exit ? exit->GridKey() : cell + GetDirectionalStep(roll.direction);
    const int depth = settings.candyballBlock->DefaultDepth();
    BlockModel *other = BlockInTheWay(target, depth);
    // An unmovable block ends the roll, and is hit unless doNotHit lists it. A movable one changes
    // places with the ball.
    if (other && !Board().GetBool(*other, Properties::Key::Movable)) {
        if (!ContainsName(settings.doNotHit, other->name)) {
            BreakContext bump = BumpOf(roll.ball, *other);
            simulator->TryBreakBlock(bump, roll.delay, roll.queue);
        }
        return false;
    }
    if (exit) {
        usedPortals.push_back(cell);
        PassPortal(roll, target, other);
    } else {
        Step(roll, other ? other->cubeKey : Vector3Int(target, depth), other);
    }
    return true;
}

// A wall can belong to either of the two cells. For a ball rolling E, the next tile is asked about
// W and the current one about E.
bool CandyBall::IsBlocked(const Vector2Int &gridKey, Directions::Key direction) const {
    const TileModel *next = Board().TryGetTileModel(gridKey + GetDirectionalStep(direction));
    return !next || next->isEmpty || next->IsBlockedByDirection(Directions::GetOpposite(direction)) ||
           Board().GetTileModel(gridKey).IsBlockedByDirection(direction);
}

void CandyBall::Step(const Roll &roll, const Vector3Int &cubeKey, BlockModel *other) {
    Board().MoveBlock(roll.ball, cubeKey, true);
    Queue &step = simulator->NewQueue(Queue::Order::Series);
    Animate(roll.ball, settings.moveAnims, roll.direction, roll.delay, step);
    const MoveBlock::Options options{.tweenPrototype = settings.blockTween.Get()};
    step.Enqueue<MoveBlock>(InParallel, roll.ball, roll.delay, options);
    if (other)
        step.Enqueue<MoveBlock>(InParallel, *other, roll.delay, options);
    roll.queue.Enqueue(step, InSeries);
}

// --- Portals ---

void CandyBall::PassPortal(Roll &roll, const Vector2Int &exit, BlockModel *other) {
    // The slides are worked out from the blocks' cubeKeys, so PortalPreSwap has to run before the
    // move on the board, and PortalPostSwap after it.
    PortalPreSwap(roll, other);
    if (other) {
        Queue &step = simulator->NewQueue(Queue::Order::Series);
        Animate(roll.ball, settings.moveAnims, roll.direction, roll.delay, step);
        roll.queue.Enqueue(step, InSeries);
    }
    Board().MoveBlock(roll.ball, other ? other->cubeKey : Vector3Int(exit, roll.ball.Depth()), true);
    PortalPostSwap(roll, other);
}

void CandyBall::PortalPreSwap(const Roll &roll, const BlockModel *other) {
    Queue &entering = simulator->NewQueue(Queue::Order::Series);
    if (settings.animatePortals)
        AnimatePortal(roll.ball, roll.delay, entering);
    if (settings.enterPortal)
        entering.Enqueue<AnimateBlock>(InParallel, roll.ball, roll.delay, settings.enterPortal.Get(), false);
    SlideAtPortal(roll.ball, {}, GetDirectionalStep(roll.direction), roll.delay, entering);
    // The other block stands at the exit and slides into it, against the direction in which the
    // ball will come out.
    if (other)
        SlideAtPortal(*other, {}, GetDirectionalStep(UpdateDirectionFromPortal(*other)) * -1, roll.delay, entering);
    roll.queue.Enqueue(entering, InSeries);
}

void CandyBall::PortalPostSwap(Roll &roll, const BlockModel *other) {
    Queue &leaving = simulator->NewQueue(Queue::Order::Series);
    // This needs the ball's old direction, so it has to come before the update below. The other
    // block comes out of the portal that the ball went into.
    if (other)
        SlideAtPortal(*other, GetDirectionalStep(roll.direction), {}, roll.delay, leaving);
    // The ball now stands at the exit, which decides its new direction. The next Advance goes on
    // with it.
    roll.direction = UpdateDirectionFromPortal(roll.ball);
    SlideAtPortal(roll.ball, GetDirectionalStep(roll.direction) * -1, {}, roll.delay, leaving);
    if (settings.exitPortal)
        leaving.Enqueue<AnimateBlock>(InParallel, roll.ball, roll.delay, settings.exitPortal.Get(), false);
    roll.queue.Enqueue(leaving, InSeries);
}

// Both offsets are relative to the block's cell at the time of the call. With from (0, 0) and to
// (1, 0), a block at (4, 2) is shown sliding to (5, 2), while its place on the board stays the
// same.
void CandyBall::SlideAtPortal(const BlockModel &block, const Vector2Int &from, const Vector2Int &to, uint32_t delay,
                              Queue &queue) const {
    queue.Enqueue<MoveBlock>(InParallel, block, delay,
                             MoveBlock::Options{.tweenPrototype = settings.blockTween.Get(),
                                                .origin = Vector3(block.cubeKey + Vector3Int(from)),
                                                .dest = Vector3(block.cubeKey + Vector3Int(to)),
                                                .maskInteraction = MoveBlock::VisibleInsideMask});
}

void CandyBallSettings::Describe(TypeDescription<CandyBallSettings> type) {
    type.Base<RollerSettings>()
        .Fields<&CandyBallSettings::candyballBlock, &CandyBallSettings::breakOnBoosterHit,
                &CandyBallSettings::powerBreaksEnabled, &CandyBallSettings::animatePortals,
                &CandyBallSettings::enterPortal, &CandyBallSettings::exitPortal>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<CandyBall>, "MatchGame.CandyBallDefinition")

}
