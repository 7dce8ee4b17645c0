/*
 * Checks how large vector pictures become textures without holding up the frame, by loading small
 * SVG files from a mounted folder and reading back the colours on the screen. A test either
 * prepares a smaller-cost copy in a PreparedSprite and steps frames until it is over, or shows the
 * sprite directly and waits for the final drawing. The byte total of the textures is shared by
 * everything that draws, so it is compared only with a value taken inside the same test.
 */
#include "Hostside/Drawing/PreparedSprite.h"

#include "Hostside/Drawing/Graphics.h"
#include "Hostside/DrawingFixture.h"
#include "Hostside/Scene/ContentLoader.h"

#include <thread>

namespace {

TEST_F(DrawingTest, ALargePictureIsPreparedOverSeveralFramesAndFreedAgain) {
    ContentLoader::Current().Mount("pages",
                                   {{"page.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="1280" height="2048">
        <rect width="1280" height="2048" fill="#00F"/><rect width="1280" height="1024" fill="#F00"/></svg>)"}});
    Sprite &original = *ContentLoader::Current().Load<Sprite>("pages/page");
    SpriteRenderer &shown = *AddSquare(Color::White);
    Step();
    // Taken after a full frame, so that textures which the fixture, the square and that frame have
    // needed already count and the later differences come from the prepared sprites.
    const int64_t bytesBefore = GraphicsTexture::TotalBytes();

    // Destroys the first prepared sprite at once, shows the second when it is ready, and the third before it is ready.
    PreparedSprite{original};
    for (const bool waits : {true, false}) {
        const PreparedSprite prepared(original);
        EXPECT_FALSE(prepared.IsOver());
        // At 1 ms a turn the limit is at least 30 seconds, so a preparation that never ends fails
        // the test instead of hanging it. The sprite dropped early skips the loop and is still
        // unfinished below.
        for (int frame = 0; waits && frame < 30'000 && !prepared.IsOver(); ++frame) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Step();
        }
        EXPECT_EQ(prepared.IsOver(), waits);
        shown.SetSprite(prepared.Get());
        // A small picture shows the smaller levels of detail.
        for (const float scale : {20.0f, 0.5f}) {
            shown.GetTransform()->SetLocalScale(Vector3::One * scale);
            EXPECT_EQ(ColorAfterFrame({0, 3, 0}), "#FF0000");
            EXPECT_EQ(ColorAt({0, -3, 0}), "#0000FF");
        }
        EXPECT_GT(GraphicsTexture::TotalBytes(), bytesBefore);
    }
    EXPECT_EQ(GraphicsTexture::TotalBytes(), bytesBefore);
}

TEST_F(DrawingTest, ALargePictureIsPreparedNoLargerThanItIsShown) {
    ContentLoader::Current().Mount("pages", {{"wide.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="2048"
        height="1024"><rect width="2048" height="1024" fill="#F00"/></svg>)"}});
    Sprite &original = *ContentLoader::Current().Load<Sprite>("pages/wide");
    const float unit = original.PixelsPerUnit();
    // The width shown is 2048 * 0.4 = 819 pixels. Half the picture, 1024, still covers that, but a
    // quarter, 512, would not. Half size also explains the limits below: sharp at 0.5, no longer
    // at 0.6.
    const PreparedSprite prepared(original, unit * 0.4f);
    EXPECT_EQ(prepared.Get()->Texture()->Size(), Vector2Int(1024, 512));
    EXPECT_EQ(prepared.Get()->Area(), original.Area());
    EXPECT_TRUE(prepared.IsSharpAt(unit * 0.5f));
    EXPECT_FALSE(prepared.IsSharpAt(unit * 0.6f));
    SpriteRenderer &shown = *AddSquare(Color::White);
    shown.SetSprite(prepared.Get());
    EXPECT_EQ(ColorAfterFrame({0, 0, 0}), "#FF0000");
}

// The picture's red stripe is so thin that it has its full colour only in the final drawing, not in the draft.
TEST_F(DrawingTest, ALargePictureOfShapesIsShownAsADraftUntilAnotherThreadHasDrawnIt) {
    ContentLoader::Current().Mount("pages",
                                   {{"stripe.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="512" height="512">
        <rect width="512" height="512" fill="#00F"/><rect x="255" width="2" height="512" fill="#F00"/></svg>)"}});
    window->SetSize({512, 512});
    SpriteRenderer &shown = *AddSquare(Color::White);
    shown.SetSprite(ContentLoader::Current().Load<Sprite>("pages/stripe").Get());
    shown.GetTransform()->SetLocalScale(Vector3::One * 5);
    // The stripe covers 2 of 512 columns at the centre. Being neither pure red nor pure blue shows
    // that a draft is there and that it has blended the stripe with its surroundings.
    EXPECT_NE(ColorAfterFrame({0, 0, 0}), "#FF0000");
    EXPECT_NE(ColorAt({0, 0, 0}), "#0000FF");
    for (int frame = 0; frame < 30'000 && ColorAfterFrame({0, 0, 0}) != "#FF0000"; ++frame)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_EQ(ColorAt({0, 0, 0}), "#FF0000");
}

}
