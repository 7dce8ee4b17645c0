/*
 * Prepares the popup each time Setup runs: it clears the suggested boosters, hands the configured
 * booster names out to the buttons, and sets up the main panel. The names fill two rows of buttons
 * in their configured order, and buttons without a name are disabled. The main panel depends on
 * the level's difficulty indicator and on whether the player has attempted the level before.
 */
#include "Game/Levels/PreLevelPopup.h"

#include "Game/Boosters/ISuggestedBoosterManager.h"
#include "Game/Configuration/PreLevelPopupConfig.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/LevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::Services;

static constexpr std::string_view PLAY_KEY = "play";
static constexpr std::string_view TRY_AGAIN_KEY = "try_again";

bool PreLevelPopup::Setup() {
    Norvex::ServiceRef<ISuggestedBoosterManager>()->ClearSuggestedBoosters();
    SetupPreGameBoosterButtons();
    SetupMainPanel();
    return true;
}

void PreLevelPopup::SetupPreGameBoosterButtons() {
    const auto &config = *Services::Config()->Get<PreLevelPopupConfig>();
    const std::vector<std::string> &names = config.PreGameBoosterNames;
    const size_t firstRow = GetFirstRowCapacity(names.size());
    // Shared by both calls of setup below, so the second row goes on where the first one stopped.
    // The first row must therefore be set up first.
    size_t next = 0;
    const auto setup = [&](const Buttons &row, size_t capacity) {
        for (size_t i = 0; i < row.size(); ++i) {
            // The capacity can end a row before its buttons run out. With 5 names and 4 buttons in
            // the first row, that row takes 3 names, its fourth button is disabled, and the second
            // row gets the other 2.
            if (i >= capacity || next >= names.size()) {
                row[i]->Disable();
                continue;
            }
            row[i]->Setup(names[next++], *pregameBoosterSpriteDictionary, config.MaxBoosterUsesPerAttempt, false);
        }
    };
    setup(preGameBoosterButtonsRow1, firstRow);
    setup(preGameBoosterButtonsRow2, preGameBoosterButtonsRow2.size());
    // With 4 names or fewer the first row has room for all of them, and the second one is hidden
    // as a whole.
    row2->SetActive(names.size() > firstRow);
}

void PreLevelPopup::SetupMainPanel() {
    difficultyObj->SetActive(Norvex::ServiceRef<ILevelDataPayload>()->DifficultyIndicator() > 0);
    const auto progression = Norvex::ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
    mainButtonLabel->SetText(
        Services::Translation()->Translate(progression->LevelAttempted() ? TRY_AGAIN_KEY : PLAY_KEY));
}

void PreLevelPopup::Describe(TypeDescription<PreLevelPopup> type) {
    type.Base<BasePopup>()
        .Field<&PreLevelPopup::preGameBoosterButtonsRow1>("preGameBoosterButtonsRow1")
        .Field<&PreLevelPopup::preGameBoosterButtonsRow2>("preGameBoosterButtonsRow2")
        .Field<&PreLevelPopup::row2>("row2")
        .Field<&PreLevelPopup::pregameBoosterSpriteDictionary>("pregameBoosterSpriteDictionary")
        .Field<&PreLevelPopup::difficultyObj>("difficultyObj")
        .Field<&PreLevelPopup::mainButtonLabel>("mainButtonLabel");
}
DESCRIBED_TYPE(PreLevelPopup, "Tarrowby.PreLevelPopup")

}
