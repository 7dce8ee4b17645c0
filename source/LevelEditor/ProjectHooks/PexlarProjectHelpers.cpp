#include "LevelEditor/ProjectHooks/PexlarProjectHelpers.h"

#include "BoardPowers/Actions/ChargeActions.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Game/Campaigns/CRMConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Configuration/Tuning/LevelDeltasConfig.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/Map/AmbientMotion.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/User.h"
#include "Game/Teams/ClubsServiceWrapper.h"
#include "Hostside/Device/AppVersion.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"
#include "LevelEditor/Plugins/Hooks.h"
#include "LevelEditor/Workbench/PexlarConfigInjector.h"
#include "MatchGame/Simulator/MatchGameConfig.h"

namespace LevelEditor {

using namespace Tarrowby;
using Norvex::ServiceRef;
using Norvex::Services;

void PexlarProjectHelpers::ProjectSpecificReset(Ref<PexlarConfigInjector>) { ClubsServiceWrapper::ResetInstance(); }

// Without a camera in the game's context, the workbench looks through the game's own.
void PexlarProjectHelpers::PreInitializeProject(Ref<PexlarConfigInjector> injector) {
    const ServiceRef<Norvex::ICameraService> cameras;
    const Transform *const context = injector->GameContextTransform();
    const Transform *const own = cameras && context ? context->Find("Camera") : nullptr;
    if (own)
        injector->gameContextCamera = own->GetComponent<Camera>();
    if (injector->gameContextCamera)
        cameras->RegisterCamera(*injector->gameContextCamera, true);
    CloudManager::ResetStatics();
}

// Only the title waits for this trigger: in a later state it would skip a step.
static void LeaveTitle() {
    const ServiceRef<IGameController> flow;
    if (flow && flow->IsInState("Title Screen"))
        flow->StateAnimator().SetTrigger("Affirmative");
}

template <typename Root>
static void ApplyRoot() {
    if (auto *const root = Services::Config() ? Services::Config()->Get<Root>() : nullptr)
        root->Apply();
}

// Swaps stay the player's: the workbench has no board of its own yet that would make them.
Routine PexlarProjectHelpers::InitializeProject(Ref<PexlarConfigInjector>) {
    Services::Event()->Dispatch<StartWarmingPopupsEvent>();
    PexlarTavroManager::CacheExecutor();
    LeaveTitle();
    if (const ServiceRef<Norvex::ITutorialManager> tutorials; tutorials)
        tutorials->SetEnabled(false);
    if (auto *const campaigns = Services::Config() ? Services::Config()->Get<CRMConfig>() : nullptr)
        campaigns->enabled = false;
    BoardPowers::PurchaseRechargeAction::BYPASS_PURCHASE() = true;
    const ServiceRef<IPetAvatarManager> pets;
    if (auto *const unlocks = pets ? pets->GetModule<IPetUnlockModule>() : nullptr)
        unlocks->UnlockAllPets(true, -1);
    ServiceRef<User>()->Sessions().SetSessionCount(2);

    co_await WaitForSeconds(2);
    if (UserSettingsDefinition::Instance().disableConfigUpdates)
        co_return;
    co_await WaitForSeconds(3);
    ApplyRoot<LevelMappingConfig>();
    ApplyRoot<LevelDeltasConfig>();
    ApplyRoot<MatchGame::NewGameplayConfig>();
}

std::string PexlarProjectHelpers::GetGameVersion() { return "v" + AppVersion::Current(); }

void PexlarProjectHelpers::Describe(TypeDescription<PexlarProjectHelpers> type) {
    type.Mark(Hooks<&PexlarProjectHelpers::ProjectSpecificReset, &PexlarProjectHelpers::PreInitializeProject,
                    &PexlarProjectHelpers::InitializeProject, &PexlarProjectHelpers::GetGameVersion>());
}
DESCRIBED_TYPE(PexlarProjectHelpers, "LevelEditor.PexlarProjectHelpers")

}
