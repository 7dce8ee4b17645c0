#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Drawing/Camera.h"

#include <map>

namespace Norvex {

class AsyncService;

// Sent when another camera has become the main one, or when the main camera's size has changed.
struct MainCameraChangedEvent : GameEvent<MainCameraChangedEvent> {
    Ref<Camera> NewMainCamera;
};

// Knows the cameras of the game, and which of them is the main one: it shows the running game, converts the positions
// of touches, and canvases are fitted to it.
class ICameraService {
public:
    virtual ~ICameraService() = default;

    // Returns the main camera; null if there is no camera service yet.
    static Camera *Main();

    // Null between levels.
    virtual Camera *MainCamera() const = 0;
    virtual void RegisterCamera(Camera &camera, bool isMainCamera) = 0;
    // The main camera can't be removed: another one must replace it first.
    virtual void UnregisterCamera(Camera &camera) = 0;
    virtual Camera *GetCamera(uint32_t instanceID) const = 0;
    virtual void SetRegisteredCameraAsMain(Camera &camera) = 0;
    virtual void SetRegisteredCameraAsMain(uint32_t instanceID) = 0;
    // Sets half the height of the visible area, and sends a MainCameraChangedEvent at once.
    virtual void SetMainCameraSize(float orthographicSize) = 0;
};

class CameraService final : public Target, public ICameraService, public IUpdateReceiver {
public:
    explicit CameraService(AsyncService &asyncService);

    Camera *MainCamera() const override { return mainCamera.Get(); }
    void RegisterCamera(Camera &camera, bool isMainCamera) override;
    void UnregisterCamera(Camera &camera) override;
    Camera *GetCamera(uint32_t instanceID) const override;
    void SetRegisteredCameraAsMain(Camera &camera) override;
    void SetRegisteredCameraAsMain(uint32_t instanceID) override;
    void SetMainCameraSize(float orthographicSize) override;
    // The camera need not be registered.
    void SetMainCamera(Camera &camera);

    // Checks whether the size of the main camera has changed.
    void OnUpdate() override;

    static void Describe(TypeDescription<CameraService> type);

private:
    void Announce() const;

    // By instance id. Destroyed cameras are removed when a new one is registered.
    std::map<uint32_t, Ref<Camera>> cameras;
    Ref<Camera> mainCamera;
    float lastMainCameraOrthographicSize = 0;
};

class RegisterCamera final : public CoreBehaviour {
public:
    static void Describe(TypeDescription<RegisterCamera> type);

protected:
    void OnCreated() override;

private:
    Ref<Camera> cameraToRegister;
    bool isMainCamera = false;
};

}
