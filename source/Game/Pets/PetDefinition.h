#pragma once

#include "Game/Pets/AvatarView.h"

#include "Engine/Utilities/Validators.h"
#include "Foundation/Signal.h"

namespace Norvex {
class TutorialDefinition;
}

namespace Tarrowby {

class PetDefinition final : public AvatarDefinition {
public:
    struct UnlockLevelMap {
        Ref<Norvex::AssetValidator> Validator;
        int32_t UnlockLevel = 0;
        static void Describe(TypeDescription<UnlockLevelMap> type);
    };
    using ViewCreated = Delegate<void(AvatarView *view)>;

    // The level at which the player gets the pet: that of the first valid entry in unlockLevelMaps, otherwise that of
    // the live configuration, otherwise the pet's own. Negative means as soon as possible.
    int32_t UnlockLevel() const;
    // Returns the template of the view: newUiView or uiView. Ignores newModelTemplate.
    AvatarView *GetUiView() const;
    // Calls back with a new view, or null for a pet without one, either at once or when the new model has been loaded.
    // Doesn't call back if the parent has been destroyed by then.
    void InstantiateTemplateAndGetAvatarView(Transform &parent, const ViewCreated &callback) const;

    static void Describe(TypeDescription<PetDefinition> type);

    Ref<Hostside::Sprite> uiObjectiveThumbNail;
    // Introduces the pet in its first level. May be null.
    Ref<Norvex::TutorialDefinition> tutorial;
    // Added to the score by which pets are suggested for a level.
    float suggestionWeightBonus = 0;

private:
    Ref<AvatarView> uiView;
    // The view with the new animation, used if the live configuration switches that on for this pet's key.
    Ref<AvatarView> newUiView;
    std::string key;
    WeakReference newModelTemplate;
    int32_t unlockLevel = -1;
    std::vector<UnlockLevelMap> unlockLevelMaps;
};

}
