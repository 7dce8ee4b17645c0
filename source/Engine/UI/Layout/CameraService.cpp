/*
 * Keeps a registry of cameras by instance id and remembers which one is the main camera. Each way
 * of choosing a main camera ends in SetMainCamera, which tells the rest of the game through an
 * event. Changes of its orthographic size are found by comparing it with the last announced size
 * on every update, so they are noticed even if somebody sets the size on the camera directly.
 */
#include "Engine/UI/Layout/CameraService.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Norvex {

static TypedLogger &Logger() { return Services::GetLogger<CameraService>(); }

Camera *ICameraService::Main() {
    const auto *cameras = Services::Container().ResolveOpt<ICameraService>();
    return cameras ? cameras->MainCamera() : nullptr;
}

CameraService::CameraService(AsyncService &asyncService) { asyncService.AddUpdateReceiver(*this); }

void CameraService::RegisterCamera(Camera &camera, bool isMainCamera) {
    // Comes before the insertion, because try_emplace doesn't replace an entry: a destroyed camera
    // would keep its id occupied.
    std::erase_if(cameras, [](const auto &entry) { return !entry.second; });
    // A second registration ends here, before isMainCamera is considered. To make a registered
    // camera the main one, call SetRegisteredCameraAsMain.
    if (!cameras.try_emplace(camera.InstanceId(), &camera).second) {
        Logger().Warn("CameraManager: Tried to register an already registered Camera.");
        return;
    }
    if (isMainCamera)
        SetMainCamera(camera);
}

void CameraService::UnregisterCamera(Camera &camera) {
    if (!GetCamera(camera.InstanceId())) {
        Logger().Warn("No matching camera to unregister.");
    } else if (mainCamera != &camera) {
        cameras.erase(camera.InstanceId());
    } else {
        Logger().Error("Trying to unregister the main camera, you must set a new main camera before unregistering the "
                       "current main camera.");
    }
}

// Returns null both for an unknown id and for a camera that has been destroyed since it was
// registered.
Camera *CameraService::GetCamera(uint32_t instanceID) const {
    const auto found = cameras.find(instanceID);
    return found == cameras.end() ? nullptr : found->second.Get();
}

void CameraService::SetRegisteredCameraAsMain(Camera &camera) {
    if (GetCamera(camera.InstanceId()))
        SetMainCamera(camera);
    else
        Logger().Error("The given camera is not registered: {0}", camera.Name());
}

void CameraService::SetRegisteredCameraAsMain(uint32_t instanceID) {
    if (Camera *camera = GetCamera(instanceID))
        SetMainCamera(*camera);
    else
        Logger().Error("Could not find registered camera with instance ID {0}", instanceID);
}

// Sends the event even if this camera already is the main one. The last announced size stays as it
// was: if that was 5 and the new orthographic camera has 8, the next OnUpdate sends a second
// event.
void CameraService::SetMainCamera(Camera &camera) {
    mainCamera = &camera;
    Announce();
}

void CameraService::SetMainCameraSize(float orthographicSize) {
    if (!mainCamera)
        return;
    mainCamera->SetOrthographicSize(orthographicSize);
    // Runs the check now instead of at the next update. It sends nothing if the size is about the
    // same as the last announced one, or if the camera isn't orthographic.
    OnUpdate();
}

void CameraService::OnUpdate() {
    if (!mainCamera || !mainCamera->IsOrthographic() ||
        Math::Approximately(mainCamera->OrthographicSize(), lastMainCameraOrthographicSize))
        return;
    // Stored before the event goes out, so a handler that sets the same size again doesn't cause
    // another event.
    lastMainCameraOrthographicSize = mainCamera->OrthographicSize();
    Announce();
}

void CameraService::Announce() const {
    MainCameraChangedEvent event;
    event.NewMainCamera = mainCamera;
    Services::Event()->Dispatch(event);
}

void RegisterCamera::OnCreated() {
    CoreBehaviour::OnCreated();
    if (cameraToRegister)
        ServiceRef<ICameraService>()->RegisterCamera(*cameraToRegister, isMainCamera);
}

void CameraService::Describe(TypeDescription<CameraService> type) {
    type.Interface<ICameraService>().Constructor<AsyncService &>();
}
void RegisterCamera::Describe(TypeDescription<RegisterCamera> type) {
    type.Base<CoreBehaviour>().Fields<&RegisterCamera::cameraToRegister, &RegisterCamera::isMainCamera>();
}
DESCRIBED_TYPE(CameraService, "Norvex.CameraService")
DESCRIBED_TYPE(RegisterCamera, "Norvex.RegisterCamera")

}
