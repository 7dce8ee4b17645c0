/*
 * Turns a table of class names into service bindings, so the services' own headers needn't be
 * included here. InstallBindings goes through the table from top to bottom: FindClass looks the
 * name up among the described types, BoundType picks the type that callers will ask for, and the
 * two are bound together. A name that isn't found is passed over without a message. MissingClasses
 * does the same lookup without binding, and so tells which rows that happens to.
 */
#include "Game/Launch/GenericServiceInstaller.h"

#include "CommonSdk/Injection/CommonInjector.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

namespace {

// OnDemand leaves a binding just as Bind makes it; AtStart adds NonLazy to it.
enum class Built { OnDemand, AtStart };

// One row of the table, and one binding. A class that is asked for under two types has two rows:
// EventModelInstanceManager is bound AtStart as itself and OnDemand as IEventModelInstanceManager.
struct SharedService {
    std::string_view className;
    Built when;
    // The type under which the service is bound; if empty, its class.
    std::string_view interfaceName;
};

// Services that are built at the start are built in this order.
constexpr SharedService sharedServices[] = {
    {"ScreenManager", Built::AtStart, "IScreenManager"},
    {"ServerTimeService", Built::AtStart},
    {"GameFriends", Built::OnDemand, "IGameFriends"},
    {"RewardFlowManager", Built::AtStart, "IRewardFlowManager"},
    {"TransformService", Built::OnDemand},
    {"RainbowRunManager", Built::OnDemand},
    {"RainbowRunManager", Built::OnDemand, "IRainbowRunManager"},
    {"HeartsController", Built::AtStart, "IHeartsController"},
    {"HappyHourHelper", Built::AtStart, "IHappyHourHelper"},
    {"AirshipVaultHelper", Built::AtStart, "IAirshipVaultHelper"},
    {"TournamentManager", Built::AtStart, "ITournamentManager"},
    {"FreeUnlimitedLivesOnPurchaseHelper", Built::AtStart},
    {"UnlimitedBoosterController", Built::AtStart},
    {"GameControllerStateWatcher", Built::AtStart},
    {"LevelInputStateWatcher", Built::AtStart},
    {"DeepLinkService", Built::AtStart},
    {"WinsPerDayTracker", Built::AtStart},
    {"VibrationService", Built::AtStart},
    {"AnimationSpeedController", Built::AtStart},
    {"TapToSkipController", Built::AtStart},
    {"HapticsReintegrationService", Built::AtStart},
    {"FriendAttributionChecker", Built::AtStart},
    {"LowQualityBotProfileProvider", Built::OnDemand},
    {"WendalPlayerProfileWrapper", Built::AtStart},
    {"FacebookProfileHelper", Built::AtStart},
    {"SessionDataStorage", Built::OnDemand, "ISessionDataStorage"},
    {"SecondTicker", Built::OnDemand},
    {"CameraService", Built::OnDemand, "ICameraService"},
    {"ConnectionMonitor", Built::OnDemand, "IConnectionService"},
    {"EventModelInstanceManager", Built::AtStart},
    {"EventModelInstanceManager", Built::OnDemand, "IEventModelInstanceManager"},
    {"RestoreProgressService", Built::AtStart},
    {"RestoreProgressService", Built::OnDemand, "IRestoreProgressPrompt"},
    {"IncentivizedUpdateService", Built::OnDemand, "IIncentivizedUpdateService"},
    {"LevelLifeCycleManager", Built::AtStart},
    {"CrossPlayManager", Built::AtStart},
    {"CrossPlayManager", Built::OnDemand, "ICrossPlayManager"},
    {"AuthDeviceSocialLoginHelper", Built::AtStart},
    {"AuthDeviceSocialLoginHelper", Built::OnDemand, "IAuthDeviceSocialLoginHelper"},
    {"CurrencyLocalizationService", Built::AtStart},
    {"CRMv3Manager", Built::AtStart, "ICRMv3Manager"},
    {"UnaskedOffers", Built::AtStart},
    {"UnaskedPopups", Built::AtStart},
    {"Greeting", Built::AtStart},
    {"OutOfCoinsService", Built::OnDemand, "IOutOfCoinsService"},
    {"PetShop", Built::OnDemand, "IPetShop"},
    {"LeaderboardsServiceWrapper", Built::OnDemand},
    {"ClubsServiceWrapper", Built::OnDemand},
    {"ClubsServiceWrapper", Built::OnDemand, "IClubsService"},
    {"ProfanityFilterServiceWrapper", Built::OnDemand},
    {"CoinFlipService", Built::OnDemand},
    {"FlexibleSideContentTransitionFlowService", Built::OnDemand, "IFlexibleSideContentTransitionFlowService"},
    {"ActorRegistry", Built::OnDemand},
    {"WendalSmartPlayerReinforcementService", Built::AtStart},
    {"GemServiceWrapper", Built::OnDemand},
    {"EventCanvasViewContext", Built::OnDemand, "IEventCanvasViewContext"},
};

// Returns the game's own class, or else the engine's.
const Type *FindClass(const SharedService &service) {
    // The table holds plain text, so a misspelt name still compiles and only makes its row drop
    // out. For ScreenManager, Tarrowby.ScreenManager is tried first, and Norvex.ScreenManager only
    // if that gives null.
    const Type *own = Type::Find(Format("Tarrowby.{0}", service.className));
    return own ? own : Type::Find(Format("Norvex.{0}", service.className));
}

// Finds the type to bind by comparing names, so interfaceName has to be spelt as Type::Name gives
// it.
const Type &BoundType(const SharedService &service, const Type &implementation) {
    if (service.interfaceName.empty())
        return implementation;
    std::vector<const Type *> faces = implementation.Interfaces();
    // The base classes follow the interfaces, from the nearest to the farthest. An interfaceName
    // may thus also name a base class, and the first match wins.
    for (const Type *base = implementation.BaseType(); base; base = base->BaseType())
        faces.push_back(base);
    const auto found = std::ranges::find(faces, service.interfaceName, &Type::Name);
    // A missing class is skipped, but a class that lacks the named type is an error. The exception
    // ends InstallBindings at this row: the rows above are bound by then, those below are not.
    if (found == faces.end())
        throw CastError(Format("{0} is not described as {1}", service.className, service.interfaceName));
    // The vector holds only pointers, so the reference to the Type outlives it.
    return **found;
}

}

void GenericServiceInstaller::InstallBindings() {
    namespace Sdk = Kelvane::CommonSdk;
    // The injector is made by a function and not from a described class, so it has no row in the
    // table.
    Services().BindFromMethod<Sdk::ICommonInjector>([](const Type &) { return Sdk::CommonInjector::Create(); });
    for (const SharedService &service : sharedServices) {
        const Type *implementation = FindClass(service);
        if (!implementation)
            continue;
        Services().Bind(BoundType(service, *implementation), *implementation);
        // NonLazy names no service, so it has to come directly after the Bind that it is meant
        // for.
        if (service.when == Built::AtStart)
            Services().NonLazy();
    }
}

// Checks each row by itself, so a missing class with two rows is listed twice. The views point to
// the literals in the table and stay valid for as long as the program runs.
std::vector<std::string_view> GenericServiceInstaller::MissingClasses() {
    std::vector<std::string_view> missing;
    for (const SharedService &service : sharedServices) {
        if (!FindClass(service))
            missing.push_back(service.className);
    }
    return missing;
}

void GenericServiceInstaller::Describe(TypeDescription<GenericServiceInstaller> type) { type.Base<AssetInstaller>(); }
DESCRIBED_TYPE(GenericServiceInstaller, "Tarrowby.GenericServiceInstaller")

}
