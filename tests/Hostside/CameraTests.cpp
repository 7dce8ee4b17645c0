/*
 * Checks the camera's conversions between world, viewport and screen, the lookup of the main
 * camera, and a frame that runs without graphics. Every test starts from the same camera at (1, 2,
 * -10) on a screen twice as wide as it is high. The expected numbers are worked out from these
 * values, so a change to the fixture changes them too.
 */
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/Mesh.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Drawing/SpriteMask.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/StageFixture.h"
#include "Hostside/Window/Screen.h"

namespace {

// Tests of the camera's calculations, which need no window.
class CameraTest : public StageTest {
protected:
    CameraTest() {
        Screen::SetSize({400, 200});
        camera = SceneObject::New("Camera")->AddComponent<Camera>();
        camera->GetTransform()->SetPosition({1, 2, -10});
        // Half the height of the view is 5 units, so half its width is 5 * 400 / 200 = 10.
        camera->SetOrthographicSize(5);
    }
    Camera *camera;
};

TEST_F(CameraTest, ConvertsBetweenWorldViewportAndScreen) {
    EXPECT_EQ(camera->WorldToScreenPoint({1, 2, 0}), Vector3(200, 100, 10));
    // 10 to the right is the right edge and 5 down the lower one. The third number is the depth,
    // -5 - -10 = 5.
    EXPECT_EQ(camera->WorldToViewportPoint({11, -3, -5}), Vector3(1, 0, 5));
    EXPECT_EQ(camera->ScreenToWorldPoint({0, 200, 10}), Vector3(-9, 7, 0));

    camera->SetOrthographic(false);
    camera->SetFieldOfView(90);
    // At 90 degrees half the height equals the depth. At depth 10 the upper right corner is (1 +
    // 20, 2 + 10).
    EXPECT_EQ(camera->WorldToViewportPoint({21, 12, 0}), Vector3(1, 1, 10));
    const Ray ray = camera->ScreenPointToRay({400, 100});
    EXPECT_EQ(ray.direction, Vector3(2, 0, 1).Normalized());
    // The ray starts on the near plane and gains 1 / sqrt(5) of depth per unit of length, so it
    // ends at depth 10.
    EXPECT_EQ(ray.PointAt((10 - camera->NearClip()) * std::sqrt(5.0f)), Vector3(21, 2, 0));

    // With a turned camera that fills a part of the screen, converting a point there and back gives the same point.
    camera->GetTransform()->SetEulerAngles({20, 30, 40});
    camera->SetViewportRect({0.5f, 0, 0.5f, 1});
    for (const bool isOrthographic : {false, true}) {
        camera->SetOrthographic(isOrthographic);
        const Vector3 point(1.5f, 2.5f, 3);
        EXPECT_LT(Math::Distance(camera->ScreenToWorldPoint(camera->WorldToScreenPoint(point)), point), 1e-4f);
        // The matrices for drawing give the same point.
        const Vector3 drawn = (camera->Projection() * camera->WorldToCamera()).ProjectPoint(point);
        // The viewport runs from 0 to 1, the space for drawing from -1 to 1.
        const Vector3 seen = camera->WorldToViewportPoint(point);
        EXPECT_NEAR(drawn.x, seen.x * 2 - 1, 1e-4f);
        EXPECT_NEAR(drawn.y, seen.y * 2 - 1, 1e-4f);
    }
}

TEST_F(CameraTest, MainOneHasTheTagAndMayBeMissing) {
    EXPECT_EQ(Camera::Main(), nullptr);
    camera->Host()->SetTag("MainCamera");
    EXPECT_EQ(Camera::Main(), camera);
    camera->Host()->SetActive(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

TEST_F(CameraTest, EverythingRunsWithoutGraphics) {
    const Owned<Texture2D> texture = Texture2D::Create(4, 4);
    const Owned<Sprite> sprite = Sprite::Create(texture.get(), {0, 0, 4, 4});
    SceneObject *object = SceneObject::New("Everything");
    object->AddComponent<SpriteRenderer>()->SetSprite(sprite.get());
    object->AddComponent<SpriteMask>()->SetSprite(sprite.get());
    object->AddComponent<MeshRenderer>();
    object->AddComponent<TrailRenderer>();
    object->AddComponent<ParticleSystem>()->Main().rate = 100;
    const Owned<RenderTexture> target = RenderTexture::Create(8, 8);
    camera->SetTargetTexture(target.get());
    Step(5);
    camera->Render();
    texture->ReadPixels(target.get(), {0, 0, 4, 4});
    EXPECT_EQ(texture->GetPixel(0, 0), Color::Clear);
}

}
