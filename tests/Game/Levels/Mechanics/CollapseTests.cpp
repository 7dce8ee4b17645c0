/*
 * Collapses a small heap of physical blocks and checks which of them break. HeapBlock and
 * HeapLocks stand in for the game's blocks and lock keeper and record what the mechanic does to
 * them: traits changed, breaks counted, locks held. The blocks have to be placed and stepped
 * before Collapse is called.
 */
#include "Game/Levels/Mechanics/Physical2DCollapseMechanic.h"
#include "Hostside/Physics/Body2D.h"
#include "Hostside/Physics/Collider2D.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"
#include "Hostside/StageFixture.h"

#include <map>
#include <set>

namespace Tarrowby {
namespace {

using PuzzleGame::IBlock;

struct HeapBlock : Component, IBlock, PuzzleGame::IBlockController {
    IBlock *Block() const override { return const_cast<HeapBlock *>(this); }
    void IncrementTrait(const std::string &trait, int32_t amount) override { traits[trait] += amount; }
    // The cast holds because every block in the heap is a HeapBlock. A trait missing from either
    // block makes at() throw, so the traits must be set before the collapse.
    bool TraitEquals(const IBlock &other, const std::string &trait) const override {
        return traits.at(trait) == static_cast<const HeapBlock &>(other).traits.at(trait);
    }
    void Break(int64_t) override { ++breaks; }

    std::map<std::string, int32_t> traits;
    int breaks = 0;
};

struct HeapLocks : Component, PuzzleGame::ICountSimulatorComponent {
    // Fails for a block that is already locked, whoever asks, until Unlock removes it.
    bool TryLock(IBlock *block, const void *) override { return locked.insert(block).second; }
    void Unlock(IBlock *block, const void *) override { locked.erase(block); }

    std::set<IBlock *> locked;
};

using CollapseTest = StageTest;

TEST_F(CollapseTest, EachTouchingBlockOfTheColourBreaksOnce) {
    // Three blocks that all touch, one of another colour beside them, and one beyond that.
    std::vector<HeapBlock *> heap;
    // Neighbours are about 0.99 apart. The last block has the right colour but touches only the
    // one of colour 2, so it must stay.
    for (const auto &[x, y, colour] :
         {std::tuple{0.0f, 0.0f, 1}, {0.99f, 0, 1}, {0.5f, 0.855f, 1}, {1.98f, 0, 2}, {2.97f, 0, 1}}) {
        SceneObject &object = *SceneObject::New("Block");
        object.GetTransform()->SetPosition({x, y});
        // Without gravity the blocks keep these distances while the frames pass.
        object.AddComponent<Body2D>()->SetGravityScale(0);
        object.AddComponent<CircleCollider2D>();
        heap.push_back(object.AddComponent<HeapBlock>());
        heap.back()->traits = {{"colour", colour}, {"hits", 1}};
    }
    auto &mechanic = *SceneObject::New("Board")->AddComponent<Physical2DCollapseMechanic>();
    HeapLocks *locks = mechanic.AddComponent<HeapLocks>();
    mechanic.countSimulatorComponent = locks;
    mechanic.colorTrait = "colour";
    mechanic.hitPointTrait = "hits";
    Step(3);

    mechanic.Collapse(heap[0]);
    for (size_t i = 0; i < heap.size(); ++i) {
        EXPECT_EQ(heap[i]->breaks, i < 3) << i;
        // The hits start at 1, so they end at 0 for the three broken blocks and stay at 1 for the
        // other two.
        EXPECT_EQ(heap[i]->traits["hits"], i >= 3) << i;
    }
    EXPECT_TRUE(locks->locked.empty());
}

}
}
