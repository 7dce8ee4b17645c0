#include "Game/Hud/LevelTexts.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelDefinition.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

namespace {

constexpr std::string_view LEVEL_TITLE_KEY = "level_title_v0";

ILevelDataPayload &Payload() { return *Norvex::ServiceRef<ILevelDataPayload>(); }

void Show(const Ref<Label> &label, const std::string &text) {
    if (!label)
        return;
    label->SetEnabled(!text.empty());
    label->SetText(text);
}

}

void LevelTitleBar::Bind() {
    levelLabel->SetText(Services::Translation()->Translate(LEVEL_TITLE_KEY, Payload().CurrentLevel()));
}

std::string LevelDifficultyTextBinder::GetTextKey(int32_t levelDifficulty) const {
    for (const LevelDifficultyTextMapping &mapping : levelDifficultyTextMappings) {
        if (mapping.LevelDifficulty == levelDifficulty)
            return mapping.TextKey;
    }
    return {};
}

void LevelDifficultyTextBinder::Bind() {
    const int32_t number = Payload().CurrentLevel();
    const int32_t difficulty = Payload().DifficultyIndicator();
    const std::string key = GetTextKey(difficulty);
    const bool isHard = difficulty != 0;
    Show(defaultTextMesh, isHard ? "" : Services::Translation()->Translate(key, number));
    Show(hardExtremeNumberTextMesh, isHard ? std::to_string(number) : "");
    Show(hardExtremeTextMesh, isHard ? Services::Translation()->Translate(key) : "");
}

void InLevelGoalTextBinder::Bind() {
    const LevelDefinition *level = Payload().GetLevelDefinition();
    const bool isWaffle = level && level->GameMode() == "Waffle";
    goalText->SetText(
        Services::Translation()->Translate(isWaffle ? waffleGameModeTranslationKey : ingredientGameModeTranslationKey));
}

void LevelTitleBar::Describe(TypeDescription<LevelTitleBar> type) {
    type.Base<AbstractBindableComponent>().Field<&LevelTitleBar::levelLabel>("levelLabel");
}
void LevelDifficultyTextBinder::LevelDifficultyTextMapping::Describe(TypeDescription<LevelDifficultyTextMapping> type) {
    type.Field<&LevelDifficultyTextMapping::LevelDifficulty>("LevelDifficulty")
        .Field<&LevelDifficultyTextMapping::TextKey>("TextKey");
}
void LevelDifficultyTextBinder::Describe(TypeDescription<LevelDifficultyTextBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Field<&LevelDifficultyTextBinder::defaultTextMesh>("defaultTextMesh")
        .Field<&LevelDifficultyTextBinder::hardExtremeNumberTextMesh>("hardExtremeNumberTextMesh")
        .Field<&LevelDifficultyTextBinder::hardExtremeTextMesh>("hardExtremeTextMesh")
        .Field<&LevelDifficultyTextBinder::levelDifficultyTextMappings>("levelDifficultyTextMappings");
}
void InLevelGoalTextBinder::Describe(TypeDescription<InLevelGoalTextBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Field<&InLevelGoalTextBinder::goalText>("goalText")
        .Field<&InLevelGoalTextBinder::ingredientGameModeTranslationKey>("ingredientGameModeTranslationKey")
        .Field<&InLevelGoalTextBinder::waffleGameModeTranslationKey>("waffleGameModeTranslationKey");
}
DESCRIBED_TYPE(LevelTitleBar, "Tarrowby.UI.Components.LevelTitleBar")
DESCRIBED_TYPE(LevelDifficultyTextBinder, "Tarrowby.UI.Components.LevelDifficultyTextBinder")
DESCRIBED_TYPE(InLevelGoalTextBinder, "Tarrowby.UI.Components.InLevelGoalTextBinder")

}
