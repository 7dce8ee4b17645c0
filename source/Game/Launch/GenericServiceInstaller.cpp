#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/ActorRegistry.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/UI/Pictures/RenderToSpriteService.h"
#include "Engine/UI/Screens/TransformService.h"
#include "Foundation/Describe.h"
#include "Game/Flow/HeartsController.h"
#include "Game/Rewards/RewardFlowManager.h"

namespace Tarrowby {

using namespace Norvex;

// Binds the services that the whole app shares and that need no settings.
class GenericServiceInstaller final : public AssetInstaller {
public:
    void InstallBindings() override {
        Services().Bind<SecondTicker>();
        Services().Bind<ICameraService, CameraService>();
        Services().Bind<IScreenManager, ScreenManager>().NonLazy();
        Services().Bind<IHeartsController, HeartsController>().NonLazy();
        Services().Bind<ActorRegistry>();
        Services().Bind<TransformService>();
        Services().Bind<IRenderToSpriteService, RenderToSpriteService>();
        Services().Bind<IRewardFlowManager, RewardFlowManager>();
        Services().Bind<VibrationService>().NonLazy();
    }
    static void Describe(TypeDescription<GenericServiceInstaller> type) { type.Base<AssetInstaller>(); }
};
DESCRIBED_TYPE(GenericServiceInstaller, "Tarrowby.GenericServiceInstaller")

}
