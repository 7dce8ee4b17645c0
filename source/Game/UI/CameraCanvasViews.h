#pragma once

#include "Engine/UI/Screens/CanvasView.h"

namespace Hostside {
class Camera;
}

// Views whose canvas follows a camera.
namespace Tarrowby {

// A canvas in the world that fills the view of the main camera, if that is orthographic. Its elements are a little
// smaller than on Norvex::WorldSpaceCanvasView.
class WorldSpaceCanvasView : public Norvex::CanvasView {
public:
    void SizeForWorldSpaceCanvas(const Camera *cam);

    static void Describe(TypeDescription<WorldSpaceCanvasView> type);

protected:
    void OnStart() override;

private:
    void SizeForMainCamera();
};

// A canvas that fills the view of the main camera or, with useWorldCamera, of the camera whose object has the tag
// "WorldCamera".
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
