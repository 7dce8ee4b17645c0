#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Game/UI/AutoRotatingPopup.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// A level was lost. What the popup says depends on what the level was about. The answer yes plays it again.
class LoseLevelPopup final : public AutoRotatingPopup<> {
public:
    enum class LevelType : int32_t { Decoration, Ingredient, Waffle };

    void OnShowComplete() override;

    static void Describe(TypeDescription<LoseLevelPopup> type);

protected:
    bool Setup() override;

private:
    LevelType FindLevelType() const;

    Ref<Norvex::SoundDefinition> tryAgainSound;
    // Both by level type, followed by other goals that have a text of their own. Levels whose goals nothing stands for
    // are decoration levels.
    std::vector<std::string> levelTypeTryAgainTextKeys;
    std::vector<std::string> blockNames;
    Ref<Label> levelTypeTryAgainTMP;
};

}
