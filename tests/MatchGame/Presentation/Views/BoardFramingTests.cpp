/*
 * Checks where board views, masks, liquid, pictures and cameras end up, and when. The tests
 * present a board through the base fixture, build the component in question and, where something
 * moves, step the clock to just before and just after the expected moment. Boards are exchanged
 * through Select, which shares the flag `isOver` with the tests: the call clears it and the
 * selector's callback sets it, at once or during later steps.
 */
#include "MatchGame/Commands/MoveCommands.h"
#include "MatchGame/Presentation/Views/BoardFraming.h"
#include "MatchGame/Presentation/Views/BoardMask.h"
#include "MatchGame/Presentation/Views/TileViews.h"
#include "MatchGame/PresentedBoard.h"

#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"

namespace MatchGame {

namespace {

struct BoardFramingTest : PresentedBoardTest {
    template <typename T>
    T *Make(const std::string &name, const std::string &object) {
        const Hostside::Template *made = Load<Template>(name, R"({"type": "Template", "object": )" + object + "}");
        return Instantiate(made->Root())->template GetComponent<T>();
    }
    // Returns whether the view was in place at once.
    bool Select(BoardViewSelector &selector, BoardView &view) {
        // Cleared first, since the callback may run inside the call. If it runs later, tests read
        // the field again after stepping.
        isOver = false;
        selector.Select(view, *boards, [this] { isOver = true; }, true);
        return isOver;
    }

    Transform *boards = SceneObject::New("Boards")->GetTransform();
    bool isOver = false;
};

TEST_F(BoardFramingTest, LiquidRisesWhereItMayBe) {
    UseHandler("MoveLiquid");
    Start({"RG", "GR", "RG"});
    test.simulator->Board().GetTileModel({1, 0}).noLiquid = true;
    auto *prototype = Make<LiquidView>("Liquid", R"({
        "components": {"LiquidView": {"spriteMask": "Shape", "spriteRenderer": "Surface", "unitsPerSecond": 2}},
        "children": [{"name": "Shape", "components": {"SpriteMask": {}}},
                     {"name": "Surface", "components": {"SpriteRenderer": {}}}]})");
    // Set before the controller is fetched: the view found below the board afterwards is made from
    // this prototype.
    board->View().liquidViewPrototype = prototype;

    auto &liquid = board->Part<LiquidController>();
    // `true` includes inactive objects, which is needed because the liquid is hidden until Show.
    const auto *view = board->View().GetComponentInChildren<LiquidView>(true);
    const auto height = [&] { return view->GetTransform()->LocalPosition().y; };
    EXPECT_FALSE(view->Host()->IsActiveInHierarchy());
    liquid.Show(1, 5, false);
    EXPECT_EQ(height(), 1);
    const SpriteMask &shape = *view->spriteMask;
    EXPECT_EQ(shape.Back().order, 5);
    EXPECT_EQ(shape.Front().order, 6);
    EXPECT_EQ(shape.GetTransform()->Position().XY(), Vector2(-15.5f, -15.5f));
    EXPECT_EQ(shape.Sprite()->Area(), Rect(0, 0, 32, 33));

    // The liquid moves three rows at two rows per second, and then at three times that speed.
    for (const auto &[level, scale, seconds] : {std::tuple(4.0f, 1.0f, 1.5f), {1.0f, 3.0f, 0.5f}}) {
        Queue &queue = Written();
        queue.Enqueue<MoveLiquid>(InSeries, level, 0u, scale);
        bool isOver = false;
        board->Commands().Resolve(queue, [&] { isOver = true; });
        // Stops 0.05 s short of the end, and the next step goes 0.05 s beyond it: 3 / 2 = 1.5 s
        // for the first move, 3 / 6 = 0.5 s for the second.
        StepSeconds(seconds - 0.05f);
        EXPECT_FALSE(isOver);
        StepSeconds(0.1f);
        EXPECT_TRUE(isOver);
        EXPECT_EQ(height(), level);
    }
    liquid.Hide();
    EXPECT_FALSE(view->Host()->IsActiveInHierarchy());
}

TEST_F(BoardFramingTest, AMaskHasATexelForEachCell) {
    Start({"RG", "GR"});
    const auto filter = [](const TileModel &tile) { return tile.gridKey != Vector2Int(1, 0); };
    const BoardViewMask mask(&board->Board(), board->View(), {.filter = filter});
    const BoardViewMask inverse(&board->Board(), board->View(), {.filter = filter, .border = 1, .isInverse = true});
    for (const Vector2Int cell : GridCells({2, 2})) {
        EXPECT_EQ(mask.Get(cell), cell != Vector2Int(1, 0));
        // The border of 1 shifts the cells by one, so that cell (1, 0) is texel (2, 1) of 4 by 4.
        // The inverse mask is set there, as the filter rejects that tile.
        EXPECT_EQ(inverse.Get(cell + Vector2Int::One), cell == Vector2Int(1, 0));
    }
    // A corner of the border: an inverse mask is set outside the board, too.
    EXPECT_TRUE(inverse.Get({0, 3}));
    const BoardViewMask area(nullptr, board->View(), {.gridSize = Vector2Int(3, 1), .border = 1});
    // Without a board, the given size decides: the three cells are the texels 1 to 3 in x, and x =
    // 4 lies in the unset border.
    EXPECT_TRUE(area.Get({3, 1}));
    EXPECT_FALSE(area.Get({4, 1}));
}

TEST_F(BoardFramingTest, TheNextBoardSlidesIntoTheMiddle) {
    Start({"RGB"});
    auto *selector = Make<BoardViewSelector>(
        "Slide", R"({"components": {"PlaneTweenBoardViewSelector": {"tween": {"duration": 1}}}})");
    BoardView &first = board->View();
    BoardView &second = BoardView::Create(nullptr, {1, 3, 1}, boards);
    first.GetTransform()->SetParent(boards);
    second.PlaceAt({5, 0});
    EXPECT_TRUE(Select(*selector, first)) << "Nothing has to move for the first one";
    EXPECT_EQ(first.WorldCenterPosition().XY(), Vector2::Zero);
    Select(*selector, second);
    // The tween takes 1 s, so this is its middle, and the next step ends at 1.1 s, past its end.
    StepSeconds(0.5);
    EXPECT_FALSE(isOver);
    StepSeconds(0.6);
    EXPECT_TRUE(isOver);
    EXPECT_EQ(second.WorldCenterPosition().XY(), Vector2::Zero);
    EXPECT_FALSE(first.Host()->IsActiveSelf());
}

TEST_F(BoardFramingTest, BoardsTakeEachOthersPlace) {
    Start({"RGB"});
    Write("Turn", R"({"type": "AnimationClip", "length": 0.7})");
    Write("Exchange", R"({"type": "AnimatorController", "parameters": {"SelectBoard": "trigger"},
        "states": [{"name": "Idle", "to": {"Turn": "SelectBoard"}}, {"name": "Turn", "clip": "Turn",
            "to": {"Idle": "end"}, "behaviours": [{"type": "Norvex.StateExitBehavior"}]}]})");
    auto *selector = Make<BoardViewSelector>("Selector", R"({
        "components": {"Animator": {"controller": "Exchange"},
                       "AnimatorBoardViewSelector": {"animator": ".", "priorBoardParent": "Aside"}},
        "children": [{"name": "Aside", "position": [9, 0, 0]}]})");
    BoardView &first = board->View();
    BoardView &second = BoardView::Create(nullptr, {1, 3, 1}, boards);
    EXPECT_TRUE(Select(*selector, first));
    const BoardView *prior = &first;
    // Some time after each switch, the animator is disabled. The switch back to `first` begins before that, and mustn't
    // be cut short.
    for (BoardView *next : {&second, &first}) {
        EXPECT_FALSE(Select(*selector, *next));
        // The turn lasts 0.7 s: after 0.6 s the prior board still stands at its parent's place,
        // (9, 0), and after 0.9 s it is switched off.
        Step(6, TimeSpan::FromSeconds(0.1));
        EXPECT_FALSE(isOver);
        EXPECT_EQ(prior->WorldCenterPosition().XY(), Vector2(9, 0));
        Step(3, TimeSpan::FromSeconds(0.1));
        EXPECT_TRUE(isOver);
        EXPECT_EQ(next->WorldCenterPosition().XY(), Vector2::Zero);
        EXPECT_FALSE(prior->Host()->IsActiveSelf());
        prior = next;
    }
    // No switch follows this time, so the delay runs out and the animator is disabled.
    Step(6, TimeSpan::FromSeconds(0.1));
    EXPECT_FALSE(selector->GetComponent<Animator>()->IsEnabled());
}

TEST_F(BoardFramingTest, PictureAndCameraAreFittedToTheOutline) {
    Start({"R"});
    const Owned<Texture2D> texture = Texture2D::Create(1, 1);
    // One pixel at one pixel per unit, with the pivot in the middle, gives a square of side 1. The
    // sprite is declared after the texture it uses and so is destroyed before it.
    const Owned<Sprite> unit = Sprite::Create(texture.get(), {0, 0, 1, 1}, {0.5f, 0.5f}, 1);
    const auto addSquare = [&](SceneObject *object) {
        object->AddComponent<SpriteRenderer>()->SetSprite(unit.get());
        return object;
    };
    for (const Vector2 place : {Vector2(-4, -5), Vector2(4, 5)}) {
        SceneObject *border = addSquare(SceneObject::New("Border", board->View().GetTransform()));
        border->AddComponent<BorderView>();
        border->GetTransform()->SetLocalPosition(place);
    }
    auto *constraint = Make<SpriteBoardViewConstraint>("Fit", R"({
        "components": {"SpriteBoardViewConstraint": {"spriteRenderer": "."}, "SpriteRenderer": {}}})");
    constraint->GetComponent<SpriteRenderer>()->SetSprite(unit.get());
    constraint->boardView = &board->View();
    Step(2);
    // The squares reach half a unit beyond their centres, so the outline is 9 wide and 11 high.
    // The larger of the two becomes the scale in both directions.
    EXPECT_EQ(constraint->GetTransform()->LocalScale(), Vector3(11, 11, 1));

    auto *follower = Make<CameraBoardViewConstraint>("Follow", R"({
        "components": {"CameraBoardViewConstraint": {"constraintCam": "."}, "Camera": {"orthographic": true}}})");
    follower->boardView = &board->View();
    board->View().SetLocalPosition({3, 0, 0});
    auto *camera = follower->GetComponent<Camera>();
    for (const auto &[aspect, size] : {std::pair(1.0f, 5.5f), {0.5f, 9.0f}}) {
        camera->SetAspect(aspect);
        Step(2);
        // The orthographic size is half the visible height. At aspect 1 the height decides, 11 / 2
        // = 5.5; at 0.5 the width does, 9 / 2 / 0.5 = 9.
        EXPECT_EQ(camera->OrthographicSize(), size);
        EXPECT_EQ(camera->GetTransform()->Position().XY(), Vector2(3, 0));
    }
}

}

}
