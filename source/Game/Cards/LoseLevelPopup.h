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
    // What is said of one goal while it is still open.
    struct GoalText {
        std::string goal;
        std::string text;
        static void Describe(TypeDescription<GoalText> type);
    };

    const std::string &FindTextKey() const;
    const GoalText *TextOf(const std::string &goal) const;

    Ref<Norvex::SoundDefinition> tryAgainSound;
    // Both by level type. Levels whose goals nothing stands for are decoration levels.
    std::vector<std::string> levelTypeTryAgainTextKeys;
    std::vector<std::string> blockNames;
    // Other goals that have a text of their own.
    std::vector<GoalText> goalTexts;
    Ref<Label> levelTypeTryAgainTMP;
};

}
