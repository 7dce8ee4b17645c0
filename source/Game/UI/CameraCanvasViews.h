#pragma once

#include "Engine/UI/Screens/CanvasView.h"

namespace Hostside {
class Camera;
}

// Views whose canvas follows a camera.
namespace Tarrowby {

// A canvas that stands in the world before an orthographic camera. Its elements keep their size on every screen, and
// have more room around them than on the engine's view of the same name.
class WorldSpaceCanvasView : public Norvex::CanvasView {
public:
    void SizeForWorldSpaceCanvas(const Camera *cam);

    static void Describe(TypeDescription<WorldSpaceCanvasView> type);

protected:
    void OnStart() override;

private:
    void SizeForMainCamera();
};

// A canvas that fills the view of the main camera, or of the one whose object has the tag "WorldCamera".
class ScreenSpaceCameraView : public Norvex::CanvasView {
public:
    void SetWorldCamera();

    static void Describe(TypeDescription<ScreenSpaceCameraView> type);

protected:
    void OnCreated() override;

private:
    bool useWorldCamera = false;
};

}
