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

// Digits in the goal's name don't count. The first name is never compared: it stands for goals that are not listed.
static size_t IndexOfGoalName(const std::vector<std::string> &names, const MatchGame::BlockGoal &goal) {
    std::string name = goal.blockDetector->Name();
    std::erase_if(name, [](char letter) { return letter >= '0' && letter <= '9'; });
    for (size_t index = 1; index < names.size(); ++index) {
        if (names[index] == name)
            return index;
    }
    return 0;
}

bool LoseLevelPopup::Setup() {
    const std::string &key = levelTypeTryAgainTextKeys.at(static_cast<size_t>(FindLevelType()));
    levelTypeTryAgainTMP->SetText(Services::Translation()->Translate(key));
    return true;
}

void LoseLevelPopup::OnShowComplete() {
    AutoRotatingPopup::OnShowComplete();
    Services::Sound()->PlaySound(tryAgainSound.Get(), 0.5f);
}

// Ingredients count among several goals too, waffles only alone. Further entries stand for a goal that is still open.
LoseLevelPopup::LevelType LoseLevelPopup::FindLevelType() const {
    const auto set = Norvex::ServiceRef<ILevelDataPayload>()->GetBlockGoalSet();
    if (!set)
        return LevelType::Decoration;
    const auto &levels = dynamic_cast<LevelManager &>(*Norvex::ServiceRef<MatchGame::ILevelManager>());
    const auto &goals = set->Goals();
    LevelType found = LevelType::Decoration;
    for (size_t i = 0; i < goals.size(); ++i) {
        const auto type = static_cast<LevelType>(IndexOfGoalName(blockNames, goals[i]));
        if (goals.size() == 1 || type == LevelType::Ingredient)
            return type;
        if (found == LevelType::Decoration && type > LevelType::Waffle &&
            levels.GoalCurrentAmount(static_cast<int32_t>(i)) > 0)
            found = type;
    }
    return found;
}

void LoseLevelPopup::Describe(TypeDescription<LoseLevelPopup> type) {
    type.Base<AutoRotatingPopup>()
        .Fields<&LoseLevelPopup::tryAgainSound, &LoseLevelPopup::levelTypeTryAgainTextKeys, &LoseLevelPopup::blockNames,
                &LoseLevelPopup::levelTypeTryAgainTMP>();
}
DESCRIBED_TYPE(LoseLevelPopup, "Tarrowby.LoseLevelPopup")

}
