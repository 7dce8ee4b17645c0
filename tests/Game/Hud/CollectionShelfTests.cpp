/*
 * Tests the shelf of event badges inside a level: how it pauses the game, survives a refresh of
 * the view and lays out its badges. A badge manager made for the tests replaces the shelf's own
 * through SetField, so the number of badges is known and each generation is counted. The
 * replacement counts only once the view has been refreshed, which is why the fixture does both
 * before any test starts.
 */
#include "Game/GameFixture.h"
#include "Game/Hud/InLevelCollectionShelf.h"
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/SetField.h"

namespace Tarrowby {

// A badge that is always shown on the shelf.
struct ShelfBadge : AbstractProgressBadge {
    static void Describe(TypeDescription<ShelfBadge> type) { type.Base<AbstractProgressBadge>(); }
    const Norvex::ModelKind &ModelType() const override { return kind; }
    void Initialize(Norvex::IComponentHolder &, int32_t) override {}
    bool CanShow(Norvex::IComponentHolder &, int32_t) override { return true; }

    // ModelType hands out a reference to this, so it has to live as long as the badge.
    Norvex::ModelKind kind;
};
DESCRIBED_TYPE(ShelfBadge, "Tests.ShelfBadge")

struct GivenShelfBadges : EventProgressBadgeManager {
    static void Describe(TypeDescription<GivenShelfBadges> type) { type.Base<EventProgressBadgeManager>(); }
    bool HasBadgesToShow(int32_t) override { return true; }
    Badges GenerateBadges(Transform &container, int32_t) override {
        ++generations;
        Badges badges;
        for (int32_t i = 0; i < count; ++i) {
            SceneObject *badge = SceneObject::New("Badge");
            // Badges hang under the container they are given, so the tests can reach them as
            // children of the grid.
            badge->GetTransform()->SetParent(&container, false);
            badges.push_back(badge->AddComponent<ShelfBadge>());
        }
        return badges;
    }
    int32_t count = 7;
    int32_t generations = 0;
};
DESCRIBED_TYPE(GivenShelfBadges, "Tests.GivenShelfBadges")

namespace {

struct CollectionShelfTest : GameTest {
    CollectionShelfTest() {
        // This has to come before Play, which reloads the map and starts the level unlocked at
        // that moment.
        Player().SetUnlockedLevel(14);
        Play();
        EXPECT_FALSE(Shelf().IsActiveAndEnabled());
        SetField(&Shelf(), "badgeManager", ToValue(badges.get()));
        Norvex::ServiceRef<Norvex::IUserInterfaceService>()->CurrentRootCanvasView()->RefreshView();
        Step();
    }
    InLevelCollectionShelf &Shelf() {
        return *Norvex::ServiceRef<Norvex::IUserInterfaceService>()->ComponentRegistry().Get<InLevelCollectionShelf>(
            Screen::Orientation(), UIComponentRegistryKey::InLevelCollectionShelf);
    }
    bool IsPaused() { return Flow().StateAnimator().GetBool(GameControllerState::PAUSED); }

    const Owned<GivenShelfBadges> badges = CreateAsset<GivenShelfBadges>();
};

TEST_F(CollectionShelfTest, ItPausesTheGameUntilItIsClosedOrTheBoardMoves) {
    EXPECT_TRUE(Shelf().CanToggle());
    for (const bool byBoard : {false, true}) {
        Shelf().Toggle();
        Step(60);
        EXPECT_TRUE(Shelf().IsInAnimState("Popup_Enter") && IsPaused());
        if (byBoard)
            Board().Resolve("test");
        else
            Shelf().Toggle();
        Step(90);
        EXPECT_TRUE(Shelf().IsInAnimState("Default")) << byBoard;
        EXPECT_FALSE(IsPaused());
    }
    // The shelf was opened twice but made its badges once, so reopening reuses them.
    EXPECT_EQ(badges->generations, 1);
}

TEST_F(CollectionShelfTest, ATurnedScreenDoesNotLockItShut) {
    Shelf().Toggle();
    Step(60);
    // The refresh comes while the shelf is open, and the game must run again after it. The next
    // Toggle then has to open the shelf; if it still counted as open, that call would close it.
    Norvex::ServiceRef<Norvex::IUserInterfaceService>()->CurrentRootCanvasView()->RefreshView();
    Step(2);
    EXPECT_FALSE(IsPaused());
    Shelf().Toggle();
    Step(60);
    EXPECT_TRUE(IsPaused());
}

TEST_F(CollectionShelfTest, MoreBadgesThanPlannedGetSmaller) {
    GridLayoutGroup &grid = *Shelf().GetComponentInChildren<GridLayoutGroup>(true);
    const Vector2 cell = grid.CellSize();
    ASSERT_EQ(grid.ConstraintCount(), 3);
    Shelf().Toggle();
    // Seven badges raise the count from 3 to 4, and the cells shrink by 3 / 4 = 0.75. Four small
    // cells take the space of three full ones, and the badges are scaled alike to fit them.
    EXPECT_EQ(grid.ConstraintCount(), 4);
    EXPECT_EQ(grid.CellSize(), cell * 0.75f);
    EXPECT_EQ(grid.GetTransform()->Child(0)->LocalScale(), Vector3::One * 0.75f);

    // This leaves five of the seven badges active. The layout is worked out on opening, so the
    // shelf is closed and opened again before the count is back at 3.
    for (int32_t i = 0; i < 2; ++i)
        grid.GetTransform()->Child(i)->Host()->SetActive(false);
    Step(60);
    Shelf().Toggle();
    Step(60);
    Shelf().Toggle();
    EXPECT_EQ(grid.ConstraintCount(), 3);
    EXPECT_EQ(grid.CellSize(), cell);
}

}
}
