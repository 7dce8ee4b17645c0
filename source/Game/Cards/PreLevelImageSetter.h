#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// A component of a quest's model: the picture that the quest gives to the popup before a level.
class PreLevelImageSetterConfig final : public DataAsset {
public:
    WeakReference preLevelSpriteRef;
    std::vector<Ref<Norvex::AssetValidator>> dataValidators;
    // The highest priority wins, and of equal ones the last. One below 0 never wins.
    int32_t priority = 0;
    // Hides the figure in front of the picture.
    bool removeRuloImage = false;

    // True while all validators are valid.
    bool IsValid() const;

    static void Describe(TypeDescription<PreLevelImageSetterConfig> type);
};

// Gives the popup before a level the picture of a running quest, or its usual one.
class PreLevelImageSetter final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<PreLevelImageSetter> type);

private:
    Ref<Image> background;
    // May be null.
    Ref<SceneObject> ruloContainer;
    Ref<Sprite> defaultSprite;

    // Changes with each binding, so that a picture that was loaded for an earlier one is ignored.
    uint32_t binding = 0;
};

}
