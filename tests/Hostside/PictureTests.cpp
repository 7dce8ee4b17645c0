/*
 * Checks pictures on their way from file to drawing: sprites and atlases loaded from a content
 * folder, textures coded as PNG or SVG, the cache of finished drawings, and the quads that show a
 * sprite. Some faults make Decode throw, while others appear when the pixels are needed, and then
 * lead to one reported error and a clear picture. The tests of the cache compare pixels, since a
 * cache that is damaged, full or gone must not change what is drawn.
 */
#include "Foundation/Files.h"
#include "Foundation/FullDisk.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Drawing/Batch.h"
#include "Hostside/Drawing/Picture.h"
#include "Hostside/Drawing/SpriteAtlas.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/StageFixture.h"

#include <atomic>
#include <random>
#include <thread>
#include <zlib.h>

using testing::ElementsAre;
using testing::StartsWith;

namespace {

class PictureTest : public StageTest {
protected:
    PictureTest() {
        // Files left by an earlier test would be found by the loader, so the folder is cleared
        // before the loader is pointed to it.
        std::filesystem::remove_all(folder);
        ContentLoader::SetFolder(folder);
    }
    const std::filesystem::path folder = testing::TempDir() + "/PictureTests";
    // Only the upper left quarter is painted, in half transparent red, so a picture that is
    // flipped or loses its alpha is noticed.
    const std::string svg = "<svg xmlns='http://www.w3.org/2000/svg' width='64' height='32'>"
                            "<rect width='32' height='16' fill='#f00' fill-opacity='.5'/></svg>";
};

TEST_F(PictureTest, FilesAreSprites) {
    WriteFile(folder / "ui/card.svg", svg);
    WriteFile(folder / "ui/sheet.svg", svg);
    WriteFile(folder / "ui/sheet.json", R"({"type": "Hostside.Sprite", "border": [4, 5, 6, 7], "pivot": [0, 1]})");
    WriteFile(folder / "ui/part.json", R"({"type": "Hostside.Sprite", "texture": "ui/sheet", "rect": [8, 0, 16, 32],
                                           "pixelsPerUnit": 16})");
    WriteFile(folder / "ui/broken.png", "\x89PNG and nothing else");
    ContentLoader &loader = ContentLoader::Current();

    const Ref<Sprite> card = loader.Load<Sprite>("ui/card");
    // Without a description beside it, a picture has its pivot in the middle and 128 pixels to a
    // unit: 64 / 128 = 0.5 wide and 32 / 128 = 0.25 high.
    EXPECT_EQ(card->Area(), Rect(-0.25f, -0.125f, 0.5f, 0.25f));
    EXPECT_EQ(card, loader.Load<Sprite>("ui/card"));
    // Rows count from below.
    EXPECT_EQ(ToText(dynamic_cast<Texture2D &>(*card->Texture()).GetPixel(0, 31)), "#FF000080");
    EXPECT_EQ(ToText(dynamic_cast<Texture2D &>(*card->Texture()).GetPixel(0, 0)), "#00000000");

    const Ref<Sprite> sheet = loader.Load<Sprite>("ui/sheet");
    EXPECT_EQ(sheet->Border(), Vector4(4, 5, 6, 7));
    // The file gives the pivot as a fraction of the size, but the sprite answers in pixels: 1 * 32
    // = 32.
    EXPECT_EQ(sheet->Pivot(), Vector2(0, 32));
    const Ref<Sprite> part = loader.Load<Sprite>("ui/part");
    EXPECT_EQ(part->Texture(), sheet->Texture());
    // As fractions of the sheet, the part starts at 8 / 64 = 0.125 and is 16 / 64 = 0.25 wide.
    EXPECT_EQ(part->TextureArea(), Rect(0.125f, 0, 0.25f, 1));

    const std::vector<Ref<Sprite>> all = loader.LoadAll<Sprite>("ui");
    // The picture and the description of the sheet share a name and count as one sprite. The
    // broken picture counts too, and is reported.
    EXPECT_EQ(all.size(), 4u);
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("ui/broken.png: The picture cannot be read")));
}

TEST_F(PictureTest, AtlasesArriveWhenSomebodyHasLoadedThem) {
    WriteFile(folder / "autumn/leaf.svg", svg);
    WriteFile(folder / "autumn.json", R"({"type": "Hostside.SpriteAtlas", "sprites": ["autumn/leaf"]})");
    SpriteAtlasManager &manager = SpriteAtlasManager::Current();
    Delegate<void(SpriteAtlas *)> answer;
    manager.AtlasRequested.Add([&](const std::string &name, const Delegate<void(SpriteAtlas *)> &callback) {
        EXPECT_EQ(name, "Autumn");
        // The answer is kept and given later, as by a game that has to load the atlas first. Until
        // then nothing is registered.
        answer = callback;
    });
    SpriteAtlas *arrived = nullptr;
    manager.AtlasRegistered.Add([&](SpriteAtlas *atlas) { arrived = atlas; });
    manager.Request("Autumn");
    EXPECT_EQ(arrived, nullptr);
    answer(ContentLoader::Current().Load<SpriteAtlas>("autumn").Get());
    ASSERT_NE(arrived, nullptr);
    // An atlas knows its sprites by the last part of their names, and hands out the same sprite
    // that the loader gives.
    EXPECT_EQ(arrived->GetSprite("leaf"), ContentLoader::Current().Load<Sprite>("autumn/leaf"));
    EXPECT_EQ(arrived->GetSprite("stone"), nullptr);
}

TEST_F(PictureTest, TexturesAreWrittenAndReadAsPng) {
    const Owned<Texture2D> texture = Texture2D::Create(3, 2);
    texture->SetPixel(2, 1, {1, 0.5f, 0, 0.5f});
    // This pixel and the next are outside the texture, and writing them changes nothing. Reading
    // outside is different: (9, 9) gives the nearest pixel, (2, 1).
    texture->SetPixel(3, 1, Color::White);
    texture->SetPixel(0, -1, Color::White);
    const Owned<Texture2D> copy = Texture2D::Decode(texture->EncodeToPng());
    EXPECT_EQ(copy->Size(), texture->Size());
    EXPECT_EQ(ToText(copy->GetPixel(2, 1)), "#FF800080");
    EXPECT_EQ(ToText(copy->GetPixel(0, 0)), "#00000000");
    EXPECT_EQ(ToText(copy->GetPixel(9, 9)), "#FF800080");

    // Of a large file, only the checksums are checked at first.
    const Owned<Texture2D> large = Texture2D::Create(160, 80);
    // Noise hardly gets smaller when it is packed, so the file surely passes 32 KB: 160 * 80
    // pixels of 3 bytes are 38,400 bytes.
    std::vector<Color32> noise(large->Pixels().size());
    std::minstd_rand random;
    for (Color32 &pixel : noise)
        pixel = Color32(uint8_t(random()), uint8_t(random()), uint8_t(random()));
    large->SetPixels(noise);
    std::string png = large->EncodeToPng();
    ASSERT_GT(png.size(), 32u << 10);
    const Owned<Texture2D> unpacked = Texture2D::Decode(png);
    EXPECT_EQ(unpacked->Size(), large->Size());
    EXPECT_EQ(unpacked->Pixels(), noise);
    // One flipped bit in the middle of the data breaks a checksum. Flipping it again restores the
    // file.
    png[png.size() / 2] ^= 1;
    EXPECT_THROW(Texture2D::Decode(png), FormatError);
    png[png.size() / 2] ^= 1;

    // A fault with right checksums, such as colours of 7 bits, shows only when the picture is drawn.
    png[24] = 7;
    // The header chunk of a PNG has its type at byte 12, followed by 13 bytes of data with the bit
    // depth at byte 24. The checksum covers these 4 + 13 = 17 bytes and follows at byte 29, with
    // the highest byte first.
    const auto checksum = uint32_t(crc32_z(0, reinterpret_cast<const Bytef *>(&png[12]), 17));
    for (size_t i = 0; i < 4; ++i)
        png[29 + i] = char(checksum >> (24 - 8 * i));
    EXPECT_EQ(ToText(Texture2D::Decode(png, "damaged")->GetPixel(0, 0)), "#00000000");
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("damaged: The picture cannot be read")));

    for (const std::string &file :
         {std::string(), std::string("GIF89a"), std::string("\xFF\xD8\xFF"),
          std::string("<svg xmlns='http://www.w3.org/2000/svg' width='9000' height='1'/>"),
          std::string("<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'><g></svg>")})
        EXPECT_THROW(Texture2D::Decode(file), FormatError) << file;
    // Sizes are rounded up to whole pixels, and a point is 96 / 72 of a pixel: 9 * 96 / 72 = 12.
    for (const std::string size : {"width='11.5' height='6'", "width='9pt' height='6'"})
        EXPECT_EQ(Texture2D::Decode("<svg xmlns='http://www.w3.org/2000/svg' " + size + "/>")->Size(),
                  Vector2Int(12, 6))
            << size;
    EXPECT_THROW(Texture2D::Create(0, 1), OutOfRangeError);
}

TEST_F(PictureTest, ShapesThatCannotBeDrawnAreToldOnce) {
    Folders::SetRoot(folder);
    // The file is well-formed, so decoding accepts it. That its root is no svg element shows when
    // it is drawn.
    const std::string file = "<g xmlns='http://www.w3.org/2000/svg' width='8' height='8'/>";
    EXPECT_EQ(ToText(Texture2D::Decode(file, "odd")->GetPixel(0, 0)), "#00000000");
    EXPECT_THAT(TakeErrors(), ElementsAre(StartsWith("odd: The picture cannot be read")));
    // A second attempt at the same file has to come to an end without pixels.
    const std::shared_ptr<const Picture> picture = Picture::Decode(file);
    picture->BeginDrawing({8, 8});
    while (picture->IsDrawing())
        EXPECT_FALSE(picture->TakeDrawing());
}

TEST_F(PictureTest, LargeDrawingsAreKeptAndDamagedOnesMadeAnew) {
    Folders::SetRoot(folder);
    DrawAhead(svg, {64, 32});
    std::filesystem::path kept;
    for (const auto &entry : std::filesystem::recursive_directory_iterator(Folders::Cache()))
        if (entry.is_regular_file())
            kept = entry.path();
    const std::vector<Color32> drawn = DrawOnce(svg, {64, 32}).pixels;
    // Clear pixels of the right length cannot come from drawing this picture. If they are returned
    // below, they were read from the kept file.
    const std::string black(drawn.size() * sizeof(Color32), '\0');
    CompressToFile(black, kept);
    EXPECT_EQ(DrawOnce(svg, {64, 32}).pixels, std::vector<Color32>(drawn.size(), Color32(0, 0, 0, 0)));
    // Another size must not be served from that file: half the width and half the height make a
    // quarter of the pixels.
    EXPECT_EQ(DrawOnce(svg, {32, 16}).pixels.size(), drawn.size() / 4);
    for (const std::string damaged : {"", "nothing", "\x1F\x8B"}) {
        WriteFile(kept, damaged);
        EXPECT_EQ(DrawOnce(svg, {64, 32}).pixels, drawn);
    }
    // This file unpacks without fault but is one byte short, so its length has to be checked as
    // well.
    CompressToFile(black.substr(1), kept);
    EXPECT_EQ(DrawOnce(svg, {64, 32}).pixels, drawn);
}

TEST_F(PictureTest, TheKeptDrawingsMayGoAtAnyTime) {
    Folders::SetRoot(folder);
    const std::vector<Color32> drawn = DrawOnce(svg, {64, 32}).pixels;
    // The cache folder is removed all the time, as by another game that needs the room, or by a user who clears the
    // cache.
    std::atomic<bool> isOver = false;
    std::thread other([&] {
        while (!isOver) {
            // With an error code the removal doesn't throw. An exception that left this thread
            // would end the whole program.
            std::error_code ignored;
            remove_all(Folders::Cache(), ignored);
        }
    });
    for (int i = 0; i < 200; ++i)
        EXPECT_EQ(DrawOnce(svg, {64, 32}).pixels, drawn);
    // The flag has to be set before the join, which would otherwise wait forever.
    isOver = true;
    other.join();
    {
        const FullDisk full(1);
        EXPECT_EQ(DrawOnce(svg, {64, 32}).pixels, drawn);
    }
    remove_all(Folders::Cache());
    // A file now stands where the cache folder should be, so the folder cannot even be created.
    WriteFile(Folders::Cache(), "no folder");
    EXPECT_EQ(DrawOnce(svg, {64, 32}).pixels, drawn);
}

TEST_F(PictureTest, BordersKeepTheirSize) {
    const Owned<Texture2D> texture = Texture2D::Create(10, 10);
    // The border is 2 pixels at the left and 3 at the right, with one pixel to a unit, which
    // leaves 5 for the middle.
    const Owned<Sprite> sprite = Sprite::Create(texture.get(), {0, 0, 10, 10}, {0, 0}, 1, {2, 0, 3, 0});
    // Each quad from left to right: its position, and its part of the texture.
    const auto columns = [&](SpriteDrawMode mode, float width) {
        std::vector<Vertex> vertices;
        AddSpriteQuads(*sprite, mode, {0, 0, width, 10}, 1, Color::White, vertices);
        std::vector<Vector4> found;
        // Each quad has four vertices, and the first and the third are opposite corners.
        for (size_t i = 0; i < vertices.size(); i += 4)
            found.emplace_back(vertices[i].position.x, vertices[i + 2].position.x, vertices[i].uv.x,
                               vertices[i + 2].uv.x);
        return found;
    };
    using All = std::vector<Vector4>;
    EXPECT_EQ(columns(SpriteDrawMode::Simple, 20), (All{{0, 20, 0, 1}}));
    // The borders keep their 2 and 3 units, and the middle is stretched from 5 to 15.
    EXPECT_EQ(columns(SpriteDrawMode::Sliced, 20), (All{{0, 2, 0, 0.2f}, {2, 17, 0.2f, 0.7f}, {17, 20, 0.7f, 1}}));
    // The borders need 5 units but have 2.5, so both are halved to 1 and 1.5 and the middle is
    // left out.
    EXPECT_EQ(columns(SpriteDrawMode::Sliced, 2.5f), (All{{0, 1, 0, 0.2f}, {1, 2.5f, 0.7f, 1}}));
    // The middle has 13 - 5 = 8 units for tiles of 5. The second tile is cut off after 3, and its
    // part of the texture ends at 0.2 + 0.3 = 0.5.
    EXPECT_EQ(columns(SpriteDrawMode::Tiled, 13),
              (All{{0, 2, 0, 0.2f}, {2, 7, 0.2f, 0.7f}, {7, 10, 0.2f, 0.5f}, {10, 13, 0.7f, 1}}));
}

}
