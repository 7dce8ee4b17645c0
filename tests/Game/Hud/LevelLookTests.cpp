/*
 * Checks how a level looks: the colour of the veil behind it, the background an event brings, the
 * event slots of the layout that is seen, and the themed pictures of blocks. Fakes are bound in
 * the service container in place of the real event and theme services. In the tests of the level
 * canvas this happens after Play, so ShowView or a similar call has to make the canvas ask again.
 * Expected colours and pictures are loaded from the same assets the game uses.
 */
#include "Game/EventKit/FakeEvents.h"
#include "Game/EventKit/Level/IEventLevelCanvasBgUiSkinComponent.h"
#include "Game/EventKit/SlotFiller.h"
#include "Game/GameFixture.h"
#include "Game/Hud/LevelCanvasView.h"
#include "Game/Hud/Skins/LevelBackground.h"
#include "Game/Themes/BlockThemeBinders.h"
#include "Game/Themes/IThemeService.h"
#include "Game/Themes/LevelThemeData.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Utilities/Priority.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {
namespace {

using Norvex::Services;

struct LevelLookTest : GameTest {
    template <typename T>
    Ref<T> Asset(const char *name) {
        return Services::Asset()->LoadSync<T>(WeakReference(name));
    }
    // The view is looked up anew on each call, so no reference outlives the level it belongs to.
    // There has to be a running level, as front() of an empty list is undefined.
    LevelCanvasView &Hud() { return *Stage::Current().FindComponents<LevelCanvasView>().front(); }
    // The child is found by its path below the canvas, and a world without a veil of that name
    // would give nothing to dereference.
    Transform &Veil(const std::string &world) { return *Hud().GetTransform()->Find("Background/" + world); }
};

TEST_F(LevelLookTest, TheVeilOfTheWorldHasTheColourOfEachNewLevel) {
    // The first pair fixes the type of the list, which lets the second be written as plain braces.
    // The two levels differ in their skin, so a veil that kept the colour of level 20 would fail
    // at level 21.
    for (const auto &[level, skin] : {std::pair(20, "hud/skins/Extreme"), {21, "hud/skins/Normal"}}) {
        Player().SetUnlockedLevel(level);
        Play();
        EXPECT_EQ(Veil("Islands").GetComponent<Image>()->Color(),
                  Asset<UIDifficultyColorOptions>(skin)->TryGetColor(UIDifficultyColorOptions::ColorUI::LevelBg));
        // Both veils exist at once and the alpha decides which is seen: 1 for the world of the
        // level, 0 for the other.
        EXPECT_EQ(Veil("Islands").GetComponent<CanvasGroup>()->Alpha(), 1);
        EXPECT_EQ(Veil("Walk").GetComponent<CanvasGroup>()->Alpha(), 0);
        // Without leaving, the next pass would call Play inside a running level.
        Leave();
    }
}

TEST_F(LevelLookTest, TheActiveEventThatComesFirstBringsTheBackgroundOnce) {
    struct Event : FakeEventModel, IEventLevelCanvasBgUiSkinComponent, Norvex::IPriority {
        // The path is built from the id, so the event that was chosen can be told by the name of
        // its background.
        std::optional<WeakReference> TryGetLevelCanvasBgSceneObjectWeakRef() const override {
            return WeakReference("ui/kit/effects/" + theId);
        }
        // Each of these gives the fake a field with the prefix "the", such as thePriority, which
        // the test sets.
        FAKE_PROPERTY(int32_t, Priority)
        FAKE_PROPERTY(int32_t, MapBadgePriority)
        FAKE_PROPERTY(int32_t, PopupPriority)
        FAKE_PROPERTY(int32_t, WelcomeScreenPriority)
    };
    Play();
    const auto events = std::make_shared<FakeEventModelManager>();
    // The lower number comes first, so Rays with 2 wins over Shine with 5, although Shine was
    // added earlier. Spinner is not active and must not be chosen.
    events->Add<Event>("Shine").thePriority = 5;
    events->Add<Event>("Rays").thePriority = 2;
    events->Add<Event>("Spinner").theIsActive = false;
    Services::Container().BindInstance<Norvex::IEventModelManager>(events);
    // Showing the view a second time must not put another background beside the first, so the
    // count stays at 1.
    for (int shown = 0; shown < 2; ++shown) {
        Hud().ShowView();
        Step(5);
        ASSERT_EQ(Veil("Islands").ChildCount(), 1);
        // The suffix marks an instance made from the asset Rays.
        EXPECT_EQ(Veil("Islands").Child(0)->Name(), "Rays(Clone)");
    }
    Hud().HideView();
    Step();
    EXPECT_EQ(Veil("Islands").ChildCount(), 0);
}

TEST_F(LevelLookTest, AnEventFillsTheSlotsOfTheLayoutThatIsSeen) {
    Play();
    Step(60); // Timers wait until the chef has come in.
    StartEventThatFillsEverySlot();
    // Each size is wide or high enough to choose one layout, and the name in the pair is that of
    // the canvas expected to hold the filled slots.
    for (const auto &[layout, size] : {std::pair("Portrait", Vector2Int(1080, 1920)), {"Landscape", {1920, 1080}}}) {
        Screen::SetSize(size);
        Step(2);
        // The refresh comes after the turn of the screen, so that the slots are filled for the new
        // layout.
        Hud().RefreshView();
        Step(5);
        std::vector<std::string> filled;
        // A slot counts as filled when it has at least one active object, and it is noted under
        // the name of the canvas that holds it.
        for (const auto *slot : Hud().GetComponentsInChildren<ModelBindableObjectManager>()) {
            if (slot->ActiveObjectCount() > 0)
                filled.push_back(slot->GetComponentInParent<Norvex::CanvasView>()->Name());
        }
        // Two slots are expected, both in the layout that is seen. One left filled in the other
        // layout would add its name and fail the test.
        EXPECT_THAT(filled, testing::ElementsAre(layout, layout));
    }
}

TEST_F(LevelLookTest, ABlockTakesItsVariantOfTheThemeAndATileOnlyOneForTiles) {
    struct Themes : IThemeService {
        FAKE_PROPERTY(bool, IsThemeActive)
        FAKE_PROPERTY(bool, IsThemeDataReady)
        FAKE_PROPERTY(int32_t, ThemeStartTime)
        FAKE_PROPERTY(int32_t, ThemeEndTime)
        FAKE_PROPERTY(std::string, ThemeName)
        bool ThemeDataMappingExists(const std::string &) const override { return true; }
        void UpdateTheme() override {}
        const std::map<std::string, bool> &CurrentThemeBundleStatus() const override { return status; }
        // The answer comes at once, within the call. Types other than BlockThemeData get null, so
        // no other theme data is there to take a picture from.
        void LoadContainer(const Type &type, const ContainerCallback &callback, Priority) override {
            callback(&type == &Type::Of<BlockThemeData>() ? blocks.get() : nullptr);
        }
        std::map<std::string, bool> status;
        // The fake owns the data and hands out a plain pointer, so it has to live as long as the
        // views that use it.
        Owned<BlockThemeData> blocks = CreateAsset<BlockThemeData>();
    };
    const auto themes = std::make_shared<Themes>();
    const Ref<Sprite> coin = Asset<Sprite>("pictures/ui/coin");
    // Each variant names the view it is for, its picture and its scale.
    themes->blocks->eventDataVariants = {{WeakReference("board/blocks/piece/views/Lemon"), coin, 1.2f},
                                         {WeakReference("board/blocks/piece/views/Plum"), coin, 0},
                                         {WeakReference("board/views/TileDark"), coin, 2}};
    Services::Container().BindInstance<IThemeService>(themes);
    const struct {
        const char *view;
        bool isThemed;
        // Lemon takes the scale 1.2 of its variant. Plum has 0 there, which counts as no scale and
        // leaves 1. Apricot has no variant and keeps its own picture. TileDark has one with the
        // scale 2, but it stands among those for blocks, so a tile ignores it.
        float scale;
    } cases[] = {{"board/blocks/piece/views/Lemon", true, 1.2f},
                 {"board/blocks/piece/views/Plum", true, 1},
                 {"board/blocks/piece/views/Apricot", false, 1},
                 {"board/views/TileDark", false, 1}};
    for (const auto &[view, isThemed, scale] : cases) {
        const auto *picture = Instantiate(Asset<SceneObject>(view))->GetComponentInChildren<SpriteRenderer>();
        EXPECT_EQ(picture->Sprite() == coin.Get(), isThemed) << view;
        EXPECT_EQ(picture->GetTransform()->LocalScale().x, scale) << view;
    }
    // The binder is asked on the asset itself, which was never instantiated, so the themed picture
    // has to be found without a living view.
    EXPECT_EQ(
        Asset<SceneObject>("board/blocks/piece/views/Lemon")->GetComponent<BlockThemeBinder>()->ThemedBlockSprite(),
        coin.Get());
}

}
}
