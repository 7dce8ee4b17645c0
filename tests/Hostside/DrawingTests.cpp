#include "Foundation/Files.h"
#include "Hostside/Animation/AnimatedMember.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/Mesh.h"
#include "Hostside/Drawing/Painter.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Drawing/SpriteMask.h"
#include "Hostside/DrawingFixture.h"
#include "Hostside/Scene/ContentLoader.h"

#include <algorithm>
#include <random>

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

const std::string red = "#FF0000";
const std::string green = "#00FF00";
const std::string blue = "#0000FF";
const std::string black = "#000000";

TEST_F(DrawingTest, OrdersByLayerThenOrderThenDistance) {
    struct Place {
        const char *layer = "Default";
        int order = 0;
        float z = 0;
    };
    const struct {
        const char *what;
        Place lower, upper;
        float cameraZ = -10;
    } cases[] = {
        {"layers", {"Default", 5, -1}, {"Popup_Main", 0, 1}},
        {"orders", {"Default", 0, -1}, {"Default", 1, 1}},
        {"distances", {"Default", 0, 1}, {"Default", 0, -1}},
        {"the rows of a board", {"Default", 0, -0.10001f}, {"Default", 0, -0.10002f}},
        {"the same from far away", {"Default", 0, -0.10001f}, {"Default", 0, -0.10002f}, -500},
        {"the order of enabling", {}, {}},
    };
    for (const auto &test : cases) {
        SCOPED_TRACE(test.what);
        camera->GetTransform()->SetPosition({0, 0, test.cameraZ});
        // Which renderer was created first only matters if layer, order and z are all equal: then the newer one is on
        // top.
        for (const bool isLowerFirst : {true, false}) {
            if (!isLowerFirst && test.upper.z == test.lower.z && test.upper.order == test.lower.order)
                continue;
            SpriteRenderer *first = AddSquare(isLowerFirst ? Color::Red : Color::Green);
            SpriteRenderer *second = AddSquare(isLowerFirst ? Color::Green : Color::Red);
            const auto put = [](SpriteRenderer *renderer, const Place &place) {
                renderer->SetSortingLayer(place.layer);
                renderer->SetSortingOrder(place.order);
                renderer->GetTransform()->SetPosition({0, 0, place.z});
            };
            put(isLowerFirst ? first : second, test.lower);
            put(isLowerFirst ? second : first, test.upper);
            EXPECT_EQ(ColorAfterFrame({}), green);
            DestroyImmediate(first->Host());
            DestroyImmediate(second->Host());
        }
    }
}

TEST_F(DrawingTest, GroupsAreOrderedAsOne) {
    SceneObject *group = SceneObject::New("Group");
    SpriteRenderer *inside = AddSquare(Color::Red, {}, group->GetTransform());
    inside->SetSortingOrder(100);
    SpriteRenderer *outside = AddSquare(Color::Green);
    outside->SetSortingOrder(5);
    EXPECT_EQ(ColorAfterFrame({}), red);

    auto *sorting = group->AddComponent<SortingGroup>();
    EXPECT_EQ(ColorAfterFrame({}), green);
    sorting->SetSortingOrder(6);
    EXPECT_EQ(ColorAfterFrame({}), red);

    // The order of a group within a group only matters inside the outer one.
    SceneObject *inner = SceneObject::New("Inner", group->GetTransform());
    inner->AddComponent<SortingGroup>()->SetSortingOrder(101);
    SpriteRenderer *innermost = AddSquare(Color::Blue, {}, inner->GetTransform());
    innermost->SetSortingOrder(-1);
    EXPECT_EQ(ColorAfterFrame({}), blue);

    innermost->GetTransform()->SetParent(group->GetTransform());
    EXPECT_EQ(ColorAfterFrame({}), red);
    sorting->SetEnabled(false);
    outside->SetSortingOrder(101);
    EXPECT_EQ(ColorAfterFrame({}), green);
}

TEST_F(DrawingTest, AGroupMayGetAnotherTransform) {
    SceneObject *group = SceneObject::New("Group");
    group->AddComponent<SortingGroup>()->SetSortingOrder(1);
    group->AddComponent<RectTransform>();
    AddSquare(Color::Red, {}, group->GetTransform());
    AddSquare(Color::Green);
    EXPECT_EQ(ColorAfterFrame({}), red);
    DestroyImmediate(group);
    Step();
    EXPECT_EQ(ColorAfterFrame({}), green);
}

TEST_F(DrawingTest, MasksCutWhatAsksForIt) {
    // A picture of two cells, of which only the right one belongs to the mask.
    const Owned<Texture2D> cells = Texture2D::Create(2, 1);
    cells->SetFilter(FilterMode::Point);
    cells->SetPixel(1, 0, Color::White);
    cells->Apply();
    const Owned<Sprite> shape = Sprite::Create(cells.get(), {0, 0, 2, 1}, {0, 0}, 1);
    auto *mask = SceneObject::New("Mask")->AddComponent<SpriteMask>();
    mask->SetSprite(shape.get());
    mask->SetAlphaCutoff(1);
    mask->GetTransform()->SetPosition({-1, -0.5f, 0});

    SpriteRenderer *left = AddSquare(Color::Red, {-0.5f, 0, 0});
    SpriteRenderer *right = AddSquare(Color::Red, {0.5f, 0, 0});
    const auto colors = [&](SpriteMaskInteraction interaction) {
        left->SetMaskInteraction(interaction);
        right->SetMaskInteraction(interaction);
        Step();
        return std::vector{ColorAt({-0.5f, 0}), ColorAt({0.5f, 0})};
    };
    EXPECT_THAT(colors(SpriteMaskInteraction::None), ElementsAre(red, red));
    EXPECT_THAT(colors(SpriteMaskInteraction::VisibleInsideMask), ElementsAre(black, red));
    EXPECT_THAT(colors(SpriteMaskInteraction::VisibleOutsideMask), ElementsAre(red, black));

    // The range includes both ends.
    mask->SetOrderRange(3, 4);
    left->SetSortingOrder(2);
    right->SetSortingOrder(4);
    EXPECT_THAT(colors(SpriteMaskInteraction::VisibleOutsideMask), ElementsAre(red, black));
    right->SetSortingOrder(5);
    EXPECT_THAT(colors(SpriteMaskInteraction::VisibleOutsideMask), ElementsAre(red, red));
    EXPECT_THAT(colors(SpriteMaskInteraction::VisibleInsideMask), ElementsAre(black, black));

    // Within a group, the mask applies only to renderers of the group.
    mask->SetHasRange(false);
    SceneObject *group = SceneObject::New("Group");
    group->AddComponent<SortingGroup>();
    mask->GetTransform()->SetParent(group->GetTransform());
    EXPECT_THAT(colors(SpriteMaskInteraction::VisibleInsideMask), ElementsAre(black, black));
    right->GetTransform()->SetParent(group->GetTransform());
    EXPECT_THAT(colors(SpriteMaskInteraction::VisibleInsideMask), ElementsAre(black, red));
}

TEST_F(DrawingTest, JoinsDrawCalls) {
    const Owned<Material> additive = Material::Create("", BlendMode::Additive);
    const Owned<Material> multiplying = Material::Create("", BlendMode::Multiply);
    const Owned<Texture2D> own = Texture2D::Create(4, 4);
    own->SetFilter(FilterMode::Point);
    const Owned<Texture2D> other = Texture2D::Create(4, 4);
    other->SetWrap(WrapMode::Repeat);
    const std::vector<Vertex> corners(4);

    const struct {
        const char *what;
        std::vector<Paint> paints;
        size_t calls;
    } cases[] = {
        {"pictures, shapes and light", {{white.get()}, {}, {white.get(), additive.get()}, {}}, 1},
        {"one texture outside the atlas", {{white.get()}, {own.get()}, {white.get()}, {own.get()}}, 1},
        {"two of them", {{own.get()}, {white.get()}, {other.get()}, {own.get()}}, 3},
        {"another blending", {{white.get()}, {white.get(), multiplying.get()}, {white.get(), multiplying.get()}}, 2},
    };
    Batch batch;
    for (const auto &test : cases) {
        batch.Begin(1);
        for (const Paint &paint : test.paints)
            batch.DrawQuads(paint, corners);
        EXPECT_EQ(batch.Calls().size(), test.calls) << test.what;
    }
}

TEST_F(DrawingTest, BlendsLightAndTransparency) {
    AddSquare({0.2f, 0.4f, 0});
    SpriteRenderer *upper = AddSquare({1, 0, 0, 0.5f});
    upper->SetSortingOrder(1);
    EXPECT_EQ(ColorAfterFrame({}), "#993300");

    upper->Material()->SetBlend(BlendMode::Additive);
    EXPECT_EQ(ColorAfterFrame({}), "#B36600");
    upper->Material()->SetBlend(BlendMode::Multiply);
    upper->SetColor({0.5f, 0.5f, 1});
    EXPECT_EQ(ColorAfterFrame({}), "#1A3300");
}

TEST_F(DrawingTest, ShadersTakePropertiesFromMaterialsAndRenderers) {
    const std::filesystem::path folder = testing::TempDir() + "/DrawingTests";
    WriteFile(folder / "effects/Flash.glsl",
              "uniform float _Flash = 0.2;\nuniform vec4 _Light = vec4(1, 1, 1, 1);\nuniform sampler2D _Extra;\n"
              "vec4 Paint() { return mix(Texel(uv) * tint, _Light, _Flash) + texture(_Extra, uv) * 0.0; }\n");
    WriteFile(folder / "effects/Broken.glsl", "vec4 Paint() { return nothing; }\n");
    WriteFile(folder / "Flash.json", R"({"type": "Hostside.Material", "shader": "effects/Flash",
                                         "properties": {"_Light": "#0000FF", "_Color": "#FF0000"}})");
    ContentLoader::SetFolder(folder);

    const Ref<Material> flash = ContentLoader::Current().Load<Material>("Flash");
    EXPECT_TRUE(flash->HasProperty("_Flash") && flash->HasProperty("_Extra") && flash->HasProperty("_Color"));
    EXPECT_FALSE(flash->HasProperty("_StencilComp"));
    EXPECT_FLOAT_EQ(flash->GetFloat("_Flash"), 0.2f);

    SpriteRenderer *left = AddSquare(Color::White, {-1, 0});
    SpriteRenderer *middle = AddSquare(Color::White, {0, 0});
    SpriteRenderer *right = AddSquare(Color::White, {1, 0});
    for (SpriteRenderer *renderer : {left, middle, right})
        renderer->SetSharedMaterial(flash.Get());
    MaterialProperties overrides = middle->Overrides();
    overrides.Set("_Flash", 1.0f);
    middle->SetOverrides(overrides);
    right->Material()->SetFloat("_Flash", 0);
    EXPECT_EQ(ColorAfterFrame({-1, 0}), "#CC0033");
    EXPECT_EQ(ColorAt({0, 0}), blue);
    EXPECT_EQ(ColorAt({1, 0}), red);

    left->Material()->SetShader("effects/Broken");
    EXPECT_EQ(ColorAfterFrame({-1, 0}), red);
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("\"effects/Broken\" cannot be used")));
}

TEST_F(DrawingTest, CamerasDrawIntoTextures) {
    SpriteRenderer *hidden = AddSquare(Color::Green, {0, 0});
    hidden->Host()->SetLayer(Layers::Named("Pictures"));
    camera->SetCullingMask(~Layers::Mask({"Pictures"}));

    for (const int samples : {1, 4}) {
        const Owned<RenderTexture> texture = RenderTexture::Create(16, 16, "Picture", samples);
        auto *inner = SceneObject::New("Inner")->AddComponent<Camera>();
        inner->GetTransform()->SetPosition({0, 0, -10});
        inner->SetOrthographicSize(1);
        inner->SetCullingMask(Layers::Mask({"Pictures"}));
        inner->SetBackgroundColor(Color::Clear);
        inner->SetTargetTexture(texture.get());
        const Owned<Sprite> picture = Sprite::Create(texture.get(), {0, 0, 16, 16}, {0.5f, 0.5f}, 8);
        SpriteRenderer *shown = AddSquare(Color::White, {2, 0});
        shown->SetSprite(picture.get());

        EXPECT_EQ(ColorAfterFrame({0, 0}), black);
        EXPECT_EQ(ColorAt({2, 0}), green);
        EXPECT_EQ(ColorAt({2.8f, 0}), black);

        const Owned<Texture2D> copy = Texture2D::Create(4, 4);
        copy->ReadPixels(texture.get(), {2, 6, 16, 16}, {0, 1});
        EXPECT_EQ(ToText(copy->GetPixel(0, 1)), "#00000000");
        EXPECT_EQ(ToText(copy->GetPixel(3, 1)), green);
        EXPECT_EQ(ToText(copy->GetPixel(3, 0)), "#00000000");
        DestroyImmediate(inner->Host());
        DestroyImmediate(shown->Host());
    }
}

TEST_F(DrawingTest, ShowsMeshesAndLines) {
    const Owned<Mesh> mesh = Mesh::Create();
    mesh->SetVertices({{-3, -1}, {-3, 1}, {-1, -1}});
    EXPECT_THROW(mesh->SetTriangles({0, 1, 3}), OutOfRangeError);
    mesh->SetTriangles({0, 1, 2});
    mesh->SetColors({Color::Blue, Color::Blue, Color::Blue});
    SceneObject *shape = SceneObject::New("Shape");
    shape->AddComponent<MeshFilter>()->SetSharedMesh(mesh.get());
    auto *renderer = shape->AddComponent<MeshRenderer>();
    EXPECT_EQ(renderer->Bounds(), Bounds::MinMax({-3, -1}, {-1, 1}));

    auto *line = SceneObject::New("Line")->AddComponent<LineRenderer>();
    line->SetPositions({{1, -2}, {1, 2}, {3, 2}});
    line->SetWidthMultiplier(0.5f);
    line->SetColorGradient({Color::Red, Color::Red});

    EXPECT_EQ(ColorAfterFrame({-2.5f, -0.5f}), blue);
    EXPECT_EQ(ColorAt({-1.5f, 0.5f}), black);
    EXPECT_EQ(ColorAt({1, 0}), red);
    EXPECT_EQ(ColorAt({2, 2}), red);
    EXPECT_EQ(ColorAt({2, 0}), black);
}

TEST_F(DrawingTest, PicturesAreSharpAtAnySize) {
    // The left half is transparent, the right one white.
    const Owned<Texture2D> picture = Texture2D::Decode("<svg xmlns='http://www.w3.org/2000/svg' width='8' height='8'>"
                                                       "<rect x='4' width='4' height='8' fill='white'/></svg>");
    const Owned<Sprite> sprite = Sprite::Create(picture.get(), {0, 0, 8, 8}, {0.5f, 0.5f}, 8);
    SpriteRenderer *renderer = AddSquare(Color::White);
    renderer->SetSprite(sprite.get());
    renderer->GetTransform()->SetLocalScale(Vector3::One * 8);
    EXPECT_EQ(ColorAfterFrame({0.2f, 0}), "#FFFFFF");
    EXPECT_EQ(ColorAt({-0.2f, 0}), black);
}

TEST_F(DrawingTest, APictureThatIsSeenSmallAndLargeKeepsItsPlace) {
    const auto load = [](const std::string &color) {
        return Texture2D::Decode("<svg xmlns='http://www.w3.org/2000/svg' width='256' height='256'>"
                                 "<rect width='256' height='256' fill='" +
                                 color + "'/></svg>");
    };
    const Owned<Texture2D> pictures[] = {load("red"), load("blue")};
    std::vector<Owned<Sprite>> sprites;
    // The red picture is shown at two sizes, so the atlas draws it again for the larger one. Its first place in the
    // atlas must not go to the blue picture within the same frame.
    for (int order = 0; order < 3; ++order) {
        sprites.push_back(Sprite::Create(pictures[order / 2].get(), {0, 0, 256, 256}, {0.5f, 0.5f}, 256));
        SpriteRenderer *renderer = AddSquare(Color::White, {float(order) * 3 - 3, 0, 0});
        renderer->SetSprite(sprites.back().get());
        renderer->SetSortingOrder(order);
        renderer->GetTransform()->SetLocalScale(Vector3::One * (order == 1 ? 3.0f : 0.5f));
    }
    EXPECT_EQ(ColorAfterFrame({3, 0}), blue);
    EXPECT_EQ(ColorAt({-3, 0}), red);
}

TEST_F(DrawingTest, AtlasKeepsPicturesApart) {
    // Adds more pictures than fit on one page of the atlas. Each fills its cell to the edge, and every second one is
    // then replaced by another colour.
    constexpr int size = 500;
    const auto add = [](const Color32 &color) {
        return Atlas::Current()->Add({size, size}, std::vector<Color32>(size * size, color));
    };
    std::vector<AtlasImage> images;
    for (int i = 0; i < 20; ++i)
        images.push_back(add(i % 2 ? Color32(255, 0, 0) : Color32(0, 255, 0)));
    const int lastPage = images.back().Page();
    EXPECT_GT(lastPage, 0);
    for (size_t i = 1; i < images.size(); i += 2)
        images[i] = {};
    Step();
    for (size_t i = 1; i < images.size(); i += 2)
        images[i] = add({0, 0, 255});
    EXPECT_LE(images.back().Page(), lastPage);

    // The pictures are shown small, so that the page's mipmaps are tested, too.
    struct Images final : Drawable {
        void Draw(Batch &batch, const Camera *) override {
            for (size_t i = 0; i < images->size(); ++i) {
                const AtlasImage &image = (*images)[i];
                const Rect &uv = image.Area();
                const float x = float(i % 4) * 2 - 4;
                const float y = float(i / 4) * 1.5f - 4;
                const Vertex corners[] = {{{x, y}, uv.Min()},
                                          {{x, y + 1.5f}, {uv.x, uv.YMax()}},
                                          {{x + 2, y + 1.5f}, uv.Max()},
                                          {{x + 2, y}, {uv.XMax(), uv.y}}};
                batch.DrawFromAtlas({}, image.Page(), corners);
            }
        }
        const std::vector<AtlasImage> *images;
    };
    SceneObject::New("Images")->AddComponent<Images>()->images = &images;
    const auto check = [&] {
        Step();
        for (size_t i = 0; i < images.size(); ++i) {
            const Vector3 corner(float(i % 4) * 2 - 4, float(i / 4) * 1.5f - 4);
            for (const Vector3 &place :
                 {Vector3(0.1f, 0.1f), Vector3(1.9f, 0.1f), Vector3(1.9f, 1.4f), Vector3(1, 0.7f)})
                EXPECT_EQ(ColorAt(corner + place), i % 2 ? blue : green) << i;
        }
        EXPECT_EQ(Painter::Current().LastFrame().drawCalls, 1);
    };
    check();

    // Fills all pages that the atlas keeps, and begins one more. That one is given back once its pictures are gone; new
    // pictures then find room on the others.
    std::vector<AtlasImage> further;
    do
        further.push_back(add({255, 0, 0}));
    while (further.back().Page() + 1 < Atlas::enoughPages);
    const int64_t bytes = GraphicsTexture::TotalBytes();
    while (GraphicsTexture::TotalBytes() == bytes)
        further.push_back(add({255, 0, 0}));
    check();
    further.clear();
    images.resize(1);
    Step(700);
    EXPECT_EQ(GraphicsTexture::TotalBytes(), bytes);
    check();
    while (images.size() < 20)
        images.push_back(add(images.size() % 2 ? Color32(0, 0, 255) : Color32(0, 255, 0)));
    EXPECT_EQ(GraphicsTexture::TotalBytes(), bytes);
    check();
    // Empties the atlas for other tests, which draw in the same window. It keeps surplus pages for 600 frames.
    images.clear();
    Step(700);
}

TEST_F(DrawingTest, ALargePictureFindsRoomWhereManySmallOnesWere) {
    const auto add = [](int size) {
        return Atlas::Current()->Add({size, size}, std::vector<Color32>(size_t(size) * size_t(size)));
    };
    std::vector<AtlasImage> small;
    do
        small.push_back(add(92));
    while (small.back().Page() <= small.front().Page() + 1);
    small.back().Leave();
    // Fills the last page with large pictures.
    std::vector<AtlasImage> large;
    for (int i = 0; i < 4; ++i)
        large.push_back(add(1016));
    EXPECT_EQ(large.back().Page(), large.front().Page());

    std::ranges::shuffle(small, std::mt19937(1));
    while (!small.empty())
        small.pop_back();
    Step();
    EXPECT_LT(add(1016).Page(), large.front().Page());
    large.clear();
    Step();
}

TEST_F(DrawingTest, PicturesThatNobodySeesMakeRoomWhenThereAreMany) {
    // Only one of these pictures fits on a page of the atlas.
    std::vector<Owned<Texture2D>> textures;
    std::vector<Owned<Sprite>> sprites;
    SpriteRenderer *shown = AddSquare(Color::White);
    const auto bytesAfterShowing = [&](size_t number) {
        while (textures.size() <= number) {
            textures.push_back(Texture2D::Create(1024, 1024));
            textures.back()->SetPixels(std::vector<Color32>(1024 * 1024, Color32(0, 255, 0)));
            textures.back()->Apply();
            sprites.push_back(Sprite::Create(textures.back().get(), {0, 0, 1024, 1024}, {0.5f, 0.5f}, 1024));
        }
        shown->SetSprite(sprites[number].get());
        EXPECT_EQ(ColorAfterFrame({}), green);
        return GraphicsTexture::TotalBytes();
    };
    const auto letPass = [&](int frames) {
        Painter::Current().isOn = false;
        Step(frames);
        Painter::Current().isOn = true;
    };
    for (size_t number = 0; number < Atlas::enoughPages; ++number)
        bytesAfterShowing(number);
    const int64_t enough = GraphicsTexture::TotalBytes();
    letPass(2000);
    EXPECT_LE(bytesAfterShowing(Atlas::enoughPages), enough);

    // Even pictures that are shown in quick succession don't take more than `enough`: the last ones are less sharp.
    for (size_t number = 0; number < 8; ++number)
        EXPECT_LE(bytesAfterShowing(number), enough);
    letPass(2000);
    // A picture that has left the atlas can be shown again.
    bytesAfterShowing(0);
}

TEST_F(DrawingTest, ClipsAndStencilsHoldUntilChanged) {
    struct Clipped final : Drawable {
        bool IsOverlay() const override { return true; }
        void Draw(Batch &batch, const Camera *overlayHasNone) override {
            EXPECT_EQ(overlayHasNone, nullptr);
            const auto draw = [&](const Color &color) {
                const Vertex corners[] = {
                    {{0, 0}, {}, color}, {{0, 64}, {}, color}, {{64, 64}, {}, color}, {{64, 0}, {}, color}};
                batch.DrawQuads({}, corners);
            };
            batch.SetClip(RectInt(0, 0, 32, 64));
            draw(Color::Red);
            batch.ClearStencil();
            batch.SetClip(RectInt(0, 0, 64, 32));
            batch.SetStencil({.write = Stencil::Write::Add});
            draw(Color::White);
            batch.SetClip(std::nullopt);
            batch.SetStencil({.test = Stencil::Test::AtLeast});
            draw(Color::Green);
        }
    };
    SceneObject::New("Overlay")->AddComponent<Clipped>();
    AddSquare(Color::Blue, {2, 2});
    EXPECT_EQ(ColorAfterFrame({-2, 2}), red);
    EXPECT_EQ(ColorAt({-2, -2}), green);
    EXPECT_EQ(ColorAt({2, -2}), green);
    EXPECT_EQ(ColorAt({2, 2}), blue);
}

TEST_F(DrawingTest, WhatIsBehindTheOverlaysIsSeenWhereverTheyLeaveAGap) {
    struct Shade final : Drawable {
        bool IsOverlay() const override { return true; }
        void Draw(Batch &batch, const Camera *) override {
            const auto draw = [&](float left, const Color &shown) {
                const Vertex corners[] = {
                    {{left, 0}, {}, shown}, {{left, 64}, {}, shown}, {{64, 64}, {}, shown}, {{64, 0}, {}, shown}};
                batch.DrawQuads({}, corners);
            };
            draw(48, Color::Red);
            batch.SetClip(clip);
            draw(gap, color);
            batch.SetClip(std::nullopt);
            draw(56, Color::Green);
        }
        Color color = Color::Black;
        float gap = 0;
        std::optional<RectInt> clip;
    };
    auto *shade = SceneObject::New("Shade")->AddComponent<Shade>();
    AddSquare(Color::Blue, {-3.5f, 0});
    const auto colors = [&] {
        Step();
        return std::vector{ColorAt({-3.9f, 0}), ColorAt({-3.1f, 0}), ColorAt({2.5f, 0}), ColorAt({3.5f, 0})};
    };
    EXPECT_THAT(colors(), ElementsAre(black, black, black, green));
    shade->gap = 1;
    EXPECT_THAT(colors(), ElementsAre(blue, black, black, green));
    shade->gap = 0;
    shade->clip = RectInt(4, 0, 40, 64);
    EXPECT_THAT(colors(), ElementsAre(blue, black, red, green));
    shade->clip.reset();
    shade->color.a = 0;
    EXPECT_THAT(colors(), ElementsAre(blue, blue, red, green));
}

TEST_F(DrawingTest, ParticlesAreSeenOnACanvasWithAndWithoutACamera) {
    auto *canvas = SceneObject::New("Canvas")->AddComponent<Canvas>();
    auto *particles = SceneObject::New("Particles", canvas->GetTransform())->AddComponent<ParticleSystem>();
    particles->Main().color = particles->Main().otherColor = Color::Red;
    particles->Main().size = 32;
    particles->Main().speed = 0;
    particles->Main().lifetime = 100;
    particles->Emit(1);
    EXPECT_EQ(ColorAfterFrame({}), red);
    canvas->SetMode(CanvasMode::Camera);
    canvas->SetWorldCamera(camera);
    EXPECT_EQ(ColorAfterFrame({}), red);
}

TEST_F(DrawingTest, ShowsFieldsThatAnimationsWrite) {
    SpriteRenderer *renderer = AddSquare(Color::Red);
    EXPECT_EQ(ColorAfterFrame({}), red);
    AnimatedMember::Find(*renderer, "color").Set({0, 0, 1, 1});
    EXPECT_EQ(ColorAfterFrame({}), blue);
    const Owned<Sprite> wide = Sprite::Create(white.get(), {0, 0, 8, 8}, {0.5f, 0.5f}, 2);
    AnimatedMember::Find(*renderer, "sprite").SetSprite(wide.get());
    EXPECT_EQ(ColorAfterFrame({1.5f, 0}), blue);
}

TEST_F(DrawingTest, FollowsTheSizeOfTheWindow) {
    AddSquare(Color::Red, {5, 0});
    EXPECT_EQ(Screen::Orientation(), ScreenOrientation::Portrait);
    window->SetSize({128, 64});
    EXPECT_EQ(Screen::Orientation(), ScreenOrientation::LandscapeLeft);
    EXPECT_FLOAT_EQ(camera->Aspect(), 2);
    EXPECT_EQ(ColorAfterFrame({5, 0}), red);
}

}
