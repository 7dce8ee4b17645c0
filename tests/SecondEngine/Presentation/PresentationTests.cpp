/*
 * Checks how the board's views follow the simulation and how gestures on the screen become input
 * for it. The fixture joins a board controller to the simulator through a hand-made view template,
 * and its loading method first fills the simulated board from text and then lets the controller
 * show that state. Blocks that come later get their views from a listener. Frames and simulation
 * ticks are advanced separately, so the tests can tell what belongs to which. The last test needs
 * no board and looks only at the pictures and angles of chain links.
 */
#include "SecondEngine/TestBoard.h"

#include "Hostside/Window/Input.h"
#include "SecondEngine/Presentation/BoardController.h"
#include "SecondEngine/Presentation/InputDetectors.h"
#include "SecondEngine/Presentation/ViewParts.h"

namespace PuzzleGame {

namespace {

// A board on which each pastry, but no wall, is shown by a view.
struct ViewsTest : BoardTest {
    ViewsTest() {
        AddFalling();
        // Blocks that arrive while Show loads a board are left alone, because board.Load makes
        // their views afterwards. The second condition keeps a block from getting two views.
        simulator.onBlockAdded.Action.Add([this](const Block &block) {
            if (isLoaded && !board.ControllerOf(block))
                board.SpawnBlock(block);
        });
        SceneObject *models = SceneObject::New("Models");
        // Views are made from the template below this object. As its parent is inactive, the
        // template itself isn't active in the scene.
        models->SetActive(false);
        Ref<BlockController> view = SceneObject::New("Pastry", models->GetTransform())->AddComponent<BlockController>();
        SceneObject *body = SceneObject::New("Body", view->GetTransform());
        SceneObject::New("Picture", body->GetTransform());
        Set(*view, "view", Ref<SceneObject>(body));
        // The two fields are written at their reflected addresses, so each cast must name exactly
        // the type with which the field is declared.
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
    // The second load must take over the two views of the first. If it made new ones, the parent
    // would have four children.
    for (int load = 0; load < 2; ++load) {
        Show({"RG", "..", "#."});
        EXPECT_EQ(board.ActiveBlockControllers().size(), 2u) << "walls have no view";
    }
    EXPECT_EQ(ChildCount(), 2u) << "views are used again";

    // The first text is the top row, so the red block starts at y = 2 and falls one cell, onto the
    // wall at y = 0. Its view ends at the middle of cell (0, 1), which is (0.5, 1.5).
    const Block red = At(0, 2);
    BlockController *view = board.TryGetBlockController(red);
    ASSERT_TRUE(view);
    Settle();
    EXPECT_EQ(red.Cell(), Vector3Int(0, 1, 0));
    Step(60);
    EXPECT_EQ(view->GetTransform()->LocalPosition(), Vector3(0.5f, 1.5f, 0.5f));

    // A clip may change the view's scale. Once the block has broken, the next block gets the view at its original
    // scale.
    Transform *picture = view->GetTransform()->Children().front()->Children().front();
    picture->SetLocalScale(Vector3::One * 1.26f);
    // The block leaves the simulation at once, but its view has to stay for the 100 ms of
    // breaking: it is still active after three steps and no longer after thirteen.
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
    EXPECT_EQ(picture->LocalScale(), Vector3::One);
}

TEST_F(ViewsTest, GesturesAreToldInTheNextTick) {
    auto &drags = Add<BlockDragDetector>();
    auto &taps = Add<BlockTapDetector>();
    std::vector<DualVector3Int> dragged;
    std::vector<Vector3Int> tapped;
    drags.onDetected.Action.Add([&](const DualVector3Int &drag) { dragged.push_back(drag); });
    taps.onDetected.Action.Add([&](const Vector3Int &cell) { tapped.push_back(cell); });
    Show({"RG", "BR"});
    At(0, 0).SetTrait(&Trait("tappable"), 1);
    for (BlockController *view : board.ActiveBlockControllers())
        view->Host()->AddComponent<BoxCollider>();
    auto *camera = SceneObject::New("Camera")->AddComponent<Camera>();
    camera->Host()->SetTag("MainCamera");
    camera->GetTransform()->SetPosition({0, 0, -10});
    camera->SetOrthographic(true);
    const Vector2 start = camera->WorldToScreenPoint({0.5f, 0.5f, 0}).XY();
    // Press and release fall into different frames. No tick is run here, so whatever the detectors
    // have found has to wait.
    const auto touch = [&](const Vector2 &way) {
        Input::PostTouch(TouchPhase::Began, start);
        Step();
        Input::PostTouch(TouchPhase::Ended, start + way);
        Step(2);
    };
    // Ways are in pixels. The longer axis decides, and a tie goes to the vertical one: (30, 30)
    // leads up, (31, 30) to the right. A target outside the board, such as (-1, 0), is told as
    // well.
    const struct {
        Vector2 way;
        Vector3Int target;
    } cases[] = {{{30, 30}, {0, 1, 0}}, {{31, 30}, {1, 0, 0}}, {{-20, 0}, {-1, 0, 0}}, {{0, -25}, {0, -1, 0}}};
    for (const auto &[way, target] : cases) {
        touch(way);
        EXPECT_TRUE(dragged.empty()) << "the simulation stands";
        Tick(2);
        EXPECT_EQ(std::exchange(dragged, {}), (std::vector<DualVector3Int>{{{0, 0, 0}, target}}));
    }
    EXPECT_TRUE(tapped.empty()) << "who has dragged hasn't tapped";
    // Just short of the 20 pixels that made a drag above, so this touch is a tap.
    touch({19.9f, 0});
    Tick(2);
    EXPECT_TRUE(dragged.empty());
    EXPECT_EQ(tapped, std::vector<Vector3Int>{Vector3Int(0, 0, 0)});
}

TEST_F(BoardTest, ChainsBendByTheWaysOfTheirLinks) {
    using Key = Directions::Key;
    // Each corner gets an index of its own, 1 to 4, so the result tells which corner was chosen. A
    // straight link gives 0. Angles grow clockwise from north: east is 90 and west 270.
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
