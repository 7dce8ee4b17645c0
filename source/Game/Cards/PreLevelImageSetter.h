#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/Utilities/Validators.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

// A component of a quest's model: how the quest dresses the card before a level.
class PreLevelImageSetterConfig final : public DataAsset {
public:
    WeakReference preLevelSpriteRef;
    std::vector<Ref<Norvex::AssetValidator>> dataValidators;
    // The highest wins, and of equals the last. One below 0 never does.
    int32_t priority = 0;
    // Hides the figure in front of the picture.
    bool removeRuloImage = false;

    // While all validators are.
    bool IsValid() const;

    static void Describe(TypeDescription<PreLevelImageSetterConfig> type);
};

// Gives the card the picture of a running quest, or its usual one.
class PreLevelImageSetter final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<PreLevelImageSetter> type);

private:
    Ref<Image> background;
    // May be none.
    Ref<SceneObject> ruloContainer;
    Ref<Sprite> defaultSprite;

    // The picture of an earlier binding changes nothing.
    uint32_t binding = 0;
};

}
