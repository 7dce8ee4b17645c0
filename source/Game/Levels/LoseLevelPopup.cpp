/*
 * Picks the "try again" text to suit the goals of the level that was lost, and plays a sound once
 * the popup is fully shown. The goals' block names are matched against a configured list, and the
 * index of the match is both the level type and the index of the text key, so the two lists must
 * keep the same order as LevelType.
 */
#include "Game/Levels/LoseLevelPopup.h"

#include "Game/Levels/LevelDataPayload.h"
#include "MatchGame/Levels/BlockGoal.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

bool LoseLevelPopup::Setup() {
    // A type without a key makes at() throw.
    const std::string &key = levelTypeTryAgainTextKeys.at(static_cast<size_t>(FindLevelType()));
    levelTypeTryAgainTMP->SetText(Services::Translation()->Translate(key));
    return true;
}

void LoseLevelPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    Services::Sound()->PlaySound(tryAgainSound.Get());
}

// Ingredients count among several goals too, waffles only alone.
LoseLevelPopup::LevelType LoseLevelPopup::FindLevelType() const {
    const auto set = Norvex::ServiceRef<ILevelDataPayload>()->GetBlockGoalSet();
    // With one goal all names are tried; with three goals the limit is 2, so only the name at
    // index 1 is.
    const size_t types = set && set->Goals().size() == 1 ? blockNames.size() : std::min<size_t>(blockNames.size(), 2);
    for (size_t type = 1; set && type < types; ++type) {
        for (const MatchGame::BlockGoal &goal : set->Goals()) {
            std::string name = goal.blockDetector->Name();
            // Digits are dropped so that numbered variants match one entry: "Block2" is compared
            // as "Block".
            std::erase_if(name, [](char letter) { return letter >= '0' && letter <= '9'; });
            if (name == blockNames[type])
                return static_cast<LevelType>(type);
        }
    }
    return LevelType::Decoration;
}

void LoseLevelPopup::Describe(TypeDescription<LoseLevelPopup> type) {
    type.Base<BasePopup>()
        .Field<&LoseLevelPopup::tryAgainSound>("tryAgainSound")
        .Field<&LoseLevelPopup::levelTypeTryAgainTextKeys>("levelTypeTryAgainTextKeys")
        .Field<&LoseLevelPopup::blockNames>("blockNames")
        .Field<&LoseLevelPopup::levelTypeTryAgainTMP>("levelTypeTryAgainTMP");
}
DESCRIBED_TYPE(LoseLevelPopup, "Tarrowby.LoseLevelPopup")

}
