/*
 * Fills a scene in a single pass of BuildDrawingDemo: camera and sky, a checkered board with
 * pieces, a masked picture, effects, and a card below. Most sprites go through Show, and what
 * covers what is settled by sorting orders, from -10 for the sky to 11 for the card's contents.
 * Nothing is kept between calls, so a second call would add a second set of objects.
 */
#include "Application/Demo/DrawingDemo.h"

#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Drawing/SpriteMask.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

static Sprite *Picture(const std::string &name) {
    return ContentLoader::Current().Load<Sprite>("pictures/" + name).Get();
}

// The name serves twice, as the object's name and as the path below "pictures/".
static SpriteRenderer *Show(const std::string &name, const Vector3 &position, int order = 0) {
    auto *renderer = SceneObject::New(name)->AddComponent<SpriteRenderer>();
    renderer->SetSprite(Picture(name));
    renderer->SetSortingOrder(order);
    renderer->GetTransform()->SetPosition(position);
    return renderer;
}

static void Stretch(SpriteRenderer *renderer, const Vector2 &size) {
    renderer->SetDrawMode(SpriteDrawMode::Sliced);
    renderer->SetSize(size);
}

static void AddCamera() {
    auto *camera = SceneObject::New("Camera")->AddComponent<Camera>();
    camera->Host()->SetTag("MainCamera");
    camera->GetTransform()->SetPosition({0, 0, -10});
    // The orthographic size is half the view's height. On an aspect of 0.5 it is 4.5 / 0.5 = 9,
    // which gives a width of 9; on a wide screen the lower bound of 4.5 wins and more than 9 units
    // show across.
    camera->SetOrthographicSize(std::max(4.5f / camera->Aspect(), 4.5f));
    SpriteRenderer *sky = Show("background/sky", {0, 0, 5}, -10);
    Stretch(sky, {40, camera->OrthographicSize() * 2});
}

static void AddBoard() {
    static constexpr const char *pieces[] = {"strawberry-tart",  "blueberry-muffin",  "lemon-macaron",
                                             "pistachio-eclair", "apricot-croissant", "plum-cupcake"};
    for (int y = -2; y <= 3; ++y) {
        for (int x = -4; x <= 4; ++x) {
            // For negative odd sums the remainder is -1, which still counts as true, so the
            // checkers go on across zero.
            Show((x + y) % 2 ? "board/tile-dark" : "board/tile-light", Vector3(Vector2(Vector2Int(x, y))), -1);
            // 60 is a multiple of 6, so it leaves the pattern alone but keeps the remainder from
            // going negative. The lowest sum is -23, at x = -4 and y = 3; 37 % 6 then picks piece
            // 1.
            const int kind = (x * 5 + y * 3 + x * y + 60) % 6;
            // Pieces share sorting order 0. The tiny step in z puts each lower row slightly nearer
            // to the camera at z = -10.
            Show("pieces/" + std::string(pieces[kind]), {float(x), float(y), -0.1f + 0.00001f * float(y)});
        }
    }
}

static void AddMaskedSprites() {
    auto *mask = SceneObject::New("Mask")->AddComponent<SpriteMask>();
    mask->SetSprite(Picture("effects/heart"));
    mask->GetTransform()->SetPosition({-2.5f, 1.5f, 0});
    mask->GetTransform()->SetLocalScale(Vector3::One * 5);
    SpriteRenderer *inside = Show("background/island-bakery", {-2.5f, 1.5f, 0}, 2);
    inside->SetMaskInteraction(SpriteMaskInteraction::VisibleInsideMask);
}

static void AddEffects() {
    SpriteRenderer *glow = Show("effects/glow", {2, 1, 0}, 3);
    glow->GetTransform()->SetLocalScale(Vector3::One * 2.5f);
    glow->Material()->SetBlend(BlendMode::Additive);

    auto *stars = SceneObject::New("Stars")->AddComponent<ParticleSystem>();
    stars->SetSortingOrder(4);
    stars->GetTransform()->SetPosition({2, 1, 0});
    // It must stay a reference: the settings below have to reach the system itself, not a copy.
    ParticleSystem::Settings &settings = stars->Main();
    settings.sprite = Picture("effects/star");
    settings.loops = true;
    settings.bursts = {{.count = 30}};
    settings.shape = ParticleShape::Circle;
    settings.lifetime = {0.6f, 1.2f};
    settings.speed = {2, 5};
    settings.size = {0.2f, 0.5f};
    settings.spin = {-200, 200};
    settings.gravity = 0.6f;
    settings.color = Color::Yellow;
    settings.colorOverLifetime = Gradient(Color::White, Color::White.WithAlpha(0));

    auto *line = SceneObject::New("Line")->AddComponent<LineRenderer>();
    line->SetSortingOrder(5);
    line->SetPositions({{-4, -2}, {-2, -1}, {0, -2}, {2, -1}, {4, -2}});
    line->SetColorGradient({Color::White, Color::Red});
}

static void AddCard() {
    // Orders 10 and 11 lift the card above the line's 5, and the button and coin above the card.
    Stretch(Show("ui/card", {0, -3.4f, 0}, 10), {6, 1.7f});
    Stretch(Show("ui/button-main", {0.6f, -3.4f, 0}, 11), {3, 1});
    Show("ui/coin", {-2, -3.4f, 0}, 11);
}

void BuildDrawingDemo() {
    AddCamera();
    AddBoard();
    AddMaskedSprites();
    AddEffects();
    AddCard();
}

}
