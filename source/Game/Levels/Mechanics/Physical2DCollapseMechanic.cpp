/*
 * Breaks a block together with all blocks of the same colour that are linked to it by touch, as a
 * depth-first search through the physics contacts. Each block is locked when it is reached, which
 * also marks it as visited, and the locks are given back only when the whole group is done. Blocks
 * that another mechanic has locked are passed over, and the search doesn't go on through them.
 */
#include "Game/Levels/Mechanics/Physical2DCollapseMechanic.h"

#include "Foundation/Describe.h"
#include "Hostside/Physics/Body2D.h"
#include "Hostside/Physics/Collider2D.h"

namespace Tarrowby {

using PuzzleGame::IBlock;
using PuzzleGame::IBlockController;

static IBlock *BlockShownBy(const Ref<Component> &component) {
    const auto *controller = dynamic_cast<IBlockController *>(component.Get());
    return controller ? controller->Block() : nullptr;
}

static std::vector<Ref<Component>> ControllersTouching(const Component &controller) {
    std::vector<Ref<Component>> found;
    if (const Body2D *body = controller.GetComponent<Body2D>()) {
        // Colliders that belong to no block leave a null entry here, which BlockShownBy later
        // turns into a null block that the search skips.
        for (const Collider2D *collider : body->Touching())
            found.emplace_back(dynamic_cast<Component *>(collider->GetComponent<IBlockController>()));
    }
    return found;
}

void Physical2DCollapseMechanic::Collapse(Ref<Component> blockController) {
    auto *locks = dynamic_cast<PuzzleGame::ICountSimulatorComponent *>(countSimulatorComponent.Get());
    IBlock *block = BlockShownBy(blockController);
    if (!locks || !block || !locks->TryLock(block, this))
        return;
    // All blocks stay locked to the end: in a ring, a block would otherwise be reached and broken twice.
    std::vector<IBlock *> locked;
    // A lambda can't name itself, so it is handed to itself as the first argument in order to
    // recurse.
    const auto collapse = [&](const auto &again, const Ref<Component> &controller, IBlock *collapsed) -> void {
        locked.push_back(collapsed);
        // The neighbours are collected before the break, since breaking a block may end its
        // contacts.
        const std::vector<Ref<Component>> touching = ControllersTouching(*controller);
        DirectBreak(collapsed);
        for (const Ref<Component> &neighbour : touching) {
            IBlock *other = BlockShownBy(neighbour);
            // The colour is compared first, so that blocks of other colours are never locked. In a
            // ring A, B, C of one colour, A reaches B and B reaches C; C then fails to lock A, and
            // A later fails to lock C.
            if (other && collapsed->TraitEquals(*other, colorTrait) && locks->TryLock(other, this))
                again(again, neighbour, other);
        }
    };
    collapse(collapse, blockController, block);
    for (IBlock *collapsed : locked)
        locks->Unlock(collapsed, this);
}

void Physical2DCollapseMechanic::DirectBreak(IBlock *block) {
    if (!block)
        return;
    // The hit point is taken off before the break, and listeners hear of the block only after
    // both.
    block->IncrementTrait(hitPointTrait, -1);
    block->Break(0);
    onBlockCollapse.Raise(block);
}

void Physical2DCollapseMechanic::Describe(TypeDescription<Physical2DCollapseMechanic> type) {
    type.Base<Component>()
        .Fields<&Physical2DCollapseMechanic::countSimulatorComponent, &Physical2DCollapseMechanic::colorTrait,
                &Physical2DCollapseMechanic::hitPointTrait>()
        .Methods<&Physical2DCollapseMechanic::Collapse>();
}

DESCRIBED_TYPE(Physical2DCollapseMechanic, "Tarrowby.Physical2DCollapseMechanic")

}
