/*
 * Keeps the level of a liquid on a board and passes its changes on to tile gravity, spawning,
 * breakable blocks and float animations. Broken blocks and finished moves only feed counters and a
 * timer, which Apply later turns into one change of level. SetLiquidLevel clamps and rounds that
 * level, and UpdateLiquid then spreads the result in a fixed order. The exact level drives the
 * view and the spawning toggles, while the rounded one decides which rows are flooded. Without a
 * configuration, found in Initialize, the mechanic stays off.
 */
#include "MatchGame/Mechanics/Areas/Liquid.h"

#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Commands/ViewStateCommands.h"
#include "MatchGame/Effects/MorphEffectDefinition.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

// Height of one row in units of the level, so row 3 reaches from 300 to 400.
constexpr int32_t liquidRow = LiquidConfigDefinition::FIXED_POINT_CONVERSION;

}

void Liquid::Initialize() {
    state.config = Board().TryGetDefinitionOfType<LiquidConfigDefinition>();
    isEnabled = state.config != nullptr;
    if (!isEnabled)
        return;
    // -1 isn't a possible level, so setting the first level always counts as a change.
    state.liquidLevel = state.roundedLiquidLevel = -1;
    state.turnTimer = state.config->turnTimer;
}

void Liquid::Finalize(Queue &) {
    if (!IsActive())
        return;
    // Unless the first animation is skipped, the liquid waits at 0, or at levelMin if that is
    // higher, until Enter raises it. No movement is queued here, so only the tiles learn of this
    // level.
    SetLiquidLevel(state.config->skipFirstAnim ? state.config->levelStart : 0);
    ApplyLiquidToTiles();
}

bool Liquid::UnderLiquid(const TileModel *tile) const {
    // Compares the bottom edge of the row with the rounded level. At 500, row 4 is flooded because
    // 400 < 500, but row 5 isn't. A null tile counts as dry.
    return tile && !tile->noLiquid && tile->gridKey.y * liquidRow < state.roundedLiquidLevel;
}

// --- Fillers and drainers ---

void Liquid::TryProcessLiquidBlock(const BreakContext &context) {
    if (!IsActive() || simulator->GetBoolData(Simulator::DataKey::GameOver) || !context.target ||
        !context.TargetIsCompletelyBroken())
        return;
    const NameId name = context.target->name;
    // Each comparison adds 0 or 1, so a block counts once even if the plain and the generic kind
    // are the same. The level itself moves only in Apply.
    state.fillersBroken += name == IdOf(settings.fillerBlock) || name == IdOf(settings.genericFillerBlock);
    state.drainersBroken += name == IdOf(settings.drainerBlock) || name == IdOf(settings.genericDrainerBlock);
}

void Liquid::OnMoveComplete() {
    // Compares the value before the decrement. With a timer of 3, the moves see 3, 2 and 1, so the
    // third one requests the step.
    if (IsActive() && state.config->turnTimer > 0)
        state.applyTurnStep = state.turnTimer-- == 1;
}

bool Liquid::Apply(Queue &queue) {
    if (!IsActive() || simulator->GetBoolData(Simulator::DataKey::GameOver))
        return false;
    // The entrance happens once and takes this whole call. Counters are left alone, so fillers and
    // drainers broken before it still count in the next Apply.
    if (!state.didGameEntrance && InputValue() && *InputValue()) {
        Enter(queue);
        return true;
    }
    if (state.fillersBroken == 0 && state.drainersBroken == 0 && !state.applyTurnStep)
        return false;

    const LiquidConfigDefinition &config = *state.config;
    // With the default steps, two fillers and one drainer give 2 * 100 - 1 * 100 = 100, and an
    // expired timer makes it 150. The exchange uses up the timer's request, so that it isn't added
    // twice.
    const int32_t delta = state.fillersBroken * config.fillStep - state.drainersBroken * config.drainStep +
                          (std::exchange(state.applyTurnStep, false) ? config.levelStep : 0);
    // Starts the timer afresh even if fillers and drainers cancel each other out.
    state.turnTimer = config.turnTimer;
    if (delta != 0 && SetLiquidLevel(state.liquidLevel + delta))
        UpdateLiquid(1, queue);
    // Fillers and drainers that the moving liquid has broken or morphed don't move it again.
    state.fillersBroken = state.drainersBroken = 0;
    // True even if the level was already at its limit and the clamped value didn't change.
    return delta != 0;
}

void Liquid::Enter(Queue &queue) {
    state.didGameEntrance = true;
    if (!state.config->skipFirstAnim && state.config->levelStart != state.liquidLevel) {
        SetLiquidLevel(state.config->levelStart);
        return UpdateLiquid(settings.gameEntranceTimeScale, queue);
    }
    // Nothing has to move, but Finalize has only set the gravity of the tiles. The toggles and the
    // gravity observers still have to catch up with the starting level.
    ApplyLiquidToggles(queue);
    simulator->InvokeOnGravityChanged(queue);
}

// --- The level of the liquid ---

bool Liquid::SetLiquidLevel(int32_t level) {
    const LiquidConfigDefinition &config = *state.config;
    // The upper limits are applied last and win over levelMin. On a board of 8 rows, a levelMax of
    // 900 is cut to 800.
    level = std::min({std::max(level, config.levelMin), config.levelMax, Board().Size().y * liquidRow});
    if (level == state.liquidLevel)
        return false;
    state.liquidLevel = level;
    // Rounds to whole rows: 569 leaves a remainder of 69 and becomes 500, while 570 becomes 600.
    state.roundedLiquidLevel = (level / liquidRow + (level % liquidRow >= config.ROUND_VALUE)) * liquidRow;
    return true;
}

void Liquid::UpdateLiquid(float timeScale, Queue &queue) {
    if (settings.liquidSound != -1)
        queue.Enqueue<PlayAudio>(InSeries, settings.liquidSound, 0u);
    // The view gets the exact level in rows, such as 5.5 for 550, not the rounded one.
    queue.Enqueue<MoveLiquid>(InSeries, LiquidLevel(), 0u, timeScale);
    // Tiles must have their new gravity before the observers are told about it. The float
    // animations come last, after the steps that can break or morph blocks.
    ApplyLiquidToTiles();
    simulator->InvokeOnGravityChanged(queue);
    ApplyLiquidToggles(queue);
    ApplyLiquidToBlocks(queue);
}

void Liquid::ApplyLiquidToTiles() {
    // Rewrites every tile, so that rows from which the liquid has sunk get their downward gravity
    // back.
    for (TileModel &tile : Board().Tiles())
        tile.currentGravity = UnderLiquid(&tile) ? Directions::Key::N : Directions::Key::S;
}

// Uses the exact level. At 880 with a levelMax of 900, the top row already counts as flooded, yet
// fillers go on spawning until the level is 900.
void Liquid::ApplyLiquidToggles(Queue &queue) {
    const LiquidConfigDefinition &config = *state.config;
    if (config.fillerToggle)
        Toggle(state.fillerEnabled, state.liquidLevel != config.levelMax, IdOf(settings.fillerBlock),
               settings.fillerMorph.Get(), queue);
    if (config.drainerToggle)
        Toggle(state.drainerEnabled, state.liquidLevel != config.levelMin, IdOf(settings.drainerBlock),
               settings.drainerMorph.Get(), queue);
}

void Liquid::Toggle(bool &isSpawning, bool maySpawn, NameId kind, const MorphEffectDefinition *morph, Queue &queue) {
    // Acts only when the state flips, so the morph runs once for each time that spawning stops,
    // not at each change of level.
    if (!kind || std::exchange(isSpawning, maySpawn) == maySpawn)
        return;
    if (maySpawn)
        return Board().spawningState.RemoveDisabledBlock(kind);
    Board().spawningState.AddDisabledBlock(kind);
    if (!morph)
        return;
    found.clear();
    Board().GetBlocksWithName(kind, found);
    for (const BlockModel *block : found)
        morph->Apply(*simulator, Vector3Int(block->cubeKey), queue, {.parallel = false});
}

void Liquid::OnGravityChanged(Queue &queue) {
    if (!IsActive())
        return;
    constexpr Properties::Key breakable = Properties::Key::BreakableLiquid;
    found.clear();
    Board().GetBlocksWithBoolProperty(breakable, true, found);
    for (BlockModel *block : found) {
        // Breaking one block can take others from the list off the board, so each is checked just
        // before its turn, and before its tile is looked up.
        if (!Board().IsOnBoard(*block) || !UnderLiquid(&Board().GetTileModel(*block)))
            continue;
        // If the block is breakable only through its modifier, the damage is the modifier's HP
        // instead of the block's own.
        const bool onlyModifier =
            block->HasModifier() && !Board().GetProperties().GetBoolFromBlockName(block->name, breakable);
        BreakContext context;
        context.target = block;
        context.propertyCheck = breakable;
        context.damage = onlyModifier ? block->GetModifierHP() : block->GetHp(true);
        simulator->TryBreakBlock(context, 0, queue);
    }
}

// --- Floating blocks ---

void Liquid::OnPopulate(Queue &queue) {
    // An unwanted queue leaves animationMap as it was, so the next real pass still compares with
    // what was last sent.
    if (IsActive() && queue.IsWanted())
        ApplyLiquidToBlocks(queue);
}

void Liquid::ApplyLiquidToBlocks(Queue &queue) {
    // The order must match the values of Float, which index this array.
    const std::array triggers{&settings.floatOff, &settings.floatOn, &settings.floatReverse};
    const std::span<TileModel> tiles = Board().Tiles();
    // The old map is kept whole while the new one is filled, since a block that has moved must
    // still be found at its former place.
    sentBefore = state.animationMap;
    state.animationMap.assign(tiles.size(), {});
    SetBlockViewParameter *command = nullptr;
    for (size_t place = 0; place < tiles.size(); place++) {
        BlockModel *block = Board().GetBlockModel(tiles[place].gridKey, Depth(), true);
        if (!block)
            continue;
        const Animation &animation = state.animationMap[place] = {block->key, FloatOf(*block, tiles[place])};
        if (WasSent(animation, place))
            continue;
        // Created at the first difference, so that a pass without changes queues no command.
        if (!command)
            command = queue.Enqueue<SetBlockViewParameter>(InSeries, 1u);
        if (command)
            command->pairs.emplace_back(block->key, triggers[size_t(animation.kind)]->Get());
    }
}

Liquid::Float Liquid::FloatOf(BlockModel &block, const TileModel &tile) const {
    // A block that can't move stays still even under the liquid.
    if (!UnderLiquid(&tile) || !Board().GetBool(block, Properties::Key::Movable))
        return Float::Off;
    return tile.gridKey.x % 2 == 1 ? Float::On : Float::Reverse;
}

bool Liquid::WasSent(const Animation &animation, size_t place) const {
    // Tries the same tile first, which spares a search for blocks that haven't moved. One that
    // went from place 4 to 12 is found by its key at 4. A new block isn't found at all, so its
    // animation is sent even if it is Off.
    const bool hasStayed = place < sentBefore.size() && sentBefore[place].blockKey == animation.blockKey;
    const auto sent = hasStayed ? sentBefore.begin() + place
                                : std::ranges::find(sentBefore, animation.blockKey, &Animation::blockKey);
    return sent != sentBefore.end() && sent->kind == animation.kind;
}

// A new field of the configuration must be listed here too, or the description won't include it.
void LiquidConfigDefinition::Describe(TypeDescription<LiquidConfigDefinition> type) {
    using Self = LiquidConfigDefinition;
    type.Base<AbstractMechanicsConfigDefinition>()
        .Fields<&Self::drainStep, &Self::drainerToggle, &Self::fillStep, &Self::fillerToggle, &Self::levelMax,
                &Self::levelMin, &Self::levelStart, &Self::levelStep, &Self::skipFirstAnim, &Self::turnTimer>();
}
DESCRIBED_TYPE(LiquidConfigDefinition, "MatchGame.LiquidConfigDefinition")

void LiquidSettings::Describe(TypeDescription<LiquidSettings> type) {
    type.Base<MechanicSettings>()
        .Fields<&LiquidSettings::fillerBlock, &LiquidSettings::genericFillerBlock, &LiquidSettings::drainerBlock,
                &LiquidSettings::genericDrainerBlock, &LiquidSettings::fillerMorph, &LiquidSettings::drainerMorph,
                &LiquidSettings::gameEntranceTimeScale, &LiquidSettings::floatOff, &LiquidSettings::floatOn,
                &LiquidSettings::floatReverse, &LiquidSettings::liquidSound>();
}
DESCRIBED_TYPE(MechanicDefinitionOf<Liquid>, "MatchGame.LiquidDefinition")

}
