#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Drawing/Camera.h"

namespace Norvex {

// Shows what a camera sees of the things below it. Camera and things are taken out of everybody else's sight.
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
    // The texture's side has 2 to the power of this pixels.
    int32_t resolutionDetail = 9;
    // By default the one beside it.
    Ref<RawImage> image;

    Owned<RenderTexture> renderTexture;
    Ref<Camera> priorCamera;
    int32_t priorResolutionDetail = -1;
};

// Has other cameras see what one sees.
class CameraSynchronizer final : public Component {
public:
    static void Describe(TypeDescription<CameraSynchronizer> type);

private:
    void OnUpdate() override;

    Ref<Camera> leader;
    std::vector<Ref<Camera>> followers;
};

}
