#pragma once

#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/StageFixture.h"
#include "Hostside/Window/Screen.h"
#include "Hostside/Window/Window.h"

#include <filesystem>
#include <memory>
#include <string>

// For tests that look at pixels. The screen has 64 by 64 of them and shows 8 by 8 units around the middle. All tests
// draw in the same window, since drivers are slow to start.
class DrawingTest : public StageTest {
protected:
    static void SetUpTestSuite() {
        window = std::make_unique<Window>(Window::Options{.size = {64, 64}, .isOffscreen = true});
    }
    static void TearDownTestSuite() { window = nullptr; }

    DrawingTest() {
        window->SetSize({64, 64});
        camera = SceneObject::New("Camera")->AddComponent<Camera>();
        camera->Host()->SetTag("MainCamera");
        camera->GetTransform()->SetPosition({0, 0, -10});
        camera->SetOrthographicSize(4);
        white = Texture2D::Create(8, 8);
        white->SetPixels(std::vector<Color32>(64, Color32(255, 255, 255)));
        square = Sprite::Create(white.get(), {0, 0, 8, 8}, {0.5f, 0.5f}, 8);
    }

    // A square of one unit.
    SpriteRenderer *AddSquare(const Color &color, const Vector3 &position = {}, Transform *parent = nullptr) {
        auto *renderer = SceneObject::New("Square", parent)->AddComponent<SpriteRenderer>();
        renderer->GetTransform()->SetPosition(position);
        renderer->SetSprite(square.get());
        renderer->SetColor(color);
        return renderer;
    }

    // What the last frame shows at a point of the world.
    std::string ColorAt(const Vector3 &world) {
        const Vector3 pixel = camera->WorldToScreenPoint(world);
        return ToText(Texture2D::OfScreen()->GetPixel(int(pixel.x), int(pixel.y)));
    }
    std::string ColorAfterFrame(const Vector3 &world) {
        Step();
        return ColorAt(world);
    }

    static inline std::unique_ptr<Window> window;
    Camera *camera;
    Owned<Texture2D> white;
    Owned<Sprite> square;
};
