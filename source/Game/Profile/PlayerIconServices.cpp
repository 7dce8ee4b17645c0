/*
 * Keeps the avatars and frames that a player can wear, both through one template that filters the
 * designed list and applies the configured overrides. What the player owns and has selected lives
 * in his UserIcon, not here. Once the app is initialised, and again on config changes, logins and
 * changes of player, a player without a valid selection can get a default chosen by his id.
 * Widgets ask for picture references, which can fall back to a common picture. The installers at
 * the end bind each service to its interface and hand it its config.
 */
#include "Game/Profile/PlayerIconServices.h"

#include "Game/Events/AccountEvents.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Player/Records/Collections.h"
#include "Game/Player/User.h"
#include "Game/Profile/FacebookProfileHelper.h"
#include "Game/Profile/PlayerProfileConfig.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "ComplianceSdk/IComplianceService.h"
#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Configuration/ConfigChangeEvent.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Utilities/Randomizer.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"

namespace Tarrowby {

using namespace Norvex;

// The User service and its UserIcon have to exist when this is called. The record is looked up
// each time, so the services don't hold on to the record of one player when another takes his
// place.
static UserIcon &OwnIcon() { return *ServiceRef<User>()->GetComponent<UserIcon>(); }

// --- Both services ---

// Initialises at once if the app is initialised already, so only a fully constructed object may call this.
template <typename Definition>
void PlayerIconCatalogue<Definition>::AwaitApp() {
    // Initialize() relies on functions that the derived services supply, such as Overrides() and
    // Selected(). They can't be reached while the base class is being constructed, so each service
    // calls AwaitApp() in the body of its own constructor.
    RootProjectContext::OnAppInitialized().Add(Action(this, [this] { OnAppInitialized(); }));
}

template <typename Definition>
void PlayerIconCatalogue<Definition>::OnAppInitialized() {
    // The catalogue is filled before the handlers are added, so they find its definitions in
    // place.
    Initialize();
    EventService &events = *Services::Event();
    events.AddEventHandler<ConfigChangeEvent>(this, &PlayerIconCatalogue::Initialize);
    events.AddEventHandler<PlayerSignedIn>(this, &PlayerIconCatalogue::AssignAfterLogin);
    events.AddEventHandler<PlayerChanging>(this, &PlayerIconCatalogue::OnPlayerChanging);
    events.AddEventHandler<PlayerIdChanged>(this, &PlayerIconCatalogue::OnPlayerChanged);
}

// The order matters. Overrides are applied to a fresh copy of the designed list, so one that has
// been removed from the config loses its effect. The default comes last, because Enabled and
// UnlockedByDefault decide which icons qualify.
template <typename Definition>
void PlayerIconCatalogue<Definition>::Initialize() {
    InitFromConfig();
    ApplyConfigOverrides();
    TryAssignDefault();
}

// Leaves out definitions without an id or a picture. Of several with the same id the first wins,
// since Find() searches the list built so far: a, b, a becomes a, b.
template <typename Definition>
void PlayerIconCatalogue<Definition>::InitFromConfig() {
    definitions.clear();
    for (const Definition &definition : designed) {
        if (!definition.Id.empty() && !definition.SpriteReference.IsEmpty() && !Find(definition.Id))
            definitions.push_back(definition);
    }
}

// Overrides only switch flags of designed icons; an id that isn't in the catalogue adds nothing.
template <typename Definition>
void PlayerIconCatalogue<Definition>::ApplyConfigOverrides() {
    constexpr std::string_view ENABLED = "enabled", UNLOCKED_BY_DEFAULT = "unlockedByDefault";
    const auto &overrides = Overrides().DefinitionOverrides;
    for (Definition &definition : definitions) {
        const Dictionary *settings = overrides.Find(definition.Id);
        if (!settings)
            continue;
        // A value of another kind, such as a number or a string, leaves the designed flag as it
        // is.
        const auto read = [&](std::string_view key, bool &switched) {
            if (settings->Has(key) && (*settings)[key].Kind() == ValueKind::Bool)
                switched = Convert<bool>((*settings)[key]);
        };
        read(ENABLED, definition.Enabled);
        read(UNLOCKED_BY_DEFAULT, definition.UnlockedByDefault);
    }
}

// Selects a new player's default icon. It depends on his id, which he gets at his first login.
template <typename Definition>
void PlayerIconCatalogue<Definition>::AssignAfterLogin() {
    // A login during a change of player is passed over here; OnPlayerChanged catches up once the
    // id has changed. The event is sent only if a default was really assigned.
    if (!isChangingPlayer && TryAssignDefault())
        Services::Event()->Dispatch<PlayerProfileDisplayEdited>();
}

template <typename Definition>
void PlayerIconCatalogue<Definition>::OnPlayerChanged() {
    // Has to be cleared first, or AssignAfterLogin() would do nothing.
    isChangingPlayer = false;
    AssignAfterLogin();
}

// Returns true if it has replaced the selection. A selection that is disabled, no longer owned or
// without its pictures is replaced like a missing one. The separate test for an empty selection is
// needed because IsValidSelection() accepts it.
template <typename Definition>
bool PlayerIconCatalogue<Definition>::TryAssignDefault() {
    const std::string playerId = PlayerProfileUtil::LocalPlayerId();
    const std::string selected = Selected();
    if (playerId.empty() || NeedsNoDefault() || (!selected.empty() && IsValidSelection(selected)))
        return false;
    // With a hash of 17 and five valid defaults, the player gets the one at index 17 % 5 = 2.
    SetSelected(GetDefaultIdByIndex(PlayerProfileUtil::HashOfId(playerId)));
    ServiceRef<User>()->ApplyChanges();
    return true;
}

// Returns null for an unknown id. The pointer leads into the definitions and is valid only until
// InitFromConfig() rebuilds them, so it must not be stored.
template <typename Definition>
const Definition *PlayerIconCatalogue<Definition>::Find(std::string_view id) const {
    const auto found = std::ranges::find(definitions, id, &Definition::Id);
    return found == definitions.end() ? nullptr : &*found;
}

template <typename Definition>
bool PlayerIconCatalogue<Definition>::IsMissingAsset(const WeakReference &reference) const {
    // On the web, availability isn't asked for: every reference that isn't empty counts as
    // present.
    return reference.IsEmpty() || (!Platform::IsWeb && !Services::Asset()->IsAssetAvailable(reference));
}

template <typename Definition>
bool PlayerIconCatalogue<Definition>::HasPictures(const Definition &definition) const {
    return !IsMissingAsset(definition.SpriteReference);
}

// Accepts null, so that the result of Find() can be passed on unchecked.
template <typename Definition>
bool PlayerIconCatalogue<Definition>::IsValid(const Definition *definition) const {
    return definition && definition->Enabled && HasPictures(*definition);
}

// Icons unlocked by default have no entry among the purchases. If the config turns that flag off,
// players who have no such entry lose the icon, and TryAssignDefault() can replace it.
template <typename Definition>
bool PlayerIconCatalogue<Definition>::IsOwned(const Definition &definition) const {
    return definition.UnlockedByDefault || Purchased().Has(definition.Id);
}

template <typename Definition>
bool PlayerIconCatalogue<Definition>::IsValidSelection(std::string_view id) const {
    const Definition *definition = Find(id);
    // An empty id is valid and stands for no selection. IsValid() has to come first, since it
    // rejects the null definition that IsOwned() would be given for an unknown id.
    return id.empty() || (IsValid(definition) && IsOwned(*definition));
}

// Keeps the order of the definitions. With defaultsOnly, purchases are ignored, so the list
// doesn't depend on what this player has bought.
template <typename Definition>
std::vector<std::string> PlayerIconCatalogue<Definition>::GetValidSelections(bool defaultsOnly) const {
    std::vector<std::string> ids;
    for (const Definition &definition : definitions) {
        if (IsValid(&definition) && (defaultsOnly ? definition.UnlockedByDefault : IsOwned(definition)))
            ids.push_back(definition.Id);
    }
    return ids;
}

template <typename Definition>
std::string PlayerIconCatalogue<Definition>::GetDefaultIdByIndex(int32_t index) const {
    const std::vector<std::string> ids = GetValidSelections(true);
    // Any index is allowed. With three defaults, -7 gives 7 % 3 = 1, the second one; with a fourth
    // default it would give 7 % 4 = 3, so changing the list changes who gets what. The index is
    // widened first because the absolute value of the lowest int32_t doesn't fit into 32 bits.
    return ids.empty() ? "" : ids[size_t(std::abs(int64_t(index))) % ids.size()];
}

template <typename Definition>
std::string PlayerIconCatalogue<Definition>::GetRandomDefaultId() const {
    auto &random = RandomizerRegistry::Get("PlayerIcons", Randomizer::RandomSeed());
    // The upper bound is at least 1, so the range isn't empty when there are no defaults; the
    // result is then an empty id.
    return GetDefaultIdByIndex(random.CreateInt(0, std::max(int32_t(GetValidSelections(true).size()), 1)));
}

// Only ownership counts here: an icon that is disabled or lacks its pictures can be unlocked as
// well. Nothing is saved, so the caller has to apply the changes, for frames as for avatars.
template <typename Definition>
bool PlayerIconCatalogue<Definition>::Unlock(const std::string &id) {
    const Definition *definition = Find(id);
    const bool isNew = definition && !IsOwned(*definition);
    // The key alone marks the icon as owned; IsOwned() doesn't look at the value.
    if (isNew)
        Purchased().Set(id, Dictionary());
    return isNew;
}

// Ignores an id that is unknown, invalid or not owned. Unlike Unlock(), it applies the changes
// itself. After an empty id, the next TryAssignDefault() chooses a default again unless
// NeedsNoDefault() holds.
template <typename Definition>
void PlayerIconCatalogue<Definition>::Select(const std::string &id) {
    if (!IsValidSelection(id))
        return;
    SetSelected(id);
    ServiceRef<User>()->ApplyChanges();
}

template <typename Definition>
WeakReference PlayerIconCatalogue<Definition>::PictureOr(const WeakReference Definition::*picture, std::string_view id,
                                                         const WeakReference &fallback) const {
    // Neither Enabled nor ownership is checked, because the id may belong to another player: his
    // icon is still drawn if it has been disabled or the local player doesn't own it.
    const Definition *definition = Find(id);
    return definition && !IsMissingAsset(definition->*picture) ? definition->*picture : fallback;
}

// Makes the template's functions, which are defined in this file, available to the inline functions in the header.
template class PlayerIconCatalogue<PlayerAvatarDefinition>;
template class PlayerIconCatalogue<PlayerFrameDefinition>;

// --- Avatars ---

PlayerAvatarService::PlayerAvatarService(const PlayerAvatarConfig &config)
    : PlayerIconCatalogue(config.definitions), fallbackSprite(config.fallbackSprite) {
    AwaitApp();
}

// Avatars have two more triggers than frames, because unlinking an account or a new compliance
// state can change whether the network's picture may be shown. The compliance service is optional.
void PlayerAvatarService::OnAppInitialized() {
    PlayerIconCatalogue::OnAppInitialized();
    Services::Event()->AddEventHandler<AuthUnlinkResultEvent>(this, &PlayerAvatarService::OnAuthUnlinkResult);
    if (const ServiceRef<Kelvane::ComplianceSdk::IComplianceService> compliance; compliance)
        compliance->OnComplianceStateChanged.Add({this, [this](const auto &) { OnComplianceStateChanged(); }});
}

void PlayerAvatarService::RepairAndRedraw() {
    TryAssignDefault();
    // Sent even if no default was assigned, unlike in AssignAfterLogin(): the picture on show can
    // change while the selected avatar stays the same.
    Services::Event()->Dispatch<PlayerProfileDisplayEdited>();
}

WeakReference PlayerAvatarService::GetSpriteReference(std::string_view id, bool allowFallback) const {
    return PictureOr(&PlayerAvatarDefinition::SpriteReference, id, allowFallback ? fallbackSprite : WeakReference());
}

ISpriteService::SpriteLoad PlayerAvatarService::GetAvatarSprite(std::string_view id, bool allowFallback,
                                                                bool cacheAsset) const {
    const auto load = ServiceRef<ISpriteService>()->TryLoadSprite(GetSpriteReference(id, allowFallback), cacheAsset);
    // Callers get a future in any case and needn't check for null.
    return load ? load : std::make_shared<Future<Ref<Sprite>>>();
}

const DefinitionOverrideConfig &PlayerAvatarService::Overrides() const {
    return *Services::Config()->Get<PlayerAvatarOverrideConfig>();
}
std::string PlayerAvatarService::Selected() const { return OwnIcon().SelectedAvatar(); }
void PlayerAvatarService::SetSelected(const std::string &id) { OwnIcon().SetSelectedAvatar(id); }
Dictionary PlayerAvatarService::Purchased() const { return OwnIcon().PurchasedAvatars(); }
// With access to the network's picture, the player can do without an avatar. An invalid selection
// is then left alone too, until the access ends and TryAssignDefault() runs again.
bool PlayerAvatarService::NeedsNoDefault() const { return FacebookProfileHelper::HasFbPictureAccess(); }

// --- Frames ---

PlayerFrameService::PlayerFrameService(const PlayerFrameConfig &config)
    : PlayerIconCatalogue(config.definitions), fallbackSprite(config.fallbackSprite),
      fallbackNameBackingSprite(config.fallbackNameBackingSprite) {
    AwaitApp();
}

WeakReference PlayerFrameService::GetSpriteReference(std::string_view id, bool allowFallback) const {
    return PictureOr(&PlayerFrameDefinition::SpriteReference, id, allowFallback ? fallbackSprite : WeakReference());
}

// Looked up apart from the frame's own sprite, so a frame that lacks only this picture keeps its
// sprite and gets the fallback behind the name.
WeakReference PlayerFrameService::GetNameBackingSpriteReference(std::string_view id, bool allowFallback) const {
    return PictureOr(&PlayerFrameDefinition::NameBackingSpriteReference, id,
                     allowFallback ? fallbackNameBackingSprite : WeakReference());
}

const DefinitionOverrideConfig &PlayerFrameService::Overrides() const {
    return *Services::Config()->Get<PlayerFrameOverrideConfig>();
}
std::string PlayerFrameService::Selected() const { return OwnIcon().SelectedFrame(); }
void PlayerFrameService::SetSelected(const std::string &id) { OwnIcon().SetSelectedFrame(id); }
Dictionary PlayerFrameService::Purchased() const { return OwnIcon().PurchasedFrames(); }
// A frame is offered only if both pictures are there, even though some widgets don't show the name
// background.
bool PlayerFrameService::HasPictures(const PlayerFrameDefinition &definition) const {
    return !IsMissingAsset(definition.SpriteReference) && !IsMissingAsset(definition.NameBackingSpriteReference);
}

// --- Installing ---

template <typename TInterface, typename TService, typename TConfig>
class PlayerIconServiceInstaller : public AbstractServiceInstaller<TService> {
public:
    static void Describe(TypeDescription<PlayerIconServiceInstaller> type) {
        type.template Base<AbstractServiceInstaller<TService>>().template Field<&PlayerIconServiceInstaller::config>(
            "config");
    }

private:
    void BindDependencies() override { this->Services().template Bind<TInterface, TService>(); }
    void SetConfigurationObject() override {
        // The service listens for events and assigns defaults from its construction on, so it must
        // not wait until somebody first asks for it.
        this->Services().NonLazy();
        // The service is given a copy, separate from the installer's own field.
        this->Services().template SetServiceConfigurationObject<TService>(std::make_shared<TConfig>(config));
    }

    TConfig config;
};

using PlayerAvatarServiceInstaller =
    PlayerIconServiceInstaller<IPlayerAvatarService, PlayerAvatarService, PlayerAvatarConfig>;
using PlayerFrameServiceInstaller =
    PlayerIconServiceInstaller<IPlayerFrameService, PlayerFrameService, PlayerFrameConfig>;
// The macro needs the aliases: commas in the template's argument list would be taken as separating
// the macro's arguments.
DESCRIBED_TYPE(PlayerAvatarServiceInstaller, "Tarrowby.PlayerAvatarServiceInstaller")
DESCRIBED_TYPE(PlayerFrameServiceInstaller, "Tarrowby.PlayerFrameServiceInstaller")

void PlayerAvatarDefinition::Describe(TypeDescription<PlayerAvatarDefinition> type) {
    // ApplyConfigOverrides() has its own constants for "enabled" and "unlockedByDefault", so
    // renaming a key here doesn't rename it there.
    type.Field<&PlayerAvatarDefinition::Id>("id")
        .Field<&PlayerAvatarDefinition::Enabled>("enabled")
        .Field<&PlayerAvatarDefinition::UnlockedByDefault>("unlockedByDefault")
        .Field<&PlayerAvatarDefinition::SpriteReference>("sprite");
}
void PlayerFrameDefinition::Describe(TypeDescription<PlayerFrameDefinition> type) {
    // A frame takes the id, the flags and its sprite from the avatar's description and adds only
    // the name background.
    type.Base<PlayerAvatarDefinition>().Field<&PlayerFrameDefinition::NameBackingSpriteReference>("nameBacking");
}
void PlayerAvatarConfig::Describe(TypeDescription<PlayerAvatarConfig> type) {
    type.Fields<&PlayerAvatarConfig::definitions, &PlayerAvatarConfig::fallbackSprite>();
}
void PlayerFrameConfig::Describe(TypeDescription<PlayerFrameConfig> type) {
    using Self = PlayerFrameConfig;
    type.Fields<&Self::definitions, &Self::fallbackSprite, &Self::fallbackNameBackingSprite>();
}
void PlayerAvatarService::Describe(TypeDescription<PlayerAvatarService> type) {
    // The type in the attribute, the constructor's parameter and the config that the installer
    // registers have to agree.
    type.Interface<IPlayerAvatarService>().Constructor<const PlayerAvatarConfig &>().Mark(
        ServiceConfigurationAttribute::Of<PlayerAvatarConfig>());
}
void PlayerFrameService::Describe(TypeDescription<PlayerFrameService> type) {
    type.Interface<IPlayerFrameService>().Constructor<const PlayerFrameConfig &>().Mark(
        ServiceConfigurationAttribute::Of<PlayerFrameConfig>());
}
DESCRIBED_TYPE(PlayerAvatarService, "Tarrowby.PlayerAvatarService")
DESCRIBED_TYPE(PlayerFrameService, "Tarrowby.PlayerFrameService")

}
