#include "Game/Player/User.h"

#include "Game/Configuration/GameConfig.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/LevelProgression.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/SessionDataStorage.h"
#include "Game/Player/Stats.h"
#include "Game/Player/ThemeStateData.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/UnlimitedBoosterController.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/State/DefaultUser.h"
#include "Engine/State/DeviceLocalStore.h"
#include "Engine/State/FinishUserStateChangeEvent.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "GameServices/persist/Persistence.h"
#include "GameServices/state/StateManager.h"

namespace Tarrowby {

using Norvex::Services;
using Norvex::UntypedDictionaryHelper;

// BaseUser

BaseUser::BaseUser() {
    Norvex::IStateHandlerFactory &factory = *Norvex::ServiceRef<Norvex::IStateHandlerFactory>();
    sessions = factory.Create<Norvex::DefaultSessions>();
    tutorials = std::make_shared<Tarrowby::Tutorials>();
    Services::Client()->OnStateChange.Add(Delegate(this, &BaseUser::OnStateChange));
}

void BaseUser::OnStateChange(const gs::state::StateEventArgs &) {
    Services::Async()->AtEndOfFrame(
        Action(this, [] { Services::Event()->Dispatch<Norvex::FinishUserStateChangeEvent>(); }));
}

void BaseUser::ApplyChanges() {
    Services::Client()->Update();
    Services::Client()->Persistence().Commit();
}

template <typename T>
T BaseUser::Get(std::string_view key, const std::type_identity_t<T> &defaultValue) const {
    return UntypedDictionaryHelper::Get<T>(Services::Client()->State(), key, defaultValue, true);
}
void BaseUser::Set(std::string_view key, Value value) const { Services::Client()->State().Set(key, std::move(value)); }

int64_t BaseUser::HasPaid() const { return Get<int64_t>("hasPaid", 0); }
void BaseUser::SetHasPaid(int64_t date) {
    if (HasPaid() == 0)
        Set("hasPaid", date);
}
bool BaseUser::HasConnectedFacebook() const { return Get<bool>("hasConnectedFacebook", false); }
void BaseUser::SetHasConnectedFacebook(bool hasConnected) { Set("hasConnectedFacebook", hasConnected); }
std::string BaseUser::PreferredLocale() const { return Get<std::string>("preferredLocale", ""); }
void BaseUser::SetPreferredLocale(const std::string &locale) { Set("preferredLocale", locale); }
Norvex::ISessions &BaseUser::Sessions() { return *sessions; }
Norvex::ITutorials &BaseUser::Tutorials() { return *tutorials; }

void BaseUser::Describe(TypeDescription<BaseUser> type) { type.Interface<Norvex::IUserStateService>(); }
DESCRIBED_TYPE(BaseUser, "Tarrowby.BaseUser")

// User

User::User() {
    const Inventory &inventory = AddComponent<Inventory>();
    AddComponent<Levels>();
    AddComponent<Stats>();
    AddComponent<LevelProgressionManager>(*this);
    AddComponent<SelectedBoosters>(inventory.Boosters());
    AddComponent<ThemeStateData>();
}

int32_t User::MaxLevel() const { return LevelUtil::GetMaxLevel(Services::Config()->Get<GameConfig>()->MaxEpisodes); }

bool User::IsEOC() const { return UnlockedLevel() == MaxLevel() && (*GetComponent<Levels>())[MaxLevel()].Score() > 0; }

int32_t User::UnlockedLevel() const { return std::clamp(Get<int32_t>("unlockedLevel", 1), 1, MaxLevel()); }
void User::SetUnlockedLevel(int32_t value) {
    value = std::min(value, MaxLevel());
    if (value <= UnlockedLevel())
        return;
    Set("unlockedLevel", value);
    Norvex::DeviceLocalStore::SetUnlockedLevel(value);
    GetComponent<Stats>()->SetLastUnlockedLevelTimestamp(Norvex::DateTimeUtil::GetUnixTime());
    Services::Client()->SetIdentifier("unlockedLevelId", ToText(value));
}
int32_t User::UnlockedEpisode() const { return LevelUtil::GetEpisodeFromLevel(UnlockedLevel()); }

int64_t User::UnlockedEpisodeTimestamp() const { return Get<int64_t>("unlockedEpisodeTimestamp", 0); }
void User::SetUnlockedEpisodeTimestamp(int64_t value) { Set("unlockedEpisodeTimestamp", value); }
int32_t User::FallbackLevelOffset() const { return Get<int32_t>("flo", 1); }
void User::SetFallbackLevelOffset(int32_t value) { Set("flo", value); }

bool User::PrivacyPolicyAffirmed() const { return Get<bool>("privacyPolicyAffirmed", false); }
void User::SetPrivacyPolicyAffirmed(bool value) { Set("privacyPolicyAffirmed", value); }

void User::Describe(TypeDescription<User> type) { type.Base<BaseUser>().Constructor<>(); }
DESCRIBED_TYPE(User, "Tarrowby.User")

void UserInstaller::InstallBindings() {
    Services().Bind<UnlimitedBoosterController>().NonLazy();
    Services().Bind<BaseUser, User>().NonLazy();
    Services().Bind<User>().NonLazy();
    Services().BindFromMethod<ILevelProgressionManager>(
        [](const Type &) { return Norvex::ServiceRef<User>()->GetComponent<LevelProgressionManager>(); });
    Services().Bind<ISessionDataStorage, SessionDataStorage>();
}
void UserInstaller::Describe(TypeDescription<UserInstaller> type) { type.Base<AssetInstaller>(); }
DESCRIBED_TYPE(UserInstaller, "Tarrowby.UserInstaller")

}
