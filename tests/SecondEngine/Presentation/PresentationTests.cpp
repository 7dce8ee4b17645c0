#include "SecondEngine/TestBoard.h"

#include "SecondEngine/Presentation/BoardController.h"
#include "SecondEngine/Presentation/ViewParts.h"

namespace PuzzleGame {

namespace {

// Every pastry has a view.
struct ViewsTest : BoardTest {
    ViewsTest() {
        AddFalling();
        simulator.onBlockAdded.Action.Add([this](const Block &block) {
            if (isLoaded && !board.ControllerOf(block))
                board.SpawnBlock(block);
        });
        SceneObject *models = SceneObject::New("Models");
        models->SetActive(false);
        Ref<BlockController> view = SceneObject::New("Pastry", models->GetTransform())->AddComponent<BlockController>();
        auto &prototype = Make<SingleBlockPrototype>("Pastry");
        *static_cast<Ref<BlockDefinition> *>(Instance::Of(prototype).Find("blockDefinition").address) = &pastry;
        *static_cast<Ref<BlockController> *>(Instance::Of(prototype).Find("template").address) = view;
        Set(board, "boardSimulator", Ref<BoardSimulator>(&simulator));
        Set(board, "viewParent", Ref<Transform>(SceneObject::New("Views")->GetTransform()));
        Set(board, "blockControllerPrototypes", std::vector<Ref<BlockPrototype>>{&prototype});
    }

    void Show(std::vector<std::string> rows) {
        isLoaded = false;
        TestBoard::Load(std::move(rows));
        board.Load(*state);
        isLoaded = true;
    }
    size_t ChildCount() const { return board.ViewParent()->Children().size(); }

    Reference::BoardController &board =
        *SceneObject::New("BoardController")->AddComponent<Reference::BoardController>();
    bool isLoaded = false;
};

}

TEST_F(ViewsTest, EachBlockHasOneViewThatFollowsIt) {
    Set(board, "blockSmoothTime", 0.05f);
    for (int load = 0; load < 2; ++load) {
        Show({"RG", "..", "#."});
        EXPECT_EQ(board.ActiveBlockControllers().size(), 2u) << "walls have no view";
    }
    EXPECT_EQ(ChildCount(), 2u) << "views are used again";

    const Block red = At(0, 2);
    BlockController *view = board.TryGetBlockController(red);
    ASSERT_TRUE(view);
    Settle();
    EXPECT_EQ(red.Cell(), Vector3Int(0, 1, 0));
    Step(60);
    EXPECT_EQ(view->GetTransform()->LocalPosition(), Vector3(0.5f, 1.5f, 0.5f));

    // It breaks for a while, and then its view is free for the next one.
    simulator.RemoveBlock(red);
    red.Break(MsToSec(100));
    Step(3);
    EXPECT_TRUE(view->Host()->IsActiveSelf());
    Step(10);
    EXPECT_FALSE(view->Host()->IsActiveSelf());
    red.SetPosition({});
    const Block next = pastry.CreateBlock({0, 2, 0});
    simulator.AddBlock(next);
    EXPECT_EQ(board.ControllerOf(next), view);
}

TEST_F(BoardTest, ChainsBendByTheWaysOfTheirLinks) {
    using Key = Directions::Key;
    auto &link = *SceneObject::New("Link")->AddComponent<ChainedBlockController>();
    for (int32_t i = 0; i < 4; ++i)
        Set(link, "corner" + std::to_string(i + 1) + "Index", i + 1);
    EXPECT_EQ(link.BodyIndex(Key::N, Key::E), 3);
    EXPECT_EQ(link.BodyIndex(Key::S, Key::W), 1);
    EXPECT_EQ(link.BodyIndex(Key::E, Key::E), 0);
    EXPECT_EQ(link.BodyRotation(Key::E, Key::E), 90);
    EXPECT_EQ(link.BodyRotation(Key::N, Key::N), 0);
    EXPECT_EQ(link.EndRotation(Key::W), 270);
}

}
