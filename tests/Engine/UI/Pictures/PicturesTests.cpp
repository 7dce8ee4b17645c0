/*
 * Checks how objects, cameras and image files become pictures on screen. Strip sets up the service
 * that parks subjects far below the scene, each with a camera that draws it into a texture; the
 * components under test find it through the service container, so it has to be called before their
 * objects are made. Other tests cover packing textures into atlas pages, answering requests for
 * atlases, and binding a sprite or a condition to what is shown. Loading and destroying take
 * frames, which is why many checks come after Step.
 */
#include "Engine/ScreensFixture.h"
#include "Engine/UI/Binding/BindableContainers.h"
#include "Engine/UI/Pictures/RenderToRawImage.h"
#include "Engine/UI/Pictures/RenderToSprite.h"
#include "Engine/UI/Pictures/RuntimeTextureAtlas.h"
#include "Engine/UI/Pictures/SpriteAtlasService.h"
#include "Engine/UI/Pictures/SpriteLoader.h"
#include "Foundation/SetField.h"

namespace Norvex {
namespace {

class PicturesTest : public ScreensTest {
protected:
    SceneObject *Make(std::string_view name, const std::string &object) {
        return Instantiate(Load<SceneObject>(name, R"({"type": "Template", "object": )" + object + "}"));
    }
    IRenderToSpriteService &Strip() {
        // The camera template is written first, because the Config of the strip refers to it by
        // name.
        Write("camera", R"({"type": "Template", "object": {"components": {"Camera": {}}}})");
        const SceneObject *strip = Make("strip", R"({"components": {"RenderToSpriteManager":
            {"Config": {"cameraTemplate": "camera"}, "SubjectContainer": ".", "CameraContainer": "."}}})");
        services.BindInstance<IRenderToSpriteService>(
            std::make_shared<RenderToSpriteService>(strip->GetComponent<IRenderToSpriteManager>()));
        return *ServiceRef<IRenderToSpriteService>();
    }
    Sprite *WriteSprite(const std::string &name) {
        // The sprite is loaded by its bare name, so the file has to be in the folder that the
        // loader reads during the running test.
        const std::filesystem::path folder =
            std::filesystem::path(testing::TempDir()) / testing::UnitTest::GetInstance()->current_test_info()->name();
        std::ofstream(folder / (name + ".svg")) << R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>)";
        return ContentLoader::Current().Load<Sprite>(name).Get();
    }
};

TEST_F(PicturesTest, TheStripClosesUpWhenASubjectLeaves) {
    IRenderToSpriteService &strip = Strip();
    // A subject takes twice its bounds.size.x on the strip and stands in the middle of that. With
    // widths 1 and 3, the first fills 0 to 2 and the second 2 to 8, which puts the second at 5.
    const auto park = [&](SceneObject &subject, float width) {
        SubjectRenderBounds &bounds = *subject.GetOrAddComponent<SubjectRenderBounds>();
        bounds.size.x = width;
        return strip.LoadRenderResource(subject, bounds, 5, false, false);
    };
    // First has a parent, so that its return to it can be checked after unloading.
    SceneObject &first = *SceneObject::New("First", screens), &second = *SceneObject::New("Second");
    const Ref<Texture> texture = park(first, 1);
    park(second, 3);
    EXPECT_EQ(texture->Width(), 32);
    EXPECT_EQ(second.GetTransform()->Position(), Vector3(5, -1000));

    // Keeping in memory takes away the camera but not the texture, and parking the subject again
    // gives the same texture back.
    strip.UnloadRenderResource(&first, SpriteUnloadType::KeepInMemory);
    EXPECT_EQ(Camera::All().size(), 1u);
    EXPECT_EQ(park(first, 1), texture.Get());
    EXPECT_EQ(Camera::All().size(), 2u);

    // Freeing destroys the texture, which empties the Ref, and gives up the place. The second
    // subject moves to the front, 0 to 6 with its middle at 3, and the first then joins behind it
    // at 6 + 1 = 7.
    strip.UnloadRenderResource(&first, SpriteUnloadType::FreeFromMemory);
    EXPECT_FALSE(texture);
    EXPECT_EQ(first.GetTransform()->Parent(), screens);
    EXPECT_EQ(second.GetTransform()->Position().x, 3);
    park(first, 1);
    EXPECT_EQ(first.GetTransform()->Position().x, 7);
}

TEST_F(PicturesTest, ASubjectIsDrawnWhileItsScreenShowsAndGoesWithItsOwner) {
    Strip();
    SceneObject *screen = Make("screen", R"({"components": {"CanvasView": {}}, "children": [{
        "name": "Picture", "components": {"RawImage": {}, "RenderToSprite": {"Subject": "Cake"}},
        "children": [{"name": "Cake"}]}]})");
    // While it is drawn, the cake is parked outside its screen, so it is looked up and held before
    // the view is shown.
    const Ref<SceneObject> cake = screen->GetTransform()->Find("Picture/Cake")->Host();
    const RawImage &image = *screen->GetComponentInChildren<RawImage>();
    CanvasView &view = *screen->GetComponent<CanvasView>();
    EXPECT_FALSE(image.Texture());
    view.ShowView();
    EXPECT_TRUE(image.Texture());
    // Hiding the view frees the picture and its camera; the strip keeps nothing ready for the next
    // showing.
    view.OnHideComplete();
    Step();
    EXPECT_FALSE(image.Texture());
    EXPECT_TRUE(Camera::All().empty());

    // The view is shown again so that the cake is away on the strip when the screen is destroyed.
    // It is then no child of the screen and has to be removed by its owner.
    view.ShowView();
    Destroy(screen);
    Step(2);
    EXPECT_FALSE(cake);
}

TEST_F(PicturesTest, ACameraIsParkedForItsImageAndGoesWithIt) {
    Strip();
    SceneObject *picture = Make("picture", R"({"components": {
        "RenderToRawImage": {"cameraComponent": "Eye", "resolutionDetail": 4},
        "CameraSynchronizer": {"leader": "Eye", "followers": ["Twin"]}}, "children": [
        {"name": "Eye", "components": {"Camera": {}}}, {"name": "Twin", "components": {"Camera": {}}}]})");
    const Ref<Camera> eye = picture->GetTransform()->Find("Eye")->GetComponent<Camera>();
    Step(2);
    // Eye was moved to the strip, and Twin has followed it there through the CameraSynchronizer.
    EXPECT_EQ(picture->GetTransform()->Find("Twin")->Position(), Vector3(0, -1000));
    // The detail is changed while the picture is in use. One frame later the image and the camera
    // must share a new texture, 32 wide.
    SetField(picture->GetComponent<RenderToRawImage>(), "resolutionDetail", 5);
    Step();
    EXPECT_EQ(picture->GetComponent<RawImage>()->Texture()->Width(), 32);
    EXPECT_EQ(picture->GetComponent<RawImage>()->Texture(), eye->TargetTexture());
    Destroy(picture);
    Step(2);
    EXPECT_FALSE(eye);
}

TEST_F(PicturesTest, AnAtlasFillsShelvesAndNeverOverhangs) {
    struct Case {
        Vector2Int size, place;
        // The atlas page with the sprite, counted from 1; 0 if the sprite uses the texture itself.
        int page;
    };
    // The order counts, as each place depends on the sprites before. A third square beside the
    // first two would reach 300 of 256, so it opens a shelf at y 100. After four squares a further
    // shelf would reach 300 in height, so the last square opens page 2. The two odd sizes between
    // them keep their own textures and use up no room.
    constexpr Case cases[] = {{{100, 100}, {0, 0}, 1},     {{100, 100}, {100, 0}, 1}, {{100, 100}, {0, 100}, 1},
                              {{100, 100}, {100, 100}, 1}, {{50, 200}, {0, 0}, 0},    {{300, 10}, {0, 0}, 0},
                              {{100, 100}, {0, 0}, 2}};
    RuntimeTextureAtlas atlas(256, 256);
    std::map<const Texture *, int> pages;
    for (const auto &[size, place, page] : cases) {
        const Owned<Texture2D> picture = Texture2D::Create(size.x, size.y);
        // One marked pixel, away from the corner, shows that the picture was copied to its place
        // without a shift or a flip.
        picture->SetPixel(1, 2, Color::Red);
        const Sprite &sprite = *atlas.AddTexture(*picture);
        const auto *shown = static_cast<const Texture2D *>(sprite.Texture());
        EXPECT_EQ(sprite.Rect(), Rect(place, size));
        // A page seen for the first time gets the next number, while emplace returns the existing
        // number for a known one. Sprites that show their own texture are not entered.
        EXPECT_EQ(shown == picture.get() ? 0 : pages.emplace(shown, pages.size() + 1).first->second, page);
        EXPECT_EQ(shown->GetPixel(place.x + 1, place.y + 2), Color::Red);
    }
}

TEST_F(PicturesTest, AnAtlasAnswersTheFirstWhoAskedOnceItHasCome) {
    Write("leaves", R"({"type": "SpriteAtlas"})");
    Load<AssetInstaller>("installer", R"({"type": "SpriteAtlasServiceInstaller", "loadAtlasesAutomatically": true})")
        ->InstallBindings();
    ISpriteAtlasService &atlases = *ServiceRef<ISpriteAtlasService>();
    int answers = 0;
    SpriteAtlasManager::Current().AtlasRegistered.Add([&](SpriteAtlas *) { ++answers; });

    atlases.AddAtlasNameToGuidOverrides({{"leaves", "leaves"}});
    // Two requests for the same atlas that come before it is loaded get one answer between them,
    // and the unknown name gets none.
    for (const char *name : {"leaves", "leaves", "unknown"})
        SpriteAtlasManager::Current().Request(name);
    Step(5);
    EXPECT_EQ(answers, 1);
    // The atlas is there by now, so this request is answered within the call, without a frame
    // passing.
    SpriteAtlasManager::Current().Request("leaves");
    EXPECT_EQ(answers, 2);
    EXPECT_TRUE(atlases.IsAtlasRegistered("leaves"));
    atlases.Unregister("leaves");
    EXPECT_FALSE(atlases.IsAtlasRegistered("leaves"));
}

TEST_F(PicturesTest, AReusedImageShowsOnlyItsLatestPicture) {
    WriteSprite("old");
    const Sprite *wanted = WriteSprite("new");
    const SceneObject *row =
        Make("row", R"({"components": {"Image": {}, "ImageSpriteBindingComponent": {"image": "."}}})");
    auto &binding = *row->GetComponent<ImageSpriteBindingComponent>();
    binding.SpriteLoader = std::make_shared<SpriteLoader>();
    // With one load at a time, the abandoned "old" holds the place that "new" needs. Its late
    // arrival must neither block the new picture nor show on the image.
    binding.SpriteLoader->MaxLoadingCount = 1;
    binding.Sprite = WeakReference("old");
    binding.Bind();
    binding.Unbind();
    binding.Sprite = WeakReference("new");
    binding.Bind();
    // The image is half transparent while its picture is on the way.
    EXPECT_EQ(row->GetComponent<Image>()->Color().a, 0.5f);
    Step(10);
    EXPECT_EQ(row->GetComponent<Image>()->Sprite(), wanted);

    // Unbinding right after binding must leave the image empty, even when the load ends some
    // frames later.
    binding.Bind();
    binding.Unbind();
    Step(10);
    EXPECT_FALSE(row->GetComponent<Image>()->Sprite());
}

TEST_F(PicturesTest, TheFirstConditionThatHoldsChoosesWhatIsShown) {
    Write("no", R"({"type": "ConstantValidator"})");
    Write("yes", R"({"type": "ConstantValidator", "value": true})");
    // The second and third conditions both hold, so B is shown because it comes first in the list,
    // and A stays hidden although the third entry names it. The validator "no" gives no value and
    // counts as not holding.
    const SceneObject *group = Make("group", R"({"components": {"BindableComponentContainer": {}}, "children": [
        {"name": "Choice", "components": {"ConditionalComponentController": {"components": [
            {"condition": "no", "component": "A"}, {"condition": "yes", "component": "B"},
            {"condition": "yes", "component": "A"}]}}},
        {"name": "A", "active": false}, {"name": "B", "active": false}]})");
    const auto isShown = [&](std::string_view name) {
        return group->GetTransform()->Find(name)->Host()->IsActiveSelf();
    };
    group->GetComponent<BindableComponentContainer>()->Bind();
    EXPECT_TRUE(!isShown("A") && isShown("B"));
    // Unbinding the container reaches the controller in its child and hides the chosen object
    // again.
    group->GetComponent<BindableComponentContainer>()->Unbind();
    EXPECT_FALSE(isShown("B"));
}

}
}
