/*
 * Picks the cell patterns that count as a match on a board, and looks up how blocks gather when a
 * match makes a special. The selector hands back one of its own sets or the one passed in, and the
 * size methods measure the shapes of such a set. Lookups return references, mostly into these
 * assets, so the assets must outlive the results.
 */
#include "MatchGame/Mechanics/Matching/MatchShapes.h"

#include "MatchGame/Mechanics/Turn/GameplayModifiers.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

namespace {

bool IsSmaller(const Shape &a, const Shape &b) { return a.Size() < b.Size(); }

}

int32_t MatchShapesDefinition::MinShapeSize() const {
    // For an empty list min_element returns end(), which must not be dereferenced, so the size is
    // fixed at 1 there.
    return shapes.empty() ? 1 : std::min_element(shapes.begin(), shapes.end(), IsSmaller)->Size();
}

int32_t MatchShapesDefinition::MaxShapeSize() const {
    return shapes.empty() ? 1 : std::max_element(shapes.begin(), shapes.end(), IsSmaller)->Size();
}

const MatchShapesDefinition &ShapeSetSelector::SelectShapes(const MatchShapesDefinition &matchShapes,
                                                            const BoardModel &board) const {
    const BoardServices &services = board.simulator ? board.simulator->Services() : BoardServices::Current();
    const bool isTappable = GameplayModifierHelper::IsModifierEnabled(GameplayModifierType::TappableBreakers, board);
    const bool hasSquare = GameplayModifierHelper::IsModifierEnabled(GameplayModifierType::SeekerCombiner, board);
    const bool hasTBomb = services.Configuration()->gameplay.tBombEnable;
    // The explicit return type keeps this a reference. A deduced one would copy the set, and
    // SelectShapes would return a reference to that temporary.
    auto choose = [&](const Ref<MatchShapesDefinition> &set) -> const MatchShapesDefinition & {
        return set ? *set : matchShapes;
    };

    // Null sets fall through step by step: with both modifiers on but no
    // matchShapesTappableWithSquare, matchShapesTappable is tried next, and then the sets for
    // boards that aren't tappable. tBombEnable plays no part in the first two choices.
    if (isTappable && hasSquare && matchShapesTappableWithSquare)
        return *matchShapesTappableWithSquare;
    if (isTappable && matchShapesTappable)
        return *matchShapesTappable;
    // A null set leads straight to matchShapes here: matchShapesWithSquare isn't tried in place of
    // a missing matchShapesTBombWithSquare.
    if (hasSquare)
        return choose(hasTBomb ? matchShapesTBombWithSquare : matchShapesWithSquare);
    return hasTBomb ? choose(matchShapesTBomb) : matchShapes;
}

const BlockSpawnEffect &MatchSpawnEffectDefinition::GetBlockSpawnEffect(const Ref<BlockDefinition> &special) const {
    // Static, so that the returned reference stays valid after the call.
    static const BlockSpawnEffect none;
    for (const BlockSpawnEffect &effect : blockSpawnEffectList) {
        // The first entry wins if a special is listed twice. A null special matches nothing, not
        // even an entry whose own spawnBlockDefinition is null.
        if (special && effect.spawnBlockDefinition == special)
            return effect;
    }
    return none;
}

void Shape::Describe(TypeDescription<Shape> type) {
    type.Fields<&Shape::spawnBlockDefinition, &Shape::shapeModel, &Shape::shapeCenter, &Shape::breakPerpendicular>();
}

void MatchShapesDefinition::Describe(TypeDescription<MatchShapesDefinition> type) {
    type.Base<NamedAsset>().Fields<&MatchShapesDefinition::shapes>();
}
DESCRIBED_TYPE(MatchShapesDefinition, "MatchGame.MatchShapesDefinition")

void ShapeSetSelector::Describe(TypeDescription<ShapeSetSelector> type) {
    type.Base<NamedAsset>()
        .Fields<&ShapeSetSelector::matchShapesWithSquare, &ShapeSetSelector::matchShapesTappable,
                &ShapeSetSelector::matchShapesTappableWithSquare, &ShapeSetSelector::matchShapesTBomb,
                &ShapeSetSelector::matchShapesTBombWithSquare>();
}
DESCRIBED_TYPE(ShapeSetSelector, "MatchGame.ShapeSetSelector")

void BlockSpawnEffect::Describe(TypeDescription<BlockSpawnEffect> type) {
    type.Fields<&BlockSpawnEffect::spawnBlockDefinition, &BlockSpawnEffect::combineBlocks,
                &BlockSpawnEffect::useSpawnedBlockForCombining, &BlockSpawnEffect::breakStraggler>();
}

void MatchSpawnEffectDefinition::Describe(TypeDescription<MatchSpawnEffectDefinition> type) {
    type.Base<NamedAsset>().Fields<&MatchSpawnEffectDefinition::blockSpawnEffectList>();
}
DESCRIBED_TYPE(MatchSpawnEffectDefinition, "MatchGame.MatchSpawnEffectDefinition")

}
