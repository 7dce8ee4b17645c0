/*
 * On each bind, gives the number of a map button the flag text material that the current world
 * type's colour options hold for that button's difficulty.
 */
#include "Game/Hud/Skins/DifficultySkins.h"
#include "Game/Map/Objects/LevelButton.h"

#include "Foundation/Describe.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Colours the number on a button of the map by the difficulty of the button's own level.
class LevelButtonUIDifficultySkinComponent final : public BaseUIDifficultySkinComponent {
public:
    // The argument goes unused, since the button knows its own difficulty. Without a button, a
    // label or options for that difficulty, the number keeps the material it has.
    void RefreshOnBind(int32_t) override {
        Label *number = levelButton ? levelButton->LevelText() : nullptr;
        if (!number)
            return;
        if (const auto *options = TryGetCurrentWorldTypeColorOptions(levelButton->LevelDifficulty()))
            number->SetSharedMaterial(options->flagTextMaterial.Get());
    }

    static void Describe(TypeDescription<LevelButtonUIDifficultySkinComponent> type) {
        type.Base<BaseUIDifficultySkinComponent>().Fields<&LevelButtonUIDifficultySkinComponent::levelButton>();
    }

private:
    Ref<LevelButton> levelButton;
};
DESCRIBED_TYPE(LevelButtonUIDifficultySkinComponent, "Tarrowby.UI.Components.LevelButtonUIDifficultySkinComponent")

}
