#pragma once

#include "Engine/Services/IGameEvent.h"
#include "Engine/Services/IUpdateReceiver.h"
#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Drawing/Camera.h"

#include <map>

namespace Norvex {

class AsyncService;

// Another camera has become the main one, or the main one shows more or less of the world.
struct MainCameraChangedEvent : GameEvent<MainCameraChangedEvent> {
    Ref<Camera> NewMainCamera;
};

// Knows the cameras of the game and which of them is the main one: the one that shows what is played, in which touches
// are looked up and to which canvases are fitted.
class ICameraService {
public:
    virtual ~ICameraService() = default;

    // The main camera, or none where there is no camera service yet.
    static Camera *Main();

    // None between levels.
    virtual Camera *MainCamera() const = 0;
    virtual void RegisterCamera(Camera &camera, bool isMainCamera) = 0;
    // The main camera stays: another one has to take its place first.
    virtual void UnregisterCamera(Camera &camera) = 0;
    virtual Camera *GetCamera(uint32_t instanceID) const = 0;
    virtual void SetRegisteredCameraAsMain(Camera &camera) = 0;
    virtual void SetRegisteredCameraAsMain(uint32_t instanceID) = 0;
    // Half the height of what it shows. Tells of it at once.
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
    // Whether it is registered or not.
    void SetMainCamera(Camera &camera);

    // Looks whether the main camera has been resized.
    void OnUpdate() override;

    static void Describe(TypeDescription<CameraService> type);

private:
    void Announce() const;

    // By instance id. Those that have ended are dropped when another one comes.
    std::map<uint32_t, Ref<Camera>> cameras;
    Ref<Camera> mainCamera;
    float lastMainCameraOrthographicSize = 0;
};

// Makes a camera of the scene known to the service.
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
