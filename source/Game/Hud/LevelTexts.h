#pragma once

#include "Engine/UI/Binding/BindableComponents.h"
#include "Hostside/Text/Label.h"

// Labels that name a level. In the rainbow run it is called a round.
namespace Tarrowby {

// The next one that the player can play. If the configuration says so, a hard one has a smaller title, and its
// difficulty beside that.
class LevelTextBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override { SetUnlockedLevelText(); }
    void Unbind() override;
    void SetUnlockedLevelText();

    static void Describe(TypeDescription<LevelTextBinder> type);

protected:
    void OnCreated() override;

private:
    // As its designer marked it.
    void ShowDifficulty(int32_t difficulty) const;

    Ref<Label> textMesh;
    Ref<Label> levelSmallText;
    Ref<Label> levelDifficultyText;

    std::string defaultText;
};

// The one that was chosen to be played: "Level 12"
class LevelTitleBar final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<LevelTitleBar> type);

private:
    Ref<Label> levelLabel;
};

// The same, but a hard level has its number and its difficulty in labels of their own.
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

// What is to be done in levels of this kind.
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
