#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/Camera.h"

namespace Norvex {

// Shows the child objects of a camera in an image. No other camera sees them.
class RenderToRawImage final : public Component {
public:
    static void Describe(TypeDescription<RenderToRawImage> type);

protected:
    void OnDestroyed() override;

private:
    void OnUpdate() override;
    void SetUpCamera();
    void MakeTexture();
    void DestroyTexture();

    Ref<Camera> cameraComponent;
    // The texture's side is 2 to the power of this, in pixels.
    int32_t resolutionDetail = 9;
    // By default the image on the same object.
    Ref<RawImage> image;

    Owned<RenderTexture> renderTexture;
    Ref<Camera> priorCamera;
    int32_t priorResolutionDetail = -1;
};

// Gives the follower cameras the position, rotation and size of the leader.
class CameraSynchronizer final : public Component {
public:
    static void Describe(TypeDescription<CameraSynchronizer> type);

private:
    void OnUpdate() override;

    Ref<Camera> leader;
    std::vector<Ref<Camera>> followers;
};

}
