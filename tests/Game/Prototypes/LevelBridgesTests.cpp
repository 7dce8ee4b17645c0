/*
 * Tests small parts that connect levels and blocks to their views: hiding and restoring the
 * renderers of a level, switching a block's view after each hit, and reporting a missing colour
 * effect. The objects are created in the test and wired by hand, without the game. Results are
 * read from the renderers, from the names of objects in the scene and from the reported errors.
 */
#include "Game/Prototypes/BlockViewParts.h"
#include "Game/Prototypes/BoardEffects.h"
#include "Game/Prototypes/BoardFitters.h"
#include "Game/Prototypes/GamePlayer.h"

#include "Engine/EngineFixture.h"
#include "Foundation/SetField.h"
#include "Game/Levels/LevelView.h"
#include "SecondEngine/BoardFromText.h"

namespace Tarrowby {

namespace {

struct PrototypeViewsTest : Norvex::EngineTest, PuzzleGame::TestBoard {};

}

TEST_F(PrototypeViewsTest, TheIdleBoardComesBackAsItWas) {
    SceneObject *root = SceneObject::New("Level");
    root->SetActive(false); // There is no game for it to join.
    auto *level = root->AddComponent<LevelView>();
    const auto add = [&](const char *name, bool isEnabled) {
        auto *renderer = SceneObject::New(name, level->GetTransform())->AddComponent<SpriteRenderer>();
        renderer->SetEnabled(isEnabled);
        return renderer;
    };
    // One renderer is disabled from the start, to tell restoring the earlier state from enabling
    // everything.
    const auto *shown = add("Shown", true), *hidden = add("Hidden", false);
    const auto *mask = SceneObject::New("Mask", level->GetTransform())->AddComponent<SpriteMask>();
    LevelManagerBridge bridge;
    bridge.HideAll();
    EXPECT_TRUE(shown->IsEnabled()) << "It knows no level yet";
    bridge.SetLevelView(level);
    bridge.HideAll();
    EXPECT_FALSE(shown->IsEnabled());
    // HideAll leaves sprite masks alone.
    EXPECT_TRUE(mask->IsEnabled());
    bridge.EnableRenderers();
    // Only what HideAll has switched off comes back, so the renderer that was disabled before
    // stays disabled.
    EXPECT_TRUE(shown->IsEnabled());
    EXPECT_FALSE(hidden->IsEnabled());
}

// The entries are used from last to first. With 3 hit points the first hit shows Two for the 2
// that are left, the second shows One, and the third leaves neither.
TEST_F(PrototypeViewsTest, EachHitLeavesTheViewForWhatIsLeft) {
    auto *switcher =
        SceneObject::New("Hits", SceneObject::New("Block", SceneObject::New("Board")->GetTransform())->GetTransform())
            ->AddComponent<BreakViewSwitcher>();
    std::vector<BreakViewSwitcher::BreakViewEntry> entries;
    for (const char *name : {"One", "Two"})
        entries.push_back({SceneObject::New(name)->AddComponent<Norvex::View>(), 1});
    Set(*switcher, "breakViews", entries);
    Set(*switcher, "hitPointsTrait", Ref<PuzzleGame::Trait>(&Trait("hitPoints")));
    Load({"R"});
    const PuzzleGame::Block block = At(0, 0);
    // The trait is set before InitialSetup, so that the switcher starts from 3 hit points.
    block.SetTrait(&Trait("hitPoints"), 3);
    switcher->InitialSetup(block);
    const auto isThere = [](const char *name) { return SceneObject::Find(name) != nullptr; };
    switcher->Next();
    EXPECT_TRUE(isThere("Two(Clone)"));
    switcher->Next();
    // The replaced view is looked for only after a step, which gives its removal time to take
    // effect.
    Step();
    EXPECT_TRUE(isThere("One(Clone)"));
    EXPECT_FALSE(isThere("Two(Clone)"));
    switcher->Next();
    Step();
    EXPECT_FALSE(isThere("One(Clone)"));
}

TEST_F(PrototypeViewsTest, AColourWithoutAnEffectIsTold) {
    const auto effect = CreateAsset<ColorEffect>("Colours");
    EXPECT_FALSE(effect->GetEffectView(3));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre("No valid Effect View could be created from index 3!"));
}

}
