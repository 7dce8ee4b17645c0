/*
 * Fills the labels that name a level, its difficulty and its goal with translated text. The title
 * bar, the difficulty binder and the goal binder read the chosen level from the shared
 * ILevelDataPayload when they are bound, whereas LevelTextBinder asks the level progression for
 * the unlocked level and then loads its definition to learn the difficulty. LevelTextBinder also
 * fills its labels again when the world type changes, because the wording of a title depends on
 * it. The payload must hold the chosen level before the other three are bound, as they read it
 * just once per Bind.
 */
#include "Game/Hud/LevelTexts.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Events/MapEvents.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelDefinition.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using Norvex::Services;

namespace {

constexpr std::string_view LEVEL_TITLE_KEY = "level_title_v0";
constexpr std::string_view ROUND_TITLE_KEY = "round_title_v0";
// Indexed by the difficulty, so the order matters: 0 gives piggy_bank_info_normal and 3 gives
// title_ultra.
constexpr std::string_view DIFFICULTY_KEYS[] = {"piggy_bank_info_normal", "piggy_bank_info_hard",
                                                "piggy_bank_info_extreme", "title_ultra"};

// The world type is asked at each call, so the same number can be titled as a round at one time
// and as a level at another.
std::string TitleOfLevel(int32_t number) {
    const bool isRound = Norvex::ServiceRef<ILevelProgressionManager>()->Type() == WorldType::RAINBOW_RUN;
    return Services::Translation()->Translate(isRound ? ROUND_TITLE_KEY : LEVEL_TITLE_KEY, number);
}

// A difficulty outside the table, such as -1 or 4, gets the name of difficulty 0 instead of
// reading past the array.
std::string NameOfDifficulty(int32_t difficulty) {
    const bool isKnown = difficulty >= 0 && difficulty < std::ssize(DIFFICULTY_KEYS);
    return Services::Translation()->Translate(DIFFICULTY_KEYS[isKnown ? difficulty : 0]);
}

ILevelDataPayload &Payload() { return *Norvex::ServiceRef<ILevelDataPayload>(); }

// The label is optional. An empty text switches it off, so callers hide a label by passing "".
void Show(const Ref<Label> &label, const std::string &text) {
    if (!label)
        return;
    label->SetEnabled(!text.empty());
    label->SetText(text);
}

}

// Keeps the label's text before a Bind can overwrite it, because Unbind puts it back. The handler
// is added here and not in Bind, so binding again doesn't add it twice.
void LevelTextBinder::OnCreated() {
    AbstractBindableComponent::OnCreated();
    defaultText = textMesh->Text();
    Services::Event()->AddEventHandler<WorldTypeChanged>(this, &LevelTextBinder::SetUnlockedLevelText);
}

// Puts back texts alone; which labels are active stays as ShowDifficulty left it.
void LevelTextBinder::Unbind() {
    textMesh->SetText(defaultText);
    levelDifficultyText->SetText(NameOfDifficulty(0));
}

// Sets the title at once, and the difficulty when the level's definition is delivered. Without a
// bundle it returns before it touches a label, so the previous texts stay.
void LevelTextBinder::SetUnlockedLevelText() {
    const Norvex::ServiceRef<ILevelProgressionManager> world;
    const int32_t number = world->UnlockedLevel();
    const std::string bundle = world->GetLevelBundleMapping(number);
    // The event that this world belonged to has gone.
    if (bundle.empty())
        return;
    textMesh->SetText(TitleOfLevel(number));
    // Both titles get the same text, so ShowDifficulty just has to choose which of them is
    // visible.
    levelSmallText->SetText(textMesh->Text());
    // Number, bundle and world type are captured by value, so the error names the level that was
    // asked for even if the progression has moved on by then.
    const auto show = [this, number, bundle, type = world->Type()](const Ref<LevelDefinition> &level) {
        if (level)
            ShowDifficulty(level->modelPrototype.difficultyIndicator);
        else
            Services::GetLogger<LevelTextBinder>().Error(
                "LoadLevelDefinition levelDef is null for level {0}, worldType {1}, bundle {2}", number, type, bundle);
    };
    AssetServiceExtensions::LoadLevelDefinition<LevelDefinition>(bundle)->WithValue({this, show});
}

// Difficulty 2 with playLevelButtonDifficulty on hides the large title and shows the small one
// with the text of piggy_bank_info_extreme. Difficulty 0, or the switch off, shows the large title
// alone. All three active states are set in either case, which undoes the result of an earlier
// level.
void LevelTextBinder::ShowDifficulty(int32_t difficulty) const {
    const bool isTold =
        difficulty > 0 && Services::Config()->Get<WendalSmallFeatureConfig>()->playLevelButtonDifficulty;
    textMesh->Host()->SetActive(!isTold);
    levelSmallText->Host()->SetActive(isTold);
    levelDifficultyText->Host()->SetActive(isTold);
    levelDifficultyText->SetText(NameOfDifficulty(difficulty));
}

void LevelTitleBar::Bind() { levelLabel->SetText(TitleOfLevel(Payload().CurrentLevel())); }

// Searches in list order, so the first entry wins if two have the same difficulty.
std::string LevelDifficultyTextBinder::GetTextKey(int32_t levelDifficulty) const {
    for (const LevelDifficultyTextMapping &mapping : levelDifficultyTextMappings) {
        if (mapping.LevelDifficulty == levelDifficulty)
            return mapping.TextKey;
    }
    return {};
}

// For level 57 with difficulty 0, the first label gets the text translated with the number, and
// the other two are switched off. With difficulty 2 the first is switched off, the second shows
// "57" and the third shows the text of its key, translated without a number.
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
    // Without a definition the goal falls back to the ingredient text, as it does for a game mode
    // other than Waffle.
    const bool isWaffle = level && level->GameMode() == "Waffle";
    goalText->SetText(
        Services::Translation()->Translate(isWaffle ? waffleGameModeTranslationKey : ingredientGameModeTranslationKey));
}

void LevelTitleBar::Describe(TypeDescription<LevelTitleBar> type) {
    type.Base<AbstractBindableComponent>().Fields<&LevelTitleBar::levelLabel>();
}
void LevelDifficultyTextBinder::LevelDifficultyTextMapping::Describe(TypeDescription<LevelDifficultyTextMapping> type) {
    type.Fields<&LevelDifficultyTextMapping::LevelDifficulty, &LevelDifficultyTextMapping::TextKey>();
}
void LevelDifficultyTextBinder::Describe(TypeDescription<LevelDifficultyTextBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&LevelDifficultyTextBinder::defaultTextMesh, &LevelDifficultyTextBinder::hardExtremeNumberTextMesh,
                &LevelDifficultyTextBinder::hardExtremeTextMesh,
                &LevelDifficultyTextBinder::levelDifficultyTextMappings>();
}
void InLevelGoalTextBinder::Describe(TypeDescription<InLevelGoalTextBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&InLevelGoalTextBinder::goalText, &InLevelGoalTextBinder::ingredientGameModeTranslationKey,
                &InLevelGoalTextBinder::waffleGameModeTranslationKey>();
}
// defaultText is left out of the fields, as OnCreated reads it from the label.
void LevelTextBinder::Describe(TypeDescription<LevelTextBinder> type) {
    type.Base<AbstractBindableComponent>()
        .Fields<&LevelTextBinder::textMesh, &LevelTextBinder::levelSmallText, &LevelTextBinder::levelDifficultyText>();
}
DESCRIBED_TYPE(LevelTextBinder, "Tarrowby.UI.Components.LevelTextBinder")
DESCRIBED_TYPE(LevelTitleBar, "Tarrowby.UI.Components.LevelTitleBar")
DESCRIBED_TYPE(LevelDifficultyTextBinder, "Tarrowby.UI.Components.LevelDifficultyTextBinder")
DESCRIBED_TYPE(InLevelGoalTextBinder, "Tarrowby.UI.Components.InLevelGoalTextBinder")

}
