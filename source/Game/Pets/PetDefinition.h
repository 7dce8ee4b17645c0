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

    // From which it comes: that of the first map that holds, else what the live configuration says, else its own. Below
    // 0 it comes at once.
    int32_t UnlockLevel() const;
    // The template, where the new model isn't used.
    AvatarView *GetUiView() const;
    // Calls back with a copy, or none for a pet without a view: within the call, or once the new model has been loaded.
    // Nobody hears of it when the parent has gone meanwhile.
    void InstantiateTemplateAndGetAvatarView(Transform &parent, const ViewCreated &callback) const;

    static void Describe(TypeDescription<PetDefinition> type);

    Ref<Hostside::Sprite> uiObjectiveThumbNail;
    // Introduces it in its first level. It may be none.
    Ref<Norvex::TutorialDefinition> tutorial;
    // Added to what a level gives it.
    float suggestionWeightBonus = 0;

private:
    Ref<AvatarView> uiView;
    // With the new animation, where the live configuration has that for the key.
    Ref<AvatarView> newUiView;
    std::string key;
    WeakReference newModelTemplate;
    int32_t unlockLevel = -1;
    std::vector<UnlockLevelMap> unlockLevelMaps;
};

}
