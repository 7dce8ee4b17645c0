#pragma once

#include "Game/Airships/IAirshipService.h"
#include "Hostside/Scene/Component.h"

namespace Norvex {
class SpriteAnimator;
}

// Components on the models of airships.
namespace Tarrowby {

// Belongs on an airship's model and tells which airship it is. AirshipFactory sets AirshipDefinition.
class AirshipBehaviour : public Component {
public:
    Ref<const AirshipDefinitionBase> AirshipDefinition;
    std::string AirshipKey() const { return AirshipDefinition ? AirshipDefinition->AirshipKey() : ""; }

    static void Describe(TypeDescription<AirshipBehaviour> type);
};

class WendalAirshipBehaviour final : public AirshipBehaviour {
public:
    int32_t ChallengeIndex() const { return Definition() ? Definition()->ChallengeIndex() : -1; }
    std::string FlavorTextKey() const { return Definition() ? Definition()->FlavorTextKey() : ""; }

    static void Describe(TypeDescription<WendalAirshipBehaviour> type);

private:
    const WendalAirshipDefinition *Definition() const;
};

// Chooses between two looks of the model, as the configuration says. All fields may be null.
class AirshipABTester final : public Component {
public:
    void ToggleIslandVfx(bool isOn);
    static void Describe(TypeDescription<AirshipABTester> type);

protected:
    void OnCreated() override;

private:
    Ref<SceneObject> toggleVfxB;
    Ref<SceneObject> toggleAirshipA;
    Ref<SceneObject> toggleAirshipB;
    Ref<Norvex::SpriteAnimator> airshipASpriteAnimator;
    Ref<Norvex::SpriteAnimator> airshipBSpriteAnimator;
};

}
