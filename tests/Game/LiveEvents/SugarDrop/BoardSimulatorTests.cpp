/*
 * Tests a peg board on which a hovering disk is released and falls into a slot, and the set of
 * recorded falls that lead to a wanted prize. Play starts a round, DropDisk releases the disk, and
 * the slot is announced through onGameOver. The fixture writes these announcements into a log that
 * the tests read and empty piece by piece. A recorded fall is of use only if the same position and
 * speed lead to the same slot each time.
 */
#include "Engine/EngineFixture.h"
#include "Hostside/ContentFixture.h"

#include "Game/LiveEvents/SugarDrop/BoardSimulator.h"
#include "Game/LiveEvents/SugarDrop/DropSet.h"
#include "Game/LiveEvents/SugarDrop/PegfallDisk.h"

#include "Foundation/Random.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

#include <set>

namespace Tarrowby {
namespace {

using namespace Norvex;
using Pegfall::BoardSimulator;
using testing::ElementsAre;
using testing::IsEmpty;
using enum BoardSimulator::State;

// Loads the board and the falls from the game's own content, so moving a peg or a slot there can
// make these tests fail.
struct BoardSimulatorTest : EngineTest {
    BoardSimulatorTest() {
        drops = ContentLoader::Current().Load<DropSet>("events/sugar-drop/Drops");
        board = Instantiate(ContentLoader::Current().Load<BoardSimulator>("events/sugar-drop/Board"));
        board->onGameStart.Add([this] { told.push_back("start"); });
        board->onDropDisk.Add([this](int32_t from) { told.push_back("drop " + std::to_string(from)); });
        board->onGameOver.Add([this](int32_t slot) { told.push_back("over " + std::to_string(slot)); });
    }

    // Empties the log while reading it, so each check sees only what has happened since the one
    // before.
    std::vector<std::string> TakeTold() { return std::exchange(told, {}); }
    float DiskX() const { return board->DiskTransform()->Position().x; }

    Ref<DropSet> drops;
    BoardSimulator *board;
    std::vector<std::string> told;
};

TEST_F(BoardSimulatorTest, TheDiskHoversUntilItIsReleasedAndFallsIntoASlot) {
    board->DropDiskTo(2);
    EXPECT_THAT(TakeTold(), IsEmpty()) << "nobody plays yet";

    board->MoveInterval = 0.5f;
    board->Play();
    std::vector<float> visited{DiskX()};
    // From x = 0 the disk moves on by one place each half second and jumps from 3 back to -3.
    // Places are counted from 0 at x = -3, so a release at x = -2 is reported as "drop 1" and one
    // at x = 0 as "drop 3".
    for (int i = 0; i < 5; ++i) {
        StepSeconds(0.5);
        visited.push_back(DiskX());
    }
    EXPECT_THAT(visited, ElementsAre(0, 1, 2, 3, -3, -2));
    board->DropDisk();
    board->DropDisk();
    EXPECT_THAT(TakeTold(), ElementsAre("start", "drop 1")) << "one release for each play";
    EXPECT_EQ(board->CurrentState(), Drop);
    Step(600);
    ASSERT_EQ(told.size(), 1u);
    EXPECT_TRUE(TakeTold()[0].starts_with("over "));
    EXPECT_EQ(board->CurrentState(), Over);

    board->Play();
    board->DropDisk();
    Step(30);
    // Switching the board off during the fall halts it without ending it: 600 steps bring no
    // result, which comes only once the board is on again.
    board->Host()->SetActive(false);
    Step(600);
    EXPECT_THAT(TakeTold(), ElementsAre("start", "drop 3")) << "nothing goes on unseen";
    board->Host()->SetActive(true);
    Step(600);
    EXPECT_EQ(TakeTold().size(), 1u);

    board->Play();
    board->DropDisk();
    board->Reset();
    EXPECT_EQ(DiskX(), -3);
    Step(600);
    EXPECT_THAT(TakeTold(), ElementsAre("start", "drop 3")) << "a reset ends the fall";
}

TEST_F(BoardSimulatorTest, AStuckDiskIsReportedAndMayStillGetLoose) {
    SceneObject *lid = SceneObject::New("Lid", board->GetTransform());
    lid->GetTransform()->SetPosition({0, -1});
    // The lid is 9 wide and so reaches from -4.5 to 4.5, under each place from -3 to 3 where the
    // disk can be released.
    lid->AddComponent<BoxCollider2D>()->SetSize({9, 0.1f});
    board->Play();
    board->DropDisk();
    StepSeconds(10);
    // Slot -1 means that no slot was reached. The fall may still end later, so a listener can be
    // told "over" twice for one release.
    EXPECT_THAT(TakeTold(), ElementsAre("start", "drop 3", "over -1"));
    EXPECT_EQ(TakeErrors().size(), 1u);
    lid->SetActive(false);
    Step(600);
    EXPECT_EQ(TakeTold().size(), 1u);
}

// No fall may depend on those before it.
TEST_F(BoardSimulatorTest, EveryRecordedFallEndsInItsSlotInWhateverOrder) {
    std::vector<DropSet::Drop> mixed = drops->Drops();
    EXPECT_GT(mixed.size(), 50u);
    // The fixed seed gives the same order in each run, so a failure can be repeated.
    RandomGenerator random(7);
    ShuffleList(mixed, random);
    for (const DropSet::Drop &drop : mixed) {
        board->Play();
        board->DropDisk(drop.originId, drop.initialXVelocity);
        // Removes the "start" and "drop" entries, so that the next entry is the result. A stuck
        // disk ends the wait as well, since it is reported with -1.
        told.clear();
        while (told.empty())
            StepSeconds(0.25);
        EXPECT_EQ(TakeTold()[0], "over " + std::to_string(drop.prizeId)) << drop.ToString();
        EXPECT_FLOAT_EQ(board->FallTime(), drop.duration);
    }
}

TEST_F(BoardSimulatorTest, EachPrizeHasAFallFromEachPosition) {
    for (int32_t from = 0; from < board->DropCount(); ++from) {
        for (int32_t prize = 0; prize < 5; ++prize) {
            std::set<int32_t> slots;
            // The falls are drawn at random, so many draws are needed to meet both slots of a
            // prize.
            for (int i = 0; i < 40; ++i) {
                const auto drop = drops->GetDrop(from, prize);
                ASSERT_TRUE(drop) << from << " to " << prize;
                EXPECT_EQ(drop->originId, from);
                slots.insert(drop->prizeId);
            }
            std::set<int32_t> expected;
            // The prizes lie mirrored over the slots 0 to 8, and a fall reaches at most four slots
            // to either side. From 0, prize 3 has the slots 3 and 5, but 5 is too far away; prize
            // 4 has slot 4 alone.
            for (const int32_t slot : {prize, 8 - prize}) {
                if (std::abs(slot - from) <= 4)
                    expected.insert(slot);
            }
            EXPECT_EQ(slots, expected) << from << " to " << prize;
        }
    }
}

// The board has one peg over two slots.
TEST_F(ContentTest, BakingFindsFallsForEachSlotWithinReach) {
    // The two slots meet at x = 0, right below the peg and the single place of release, so the
    // sideways speed decides between them.
    Write("Board", R"({"type": "Template", "object": {
        "components": {"Pegfall.BoardSimulator": {"disk": "Disk", "startSlot": 0, "dropOrigins": ["Origin"],
                                          "prizeColliders": ["Left", "Right"], "dropSet": "Drops"}},
        "children": [{"name": "Origin"},
            {"name": "Disk", "components": {"Body2D": {}, "CircleCollider2D": {}}},
            {"name": "Peg", "position": [0, -2, 0], "components": {"CircleCollider2D": {}}},
            {"name": "Left", "position": [-10, -4, 0], "components": {"BoxCollider2D": {"size": [20, 1]}}},
            {"name": "Right", "position": [10, -4, 0], "components": {"BoxCollider2D": {"size": [20, 1]}}}]
    }})");
    auto *drops =
        Load<DropSet>("Drops", R"({"type": "DropSet", "simulatorTemplate": "Board", "requiredDropsPerPrize": 2})");
    bool isBaked = false;
    drops->Bake([&] { isBaked = true; });
    // The limit lets a bake that does not finish fail at the check below instead of running on
    // forever.
    for (int frame = 0; frame < 600 && !isBaked; ++frame)
        Step();
    ASSERT_TRUE(isBaked);
    // Baking must leave time running at its normal speed.
    EXPECT_EQ(FrameTime::Scale(), 1);
    std::vector<int32_t> slots;
    for (const DropSet::Drop &drop : drops->Drops()) {
        slots.push_back(drop.prizeId);
        EXPECT_EQ(drop.initialXVelocity > 0, drop.prizeId == 1);
    }
    EXPECT_THAT(slots, ElementsAre(0, 0, 1, 1));
}

TEST_F(BoardSimulatorTest, TheDiskReportsChangesOnly) {
    auto *disk = board->DiskTransform()->GetComponent<PegfallDisk>();
    std::string met;
    disk->onDiskCollision.Add([&](const Contact2D &contact) { met += contact.other->Name()[0]; });
    disk->onDiskTrigger.Add([&](Collider2D &other) { met += other.Name()[0]; });
    auto *peg = SceneObject::New("peg")->AddComponent<CircleCollider2D>();
    auto *cup = SceneObject::New("cup")->AddComponent<CircleCollider2D>();
    // The second peg in a row is not reported, which gives "pcp". Collisions and triggers share
    // the memory of what was met last, so the trigger by the peg is left out too and only the cup
    // adds its "c".
    for (Collider2D *collider : {peg, peg, cup, peg})
        disk->OnCollisionEnter({.other = collider});
    disk->OnTriggerEnter(*peg);
    disk->OnTriggerEnter(*cup);
    EXPECT_EQ(met, "pcpc");
}

}
}
