#pragma once

#include "Game/Boosters/PreGameBoosterButton.h"
#include "Game/Levels/SpriteDictionaries.h"
#include "Game/UI/BasePopup.h"

#include <map>

namespace Tarrowby {

// The last stop before a level: what is to be done there, and which boosters to take along. The answer yes plays it.
class PreLevelPopup final : public BasePopup<> {
public:
    static void Describe(TypeDescription<PreLevelPopup> type);

protected:
    bool Setup() override;

private:
    using Buttons = std::vector<Ref<PreGameBoosterButton>>;

    // So that two rows are about as long.
    static size_t GetFirstRowCapacity(size_t boosters) { return boosters == 5 || boosters == 6 ? 3 : 4; }
    void SetupPreGameBoosterButtons();
    void SetupMainPanel();

    Buttons preGameBoosterButtonsRow1;
    Buttons preGameBoosterButtonsRow2;
    Ref<SceneObject> row2;
    Ref<BoosterSpriteDictionary> pregameBoosterSpriteDictionary;
    // Seen before hard levels.
    Ref<SceneObject> difficultyObj;
    Ref<Label> mainButtonLabel;
};

}
