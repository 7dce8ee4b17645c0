#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Game/UI/AutoRotatingPopup.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Shown when a level was lost. The text depends on the goals of the level. The button for yes plays the level again.
class LoseLevelPopup final : public AutoRotatingPopup<> {
public:
    enum class LevelType : int32_t { Decoration, Ingredient, Waffle };

    void OnShowComplete() override;

    static void Describe(TypeDescription<LoseLevelPopup> type);

protected:
    bool Setup() override;

private:
    // The text for one goal that was not reached.
    struct GoalText {
        std::string goal;
        std::string text;
        static void Describe(TypeDescription<GoalText> type);
    };

    const std::string &FindTextKey() const;
    const GoalText *TextOf(const std::string &goal) const;

    Ref<Norvex::SoundDefinition> tryAgainSound;
    // For each LevelType, the key of its text, and the name of the goal that this text is about. If no other text fits,
    // that of LevelType::Decoration is shown.
    std::vector<std::string> levelTypeTryAgainTextKeys;
    std::vector<std::string> blockNames;
    // The texts for goals that blockNames doesn't contain.
    std::vector<GoalText> goalTexts;
    Ref<Label> levelTypeTryAgainTMP;
};

}
