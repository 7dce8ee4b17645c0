#include "LevelEditor/ProjectHooks/PexlarProjectHelpers.h"

#include "BoardPowers/Actions/ChargeActions.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Foundation/ProcessState.h"
#include "Game/Campaigns/CRMConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Configuration/Tuning/LevelDeltasConfig.h"
#include "Game/Events/LaunchEvents.h"
#include "Game/Flow/GameController.h"
#include "Game/Levels/InputControllers.h"
#include "Game/Map/AmbientMotion.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/User.h"
#include "Game/Teams/ClubsServiceWrapper.h"
#include "Hostside/Device/AppVersion.h"
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/LiveOps/PexlarTavroManager.h"
#include "LevelEditor/Plugins/Hooks.h"
#include "LevelEditor/Soak/SoakTesterController.h"
#include "LevelEditor/Start/PexlarConfigInjector.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Simulator/MatchGameConfig.h"

namespace LevelEditor {

using namespace Tarrowby;
using Norvex::ServiceRef;
using Norvex::Services;

void PexlarProjectHelpers::ProjectSpecificReset(Ref<PexlarConfigInjector>) { ClubsServiceWrapper::ResetInstance(); }

// Shows the game through the object "Camera" within the injector's game context, if there is one. Otherwise the game's
// own camera stays in use.
void PexlarProjectHelpers::PreInitializeProject(Ref<PexlarConfigInjector> injector) {
    const ServiceRef<Norvex::ICameraService> cameras;
    const Transform *const context = injector->GameContextTransform();
    const Transform *const own = cameras && context ? context->Find("Camera") : nullptr;
    if (own)
        injector->gameContextCamera = own->GetComponent<Camera>();
    if (cameras && injector->gameContextCamera)
        cameras->RegisterCamera(*injector->gameContextCamera, true);
    CloudManager::ResetStatics();
}

// Goes on from the title screen. In any other state, the same trigger would skip a step, so it isn't set.
static void LeaveTitle() {
    const ServiceRef<GameController> flow;
    if (flow && flow->IsInState("Title Screen"))
        flow->Pexlar_SetGameStateTrigger("Affirmative");
}

// Swaps by the player are ignored here. So whoever opens a level in the game by himself is told, once, how to play it.
static void TellHowToPlay() {
    const auto isTold = std::make_shared<bool>(false);
    Services::Event()->AddEventHandler<MatchGame::EnterPlayGameBehaviour>([isTold] {
        PexlarConfig *const workbench = PexlarConfig::Instance();
        if (workbench && !SoakTesterController::AnyAtWork() && !std::exchange(*isTold, true))
            workbench->ShowNotifyAutohide("To play a level here, open it in the project, and press \"In the game\"", 8);
    });
}

template <typename Root>
static void ApplyRoot() {
    if (auto *const root = Services::Config() ? Services::Config()->Get<Root>() : nullptr)
        root->Apply();
}

Routine PexlarProjectHelpers::InitializeProject(Ref<PexlarConfigInjector>) {
    Services::Event()->Dispatch<StartWarmingPopupsEvent>();
    PexlarTavroManager::CacheExecutor();
    LeaveTitle();
    if (const ServiceRef<Norvex::ITutorialManager> tutorials; tutorials)
        tutorials->SetEnabled(false);
    if (auto *const campaigns = Services::Config() ? Services::Config()->Get<CRMConfig>() : nullptr)
        campaigns->enabled = false;
    // The workbench's tools make the moves, so swaps by the player are ignored.
    SwapBlockController::ENABLE_DETECTION() = false;
    TellHowToPlay();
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

// --- Assets ---

using Editing = PexlarProjectHelpers_LevelEditing;

// Updates the count of each goal that asks for all blocks of its kind on the board. Skips a board from another file,
// and one that can't be created.
static void CountGoals(const Tarrowby::LevelDefinition &level) {
    const Ref<MatchGame::BoardStateDefinition> board = level.ActiveBoardState();
    try {
        if (board && board->Identifier().starts_with(level.Identifier() + "#") && Editing::UpdateGoalCounts(*board))
            PexlarAssetDatabase::SetAssetDirty(&level);
    } catch (const Error &) {
        // The error is ignored here, as the level's check reports it.
    }
}

Value PexlarProjectHelpers::OnAssetPreSave(Ref<DataAsset> asset) {
    if (auto *const level = dynamic_cast<Tarrowby::LevelDefinition *>(asset.Get())) {
        CountGoals(*level);
        const std::string pets = Editing::SetSuggestedPets(*level);
        const std::string version = Editing::SetEditorVersion(*level);
        if (PexlarAssetDatabase::IsAssetDirty(level))
            LevelModified().Raise();
        return pets + "\n" + version;
    }
    using RandomFactory = Editing::DefinitionOf<MatchGame::RandomBlockModelFactory>;
    if (const auto *const factory = dynamic_cast<const RandomFactory *>(asset.Get())) {
        const Ref<DataAsset> main = PexlarAssetDatabase::GetMainAsset(factory);
        const std::string status =
            Editing::UpdateColorRatios(dynamic_cast<Tarrowby::LevelDefinition *>(main.Get()), *factory);
        if (!status.empty())
            return status;
    }
    return {};
}

void PexlarProjectHelpers::ValidateAsset(Ref<DataAsset> asset, std::shared_ptr<PexlarError> validateResult,
                                         std::optional<std::string> parentAssetName) {
    // Restores VALIDATOR_RESULTS at the end of the function, even after an error.
    struct Check {
        std::shared_ptr<PexlarError> before = VALIDATOR_RESULTS();
        ~Check() { VALIDATOR_RESULTS() = before; }
    } const check;
    if (validateResult)
        VALIDATOR_RESULTS() = validateResult;
    if ((!asset || !Editing::ValidateAsset(*asset, parentAssetName.value_or(""))) && validateResult)
        validateResult->errorType = PexlarError::ErrorType::Unsupported;
}

void PexlarProjectHelpers::SetAssetSearchLabels(Ref<DataAsset> asset) {
    // All assets of the file, the main one last. If the asset is an edited copy, these are the edited copies.
    const std::vector<AssetLoader::Part> parts =
        asset ? AssetStore::Current().PartsBeside(*asset) : std::vector<AssetLoader::Part>();
    if (parts.empty())
        return;
    if (const auto *const level = dynamic_cast<const Tarrowby::LevelDefinition *>(parts.back().asset.Get()))
        Editing::SetLevelSearchLabels(*level);
}

static constinit ProcessWide<Signal<PexlarProjectHelpers>> levelModified;
Signal<PexlarProjectHelpers> &PexlarProjectHelpers::LevelModified() { return levelModified.Get(); }

std::vector<std::string> PexlarProjectHelpers::AllBoardBoosters() {
    return {"RainbowCakeBooster", "PlusFiveMovesBooster", "BombBreakerBooster",     "CrossBreakerBooster",
            "RowBreakerBooster",  "ColumnBreakerBooster", "SuperRainbowCakeBooster"};
}

void PexlarProjectHelpers::Describe(TypeDescription<PexlarProjectHelpers> type) {
    using Self = PexlarProjectHelpers;
    type.Mark(Hooks<&Self::FixupRootProjectContextPrefab, &Self::ProjectSpecificReset, &Self::PreInitializeProject,
                    &Self::InitializeProject, &Self::GetGameVersion, &Self::OnAssetPreSave, &Self::ValidateAsset,
                    &Self::SetAssetSearchLabels, &Self::AllBoardBoosters>());
    type.Constant("PreGameBoosters", Boosters::PreGameBoosters());
    type.Constant("InGameBoosters", Boosters::InGameBoosters());
}
DESCRIBED_TYPE(PexlarProjectHelpers, "LevelEditor.PexlarProjectHelpers")

}
