/*
 * Builds the player, keeps the main map's progress within the released levels, and follows a state
 * that is replaced while the game runs. A replacement has two steps: OnStateChange binds the
 * components at once, and StateUpdated does the rest at the end of the frame. ValidateState
 * repairs the state and notes the progress in ISessionDataStorage. The next StateUpdated compares
 * the new state with these notes to decide whether the map has to move, so it must do that before
 * it validates again.
 */
#include "Game/Player/User.h"

#include "Game/Configuration/GameConfig.h"
#include "Game/Events/GameSpecificBlockadeType.h"
#include "Game/Events/PlayerEvents.h"
#include "Game/Player/BeforeSoakTest.h"
#include "Game/Player/EventRecords/Achievements.h"
#include "Game/Player/FreshState.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"
#include "Game/Player/PersistentTiersManager.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Player/Records/Teams.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Player/SessionDataStorage.h"
#include "Game/Player/StateRepairs.h"
#include "Game/Player/Stats.h"
#include "Game/Player/Worlds/LevelProgressionManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/State/DeviceLocalStore.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "GameServices/Client.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/state/StateManager.h"
#include "Hostside/Device/AppVersion.h"

namespace Tarrowby {

using Norvex::Services;

// Both belong to the process and not to a User, so they can be asked for while there is no player.
static constinit ProcessWide<bool> isUserInitialized, isStateWaiting;

User::User()
    : userInitializedToken(
          std::make_unique<Norvex::BlockadeToken>(this, int(GameSpecificBlockadeType::UserInitialized))) {
    // Registered this early, because components ask the container for the player while they are created.
    Services::Container().BindInstance(this);
    Services::Blockade()->Add(*userInitializedToken);
    // An earlier player in this process may have left the flag set.
    isStateWaiting.Get() = false;
    // All components are added before the first one is initialised, so that an Initialize can get
    // the others through GetComponent.
    AddComponents();
    InitializeComponents();
    for (const std::string_view identifier : {"hostside", "teamSize", "leagueTier", "activityIndex"})
        client.SetIdentifier(identifier, nullptr);
    // Comes before the validation, which then checks and notes the state as this call leaves it.
    BeforeSoakTest::PutBack(StateData());
    ValidateState();
    // The handler captures a Ref and checks it, because the event may arrive after the player is
    // gone. A recovery that replaced the state takes the same path as an ordinary state change.
    Services::Event()->AddEventHandler<UserStateRecovered>([life = Ref<User>(this)](UserStateRecovered &event) {
        if (life && event.StateReplaced)
            life->OnStateChange({});
    });
    isUserInitialized.Get() = true;
    Services::Async()->AtEndOfFrame(Action(this, [this] { Services::Blockade()->Remove(*userInitializedToken); }));
}

User::~User() { EndLife(); }

bool User::Initialized() { return isUserInitialized.Get(); }
bool IsNewStateWaiting() { return isStateWaiting.Get(); }

int32_t User::MaxEpisode() const { return Services::Config()->Get<GameConfig>()->MaxEpisodes(); }
int32_t User::MaxLevel() const { return LevelUtil::GetMaxLevel(MaxEpisode()); }
int32_t User::UnlockedEpisode() const { return LevelUtil::GetEpisodeFromLevel(UnlockedLevel()); }
// The unlocked level stops at MaxLevel() whether or not that level has been won, so only its score
// tells the two apart.
bool User::IsEOC() const { return UnlockedLevel() == MaxLevel() && (*GetComponent<Levels>())[MaxLevel()].Score() > 0; }

// Limits what is read, not what is stored. If MaxLevel() is 500, a stored 620 reads as 500, and as
// 620 again once that many levels are released. The outer max makes 1 the lowest result, even for
// a MaxLevel() below it.
int32_t User::UnlockedLevel() const {
    return std::max(1,
                    std::min(ReadStored<int32_t>(StateData(), "unlockedLevel", 1, IfMissing::WriteBack), MaxLevel()));
}

// Ignores a value that isn't above the current level, so the timestamp moves only on real
// progress. If MaxLevel() is 500 and level 499 is unlocked, 501 is stored as 500, and a second
// call with 501 returns early. The caller still has to call ApplyChanges.
void User::SetUnlockedLevel(int32_t value) {
    value = std::min(value, MaxLevel());
    if (value <= UnlockedLevel())
        return;
    StateData().Set("unlockedLevel", value);
    Norvex::DeviceLocalStore::SetUnlockedLevel(value);
    GetComponent<Stats>()->SetLastUnlockedLevelTimestamp(Norvex::DateTimeUtil::GetUnixTime());
    client.SetIdentifier("unlockedLevelId", ToText(value));
}

void User::SetName(const std::string &name) {
    StateData().Set("name", name);
    ApplyChanges();
}

// Runs when the player is built and after each replaced state, so its steps must bear being
// repeated on a state that is already in order.
void User::ValidateState() {
    const Dictionary state = StateData();
    state.Set("maxLevel", MaxLevel());
    // Written each time, because the state may come from a device with another version of the game.
    Sessions().SetLastAppVersion(AppVersion::Current());
    const ISessionDataStorage &known = *Norvex::ServiceRef<ISessionDataStorage>();
    // These three values are what HasProgressChanged and StateUpdated compare the next state with.
    known.Set("unlockedLevel", UnlockedLevel());
    known.Set("rainbowRun", GetComponent<RainbowRun>()->UnlockedLevel());
    // A missing ID is noted as "", the same fallback that StateUpdated uses, so two states without
    // an ID count as the same player.
    known.Set("socialId", SocialId().value_or(""));
    GetComponent<UnlockedAirships>()->SetCount(UnlockedAirships::DEFAULT_AIRSHIP, 1);
    StateRepairs::PruneLevelRecords(state, LevelUtil::GetMinLevel(UnlockedEpisode()));
    StateRepairs::CatchUpOnPets(state, UnlockedLevel());
    StateRepairs::ResetUnreadableLapse(state);
    StateRepairs::RemoveFormerKeys(state);
}

// Without earlier notes the 0 differs from UnlockedLevel(), which is at least 1, so the progress
// counts as changed.
bool User::HasProgressChanged() const {
    const ISessionDataStorage &known = *Norvex::ServiceRef<ISessionDataStorage>();
    return known.Get<int32_t>("unlockedLevel", 0) != UnlockedLevel() ||
           known.Get<int32_t>("rainbowRun", 0) != GetComponent<RainbowRun>()->UnlockedLevel();
}

// Binds the components to the new state at once, or they would write to the old one for the rest of the frame.
void User::OnStateChange(const gs::state::StateEventArgs &) {
    BindComponents();
    isStateWaiting.Get() = true;
    Services::Async()->AtEndOfFrame(Delegate(this, &User::StateUpdated));
}

void User::StateUpdated() {
    isStateWaiting.Get() = false;
    Norvex::TypedLogger &logger = Services::GetLogger<User>();
    logger.Info("StateUpdated");
    UpdateComponents();
    // Must come before ValidateState, which overwrites the noted values with those of the new
    // state.
    if (HasProgressChanged()) {
        RequestJumpToEpisode jump;
        jump.episodeId = UnlockedEpisode();
        // The map may put off its move to the player's episode while he looks at something else, unless the state now
        // belongs to another player.
        jump.canWait =
            SocialId().value_or("") == Norvex::ServiceRef<ISessionDataStorage>()->Get<std::string>("socialId", "");
        Services::Event()->Dispatch(jump);
    }
    ValidateState();
    client.SetIdentifier("unlockedLevelId", ToText(UnlockedLevel()));
    // Sent after the validation, so that listeners see the repaired state.
    Services::Event()->Dispatch<Norvex::FinishUserStateChangeEvent>();

    const Dictionary wallet = Norvex::UntypedDictionaryHelper::GetSubDictionary(StateData(), "wallet", true);
    // The wallet is turned into text only if there is a provider to log it.
    if (Norvex::ILogProvider *log = logger.Info())
        log->Log("User State Updated stateDictionaryWallet: " + Json::Stringify(wallet));
}

void User::OnStateVersionChange(const gs::state::StateEventArgs &) { client.Persistence().Commit(); }

void User::OnStateRecovered(const gs::state::StateEventArgs &) { Services::Event()->Dispatch<UserStateRecovered>(); }

void User::Describe(TypeDescription<User> type) { type.Base<BaseUser>().Constructor<>(); }
DESCRIBED_TYPE(User, "Tarrowby.User")

// Lets a component be resolved as a service too.
template <typename Service, typename Component = Service>
static void BindComponent() {
    // The player is looked up when the service is resolved, not here, where none needs to exist
    // yet.
    Services::Container().BindFromMethod<Service>(
        [](const Type &) { return Norvex::ServiceRef<User>()->GetComponent<Component>(); });
}

void UserInstaller::InstallBindings() {
    Services().Bind<Norvex::IStorageService, User>();
    Services().Bind<BaseUser, User>();
    // NonLazy has the player built without waiting for somebody to ask for it.
    Services().Bind<User>().NonLazy();
    Services().Bind<StateSegmentationManager>().NonLazy();
    BindComponent<ILevelProgressionManager, LevelProgressionManager>();
    BindComponent<ISessionCounts, Sessions>();
    BindComponent<IUserIcon, UserIcon>();
    BindComponent<IAchievementState, Achievements>();
    BindComponent<PersistentTiersManager>();
}
void UserInstaller::Describe(TypeDescription<UserInstaller> type) { type.Base<AssetInstaller>(); }
DESCRIBED_TYPE(UserInstaller, "Tarrowby.UserInstaller")

}
