#pragma once

#include "Engine/UI/Binding/BindableComponents.h"
#include "Hostside/Text/Label.h"

// Labels that name a level. In the rainbow run it is called a round.
namespace Tarrowby {

// Names the next level that the player can play. If the configuration says so, a hard level has a smaller title, with
// the difficulty beside the title.
class LevelTextBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override { SetUnlockedLevelText(); }
    void Unbind() override;
    void SetUnlockedLevelText();

    static void Describe(TypeDescription<LevelTextBinder> type);

protected:
    void OnCreated() override;

private:
    // Shows the difficulty set by the level's designer.
    void ShowDifficulty(int32_t difficulty) const;

    Ref<Label> textMesh;
    Ref<Label> levelSmallText;
    Ref<Label> levelDifficultyText;

    std::string defaultText;
};

// Names the level that was chosen: "Level 12"
class LevelTitleBar final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<LevelTitleBar> type);

private:
    Ref<Label> levelLabel;
};

// Names the chosen level. A hard one has its number and its difficulty in labels of their own.
class LevelDifficultyTextBinder final : public Norvex::AbstractBindableComponent {
public:
    struct LevelDifficultyTextMapping {
        int32_t LevelDifficulty = 0;
        std::string TextKey;
        static void Describe(TypeDescription<LevelDifficultyTextMapping> type);
    };

    // Empty for a difficulty without a text.
    std::string GetTextKey(int32_t levelDifficulty) const;

    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<LevelDifficultyTextBinder> type);

private:
    Ref<Label> defaultTextMesh;
    Ref<Label> hardExtremeNumberTextMesh;
    Ref<Label> hardExtremeTextMesh;
    std::vector<LevelDifficultyTextMapping> levelDifficultyTextMappings;
};

// Says what is to be done in the chosen level, by its game mode.
class InLevelGoalTextBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<InLevelGoalTextBinder> type);

private:
    Ref<Label> goalText;
    std::string ingredientGameModeTranslationKey;
    std::string waffleGameModeTranslationKey;
};

}
