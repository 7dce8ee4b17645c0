/*
 * Draws nested images and compares colours on the screen after some frames. Each image is centred
 * on its parent unless it is moved, so the visible parts can be worked out from the sizes in
 * pixels.
 */
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/DrawingFixture.h"

namespace {

struct GraphicEffectsTest : DrawingTest {
    // The size is in pixels, and the image lies in the middle.
    static Image &AddImage(const Component &parent, const Color &color, const Vector2 &size) {
        Image &image = *SceneObject::New<RectTransform>("Image", parent.GetTransform())->AddComponent<Image>();
        image.SetColor(color);
        image.GetRectTransform()->SetSize(size);
        return image;
    }
};

TEST_F(GraphicEffectsTest, MasksWithinMasksCutOnlyWhatLiesBelowThem) {
    const Canvas &canvas = *SceneObject::New("Canvas")->AddComponent<Canvas>();
    Image &wide = AddImage(canvas, Color::Blue, {48, 16});
    wide.AddComponent<ShapeMask>();
    Image &high = AddImage(wide, Color::White, {16, 48});
    // Its own white is hidden, but it still cuts what lies below it.
    high.AddComponent<ShapeMask>()->SetShowsGraphic(false);
    AddImage(high, Color::Red, {64, 64});
    // Covers 16 to 32 pixels right of the middle; the wide mask ends at 24 and cuts off the rest.
    AddImage(wide, Color::Green, {16, 64}).GetRectTransform()->SetAnchoredPosition({24, 0});
    AddImage(canvas, Color::Yellow, {8, 8}).GetRectTransform()->SetAnchoredPosition({-24, 24});
    Step(2);
    // A place counts 8 pixels as one. Red shows only where both masks overlap, within 8 pixels of
    // the middle, so (-2, 0) is the blue of the wide image. (2.5, 0) is 20 pixels to the right and
    // green, (3.5, 0) is 28 and cut off. Yellow isn't below a mask and stays whole.
    const std::pair<Vector2, std::string> places[] = {{{0, 0}, "#FF0000"},    {{-2, 0}, "#0000FF"},
                                                      {{0, 2}, "#000000"},    {{2.5f, 0}, "#00FF00"},
                                                      {{3.5f, 0}, "#000000"}, {{-3, 3}, "#FFFF00"}};
    for (const auto &[place, color] : places)
        EXPECT_EQ(ColorAt(place), color) << place.x << ", " << place.y;
}

TEST_F(GraphicEffectsTest, AGradientRunsFromTheTopAndGoesWithItsComponent) {
    auto &gradient = *AddImage(*SceneObject::New("Canvas")->AddComponent<Canvas>(), Color::White, {64, 64})
                          .AddComponent<TwoColorGradient>();
    gradient.SetColors(Color::Red, Color::Blue);
    Step(2);
    // Row 62 lies at the end of the first colour, red, and row 1 at that of the second.
    EXPECT_GT(Texture2D::OfScreen()->GetPixel(32, 62).r, 0.9f);
    EXPECT_LT(Texture2D::OfScreen()->GetPixel(32, 1).r, 0.1f);
    gradient.SetEnabled(false);
    EXPECT_EQ(ColorAfterFrame({0, 3}), "#FFFFFF");
}

}
