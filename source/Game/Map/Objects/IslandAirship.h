#pragma once

#include "Game/Map/Objects/AirshipBehaviour.h"
#include "Game/Map/Objects/IslandObject.h"

#include "Hostside/Animation/NameHash.h"

#include <optional>

namespace Hostside {
class Animator;
class Image;
class ParticleSystem;
class RectTransform;
}
namespace Norvex {
class CanvasView;
class Tweener;
}

namespace Tarrowby {

// The player's marker on the map. It stands on the road, and the model of the chosen airship floats above it.
class IslandAirship final : public IslandObject {
public:
    // Triggers of the animator.
    static constexpr std::string_view AIRSHIP_TO_RAINBOW_RUN = "AirshipToRainbowRun";
    static constexpr std::string_view AIRSHIP_FROM_RAINBOW_RUN = "AirshipFromRainbowRun";
    // States of the animator.
    const NameHash SwapOutAnimationHash = "SwapOutAnimation";
    const NameHash SwapInAnimationHash = "SwapInAnimation";

    // The model that is shown, and the one that is on its way out.
    Ref<AirshipBehaviour> CurrentShip;
    Ref<AirshipBehaviour> LastShip;

    // Shows this airship once its model has loaded, unless another airship has been requested by then.
    void SetShip(const std::string &key);
    // Does the same as SetShip, with an animation if it can be seen.
    void SwapShip(const std::string &key);
    // Called at the end of the clip that takes the old model away.
    void HandleSwapOutAnimationComplete();

    void SetIslandObjectData(int32_t identifier, const Vector3 &position, const Vector3 &scale, float angle) override;
    // The height above the airship's place.
    void SetAirshipHeight(float height);
    Routine LandAirship(Ref<IslandObject> target);
    void AirshipToRainbowRun();
    void AirshipFromRainbowRun();

    static void Describe(TypeDescription<IslandAirship> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStart() override;

private:
    using Arrival = void (IslandAirship::*)(const std::string &key, SceneObject &instance);

    void RequestShip(const std::string &key, Arrival onArrival);
    void OnShipSet(const std::string &key, SceneObject &instance);
    void OnShipSwapped(const std::string &key, SceneObject &instance);
    // Returns false for a model that is no longer wanted, and destroys it.
    bool Accept(const std::string &key, SceneObject &instance);
    void DestroyLastShip();

    // Shows the tier of the win streak.
    Ref<Image> airshipArrow;
    Ref<Norvex::Tweener> landingTweener;
    Ref<Norvex::Tweener> scaleTweener;
    Ref<Animator> airshipContainerAnimator;
    Ref<Norvex::CanvasView> airshipBindingCanvasView;
    Ref<RectTransform> shipAttachmentPoint;
    Ref<ParticleSystem> rainbowRunParticleSystem;
    Ref<RectTransform> rootTransform;
    Ref<SceneObject> toggleVfxA;

    std::optional<std::string> currentLoadingShipKey;
    bool translateTweenerIsActive = false;
    bool scaleTweenerIsActive = false;
};

}
