/*
 * Waits for the app to be initialized, then passes over the restore offer, disables the campaign
 * config and overwrites the popup settings for the map and for the start of a level.
 */
#include "Game/Debug/QuietGame.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"
#include "Game/Accounts/RestoreProgressService.h"
#include "Game/Campaigns/CRMConfig.h"
#include "Game/UI/Sequences/PopupSequenceConfig.h"

namespace Tarrowby {

// Running the steps right here would be too early, since they use services and configs that must
// already exist.
void QuietGame::OnCreated() { Norvex::RootProjectContext::OnAppInitialized().Add({this, &QuietGame::KeepQuiet}); }

void QuietGame::KeepQuiet() {
    Norvex::ServiceRef<RestoreProgressService>()->PassOver();
    // No popups come by themselves, neither on the map nor before a level.
    const Dictionary none{{"limitPerExecution", true}, {"enforcesLimitCount", true}};
    Norvex::Services::Config()->Get<CRMConfig>()->enabled = false;
    // Both sequences get the same settings.
    Norvex::Services::Config()->Get<PopupSequenceConfig>()->FromObject(
        Dictionary{{"MapIdle", none}, {"PreLevel", none}});
}

void QuietGame::Describe(TypeDescription<QuietGame> type) { type.Base<Component>(); }
DESCRIBED_TYPE(QuietGame, "Tarrowby.QuietGame")

}
