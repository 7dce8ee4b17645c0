/*
 * Chooses and shows the sentence for a lost level, and plays a sound once the popup is fully
 * shown. Setup asks FindTextKey for a key and translates it. FindTextKey goes through the level's
 * goals, skips those with nothing left to collect, and compares names without digits with the
 * configured ones. The lists are indexed by LevelType, so their order has to match that enum.
 */
#include "Game/Cards/LoseLevelPopup.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/LevelManager.h"
#include "MatchGame/Levels/BlockGoal.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

// The name under which the goal's text is found: that of its block detector, without digits.
static std::string NameOfGoal(const MatchGame::BlockGoal &goal) {
    std::string name = goal.blockDetector->Name();
    // Detectors whose names differ only in digits share one text: "Box1" and "Box2" both become
    // "Box".
    std::erase_if(name, [](char letter) { return letter >= '0' && letter <= '9'; });
    return name;
}

bool LoseLevelPopup::Setup() {
    levelTypeTryAgainTMP->SetText(Services::Translation()->Translate(FindTextKey()));
    return true;
}

void LoseLevelPopup::OnShowComplete() {
    AutoRotatingPopup::OnShowComplete();
    Services::Sound()->PlaySound(tryAgainSound.Get(), 0.5f);
}

// The name has to match exactly. The pointer leads into goalTexts and is valid as long as that
// list doesn't change.
const LoseLevelPopup::GoalText *LoseLevelPopup::TextOf(const std::string &goal) const {
    const auto found = std::ranges::find(goalTexts, goal, &GoalText::goal);
    return found == goalTexts.end() ? nullptr : &*found;
}

// Chooses the text about a goal that was not reached. Missing ingredients come before all other goals; the text about
// waffles is only for levels without another goal.
const std::string &LoseLevelPopup::FindTextKey() const {
    // The enum's value is the index, so Ingredient reads entry 1. A list that is too short makes
    // at() throw.
    const auto keyOf = [&](LevelType type) -> const std::string & {
        return levelTypeTryAgainTextKeys.at(size_t(type));
    };
    const auto set = Norvex::ServiceRef<ILevelDataPayload>()->GetBlockGoalSet();
    if (!set)
        return keyOf(LevelType::Decoration);
    // The cast to a reference throws if the level manager is of another type.
    const auto &levels = dynamic_cast<LevelManager &>(*Norvex::ServiceRef<MatchGame::ILevelManager>());
    const auto &goals = set->Goals();
    const bool isAlone = goals.size() == 1;
    const GoalText *found = nullptr;
    for (size_t i = 0; i < goals.size(); ++i) {
        // The goal's index is also used to ask for its amount, so both must have the same order. A
        // lone goal is accepted without asking, whatever its amount is.
        if (!isAlone && levels.GoalCurrentAmount(static_cast<int32_t>(i)) <= 0)
            continue;
        const std::string name = NameOfGoal(goals[i]);
        // Returns at once, even if an earlier goal has already found a text.
        if (name == blockNames.at(size_t(LevelType::Ingredient)))
            return keyOf(LevelType::Ingredient);
        if (isAlone && name == blockNames.at(size_t(LevelType::Waffle)))
            return keyOf(LevelType::Waffle);
        // The first open goal with a text of its own is kept. The loop goes on all the same, since
        // a later goal may be an ingredient.
        if (!found)
            found = TextOf(name);
    }
    return found ? found->text : keyOf(LevelType::Decoration);
}

void LoseLevelPopup::GoalText::Describe(TypeDescription<GoalText> type) {
    type.Fields<&GoalText::goal, &GoalText::text>();
}

void LoseLevelPopup::Describe(TypeDescription<LoseLevelPopup> type) {
    type.Base<AutoRotatingPopup>()
        .Fields<&LoseLevelPopup::tryAgainSound, &LoseLevelPopup::levelTypeTryAgainTextKeys, &LoseLevelPopup::blockNames,
                &LoseLevelPopup::goalTexts, &LoseLevelPopup::levelTypeTryAgainTMP>();
}
DESCRIBED_TYPE(LoseLevelPopup, "Tarrowby.LoseLevelPopup")

}
