/*
 * Fills the identifier and version rows of the settings and handles the smaller buttons: consent,
 * privacy, more settings, restoring purchases and support. IdentifierLabel writes the row from the
 * Prefix and Identifier of its subclass, and each subclass calls Update when it is created and
 * again on the events that can change its identifier. Buttons tied to a platform decide once, on
 * creation, whether they show. A tap on support passes the age gate first; then the help desk
 * opens with fields about the player, and a snapshot of the state is logged.
 */
#include "Game/Settings/InformationControls.h"

#include "Game/Accounts/Age/UnderageSupportPopup.h"
#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/IPlayerInfo.h"
#include "Game/Configuration/SmallFeatureConfig.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Player/User.h"
#include "Game/UI/Text/LabelTextUtility.h"
#include "Game/UI/Text/TextLinkHandlers.h"

#include "Engine/Native/HelpDesk.h"
#include "Engine/Native/KvUsercentrics.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Lenient.h"
#include "GameServices/Client.h"
#include "GameServices/id/IdentityManager.h"
#include "Hostside/Device/AppVersion.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Device/SystemMemory.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Web/ServerRoot.h"
#include "OstrelSdk/OstrelService.h"

namespace Tarrowby {

using namespace Norvex;

// An address that isn't configured makes the tap do nothing. The test comes before Fill, so it is
// the configured text that counts, not the completed address.
static void OpenUnlessEmpty(const std::string &address) {
    if (!address.empty())
        Device::OpenAddress(ServerRoot::Fill(address));
}

// --- Identifiers ---

static std::string OrNull(const std::string &identifier) { return identifier.empty() ? "null" : identifier; }

// Both parts come from the subclass. A player without an id gets the translated prefix followed by
// ": null".
void IdentifierLabel::Update() { LabelTextUtility::SetText(textMesh, Prefix() + Identifier()); }
// Copies the identifier without its prefix, so that it can be pasted as it is.
void IdentifierLabel::CopyToClipboard() const { Device::SetClipboard(Identifier()); }

// Gives an empty text if there is no account service. Kept apart from PlayerIDUpdater::Identifier
// because the help desk's fields need the bare value, without "null" in its place.
static std::string AccountId() {
    const ServiceRef<IPlayerInfo> account;
    return account ? account->PlayerId() : "";
}

void PlayerIDUpdater::OnCreated() {
    IdentifierLabel::OnCreated();
    Services::Event()->AddEventHandler<PlayerIdChanged>(this, &PlayerIDUpdater::Update);
    // The very first login raises this event, but no PlayerIdChanged.
    Services::Event()->AddEventHandler<PlayerSignedIn>(this, &PlayerIDUpdater::Update);
    // The id may be known already, in which case no event need follow to fill the row.
    Update();
}
std::string PlayerIDUpdater::Identifier() const { return OrNull(AccountId()); }
std::string PlayerIDUpdater::Prefix() const { return Services::Translation()->Translate("player_id") + ": "; }

void ClientIDUpdater::OnCreated() {
    IdentifierLabel::OnCreated();
    // Waits for the id only if there is none yet. Once known, it isn't followed any further.
    if (!Services::Client()->ClientId())
        Services::Client()->OnClientIdChange.Add(Delegate(this, &ClientIDUpdater::OnClientIdChange));
    Update();
}
void ClientIDUpdater::OnClientIdChange() {
    // Listens just once. The delegate must name the same object and method as the one added in
    // OnCreated, or the handler would stay.
    Services::Client()->OnClientIdChange.Remove(Delegate(this, &ClientIDUpdater::OnClientIdChange));
    Update();
}
std::string ClientIDUpdater::Identifier() const { return OrNull(Services::Client()->ClientId().value_or("")); }
std::string ClientIDUpdater::Prefix() const { return Services::Translation()->Translate("device_id") + ": "; }

void BaseFacebookIDUpdater::OnCreated() {
    IdentifierLabel::OnCreated();
    // Logging in and logging out both decide anew whether the row shows, so a row hidden at first
    // can appear while the settings are open.
    Services::Event()->AddEventHandler<LoginSuccessEvent>(this, &BaseFacebookIDUpdater::UpdateRow);
    Services::Event()->AddEventHandler<LogoutEvent>(this, &BaseFacebookIDUpdater::UpdateRow);
    UpdateRow();
}
void BaseFacebookIDUpdater::UpdateRow() {
    Update();
    // The row shows only with an id. That is why Identifier gives an empty text here and not
    // OrNull's "null", which would keep the row visible for good.
    Host()->SetActive(!Identifier().empty());
}
std::string BaseFacebookIDUpdater::Identifier() const { return Services::Facebook()->ID().value_or(""); }

void VersionNumberUpdater::OnCreated() {
    Component::OnCreated();
    // Set once, since the version can't change while the game runs. Version 1.2.3 would read
    // "v1.2.3".
    textMesh->SetText("v" + AppVersion::Current());
}

// --- Other buttons ---

void CMPButton::OnCreated() {
    Component::OnCreated();
    // On the web the first test already fails, so KvUsercentrics isn't asked there.
    Host()->SetActive(!Platform::IsWeb && KvUsercentrics::IsInCmpRegion());
}
void CMPButton::OnClicked() { KvUsercentrics::ShowSettings(); }

void GDPRButton::OnCreated() {
    Component::OnCreated();
    Host()->SetActive(Platform::IsIOS);
}
// Opens the configured page for deleting an Apple account, which fits the button's being shown on
// iOS alone. If the configuration or its addresses are missing, the tap does nothing.
void GDPRButton::OnClicked() {
    if (const auto *config = Services::Config()->Get<SmallFeatureConfig>(); config && config->urls)
        OpenUnlessEmpty(config->urls->deleteAppleAccount);
}

void PrivacyPolicyButton::OnClicked() { OpenUnlessEmpty(PrivacyPolicyAndTermsOfServiceLinks::PrivacyPolicyLink()); }

void SettingsMoreButton::OnClicked() {
    // A plain PopupConfig is enough: `type` alone picks the view, and there is no further data to
    // pass.
    const auto config = std::make_shared<PopupConfig>();
    config->type = CanvasViewType::SETTINGS_MORE;
    config->useOverlay = true;
    Services::Popup()->DisplayImmediate(config);
}

void RestorePurchasesComponent::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Shown on iOS only, whatever the store service offers elsewhere.
    Host()->SetActive(Platform::IsIOS);
}
void RestorePurchasesComponent::RestorePurchases() { ServiceRef<IStoreService>()->RestorePurchases(); }

// --- The help desk ---

void SupportComponent::OnSupportButtonPressed() {
    // Without a gate, or with permission for social networks, support opens directly. Otherwise
    // the underage popup takes its place, and if its config isn't valid, nothing opens at all.
    const ServiceRef<IAgeGateService> gate;
    if (!gate || gate->UnderAgePermission(AgePermission::SocialNetworks))
        return OpenSupport();
    const auto config = std::make_shared<UnderageSupportPopupConfig>();
    if (config->Valid())
        Services::Popup()->DisplayImmediate(config);
}

// Doesn't ask the age gate itself. It is exposed beside OnSupportButtonPressed, so whoever calls
// it directly skips that check.
void SupportComponent::OpenSupport() {
    HelpDesk::ShowFAQs({{"cifs", IssueFields()}, {"enableContactUs", "ALWAYS"}});
    LogStateSnapshot();
    Services::Client()->Update();
}

// Collects what the help desk attaches to a player's request. Unknown identifiers are sent as
// empty texts, not as the "null" shown in the rows.
Dictionary SupportComponent::IssueFields() {
    gs::Client &client = *Services::Client();
    const std::string socialId = client.SocialId().value_or("");
    const ServiceRef<IFacebookProfileService> profile;
    const auto friends = profile ? profile->Friends() : nullptr;
    const Dictionary fields;
    // Each value is sent as text, with its kind named beside it: level 42 becomes {"type":
    // "number", "value": "42"}. The dictionary is const, yet entries can still be set in it.
    const auto add = [&](std::string_view key, std::string_view type, const std::string &value) {
        fields.Set(key, Dictionary{{"type", type}, {"value", value}});
    };
    add("game", "singleline", "Tarrowby");
    add("game_level", "number", ToText(ServiceRef<User>()->MaxLevel()));
    add("client_id", "number", client.ClientId().value_or(""));
    add("account_id", "singleline", AccountId());
    add("facebook_id", "number", Services::Facebook()->ID().value_or(""));
    // Judged by the game client's social id, not by the Facebook id in the field before. The two
    // come from different services.
    add("facebook_connected", "boolean", socialId.empty() ? "false" : "true");
    // Both a missing profile service and a missing friends list count as 0 friends.
    add("number_of_facebook_friends", "number", friends ? ToText(friends->TotalNumberOfFriends()) : "0");
    add("device_id", "number", Kelvane::OstrelSdk::OstrelManager::GetOSTREL().value_or(""));
    // The social id is sent again here, but only while the identity manager has an active
    // identity.
    add("kvid", "singleline", client.IdentityManager().HasActive() ? socialId : "");
    return fields;
}

// Logs the state as an error, so that whoever answers the player finds it among the device's errors.
void SupportComponent::LogStateSnapshot() {
    gs::Client &client = *Services::Client();
    const Dictionary state = client.State();
    // A level that is missing or can't be read counts as 1. With `unlockedLevel` 57 in the state
    // and none under `rainbowRun`, the snapshot says 57 and 1.
    const auto levelIn = [](const Dictionary &tree) { return Lenient<int32_t>(tree, "unlockedLevel").value_or(1); };
    const List experiments;
    for (const std::string &label : client.ConfigLabels())
        experiments.Add(label);
    // "rainbowRun.unlockedLevel" is a single flat key, though its value comes from the nested
    // dictionary. "inventory" holds what the state calls `wallet`.
    const Dictionary snapshot{{"unlockedLevel", levelIn(state)},
                              {"rainbowRun.unlockedLevel", levelIn(DictionaryAt(state, "rainbowRun"))},
                              {"inventory", DictionaryAt(state, "wallet")},
                              {"experiments", experiments},
                              {"version", AppVersion::Current()},
                              {"systemMemory", SystemMemory::SizeInMegabytes()},
                              {"videoMemory", Device::GraphicsMemory()}};
    Services::GetLogger<SupportComponent>().Error("OpenSupport: State snapshot: {0}", Json::Stringify(snapshot));
}

// --- Descriptions ---

void IdentifierLabel::Describe(TypeDescription<IdentifierLabel> type) {
    using Self = IdentifierLabel;
    // The text field and the copy method are described here once for all identifier rows, so the
    // subclasses below name only their base.
    type.Base<Component>().Fields<&Self::textMesh>().Methods<&Self::CopyToClipboard>();
}
void PlayerIDUpdater::Describe(TypeDescription<PlayerIDUpdater> type) { type.Base<IdentifierLabel>(); }
void ClientIDUpdater::Describe(TypeDescription<ClientIDUpdater> type) { type.Base<IdentifierLabel>(); }
void BaseFacebookIDUpdater::Describe(TypeDescription<BaseFacebookIDUpdater> type) { type.Base<IdentifierLabel>(); }
void FacebookIDUpdater::Describe(TypeDescription<FacebookIDUpdater> type) { type.Base<BaseFacebookIDUpdater>(); }
void VersionNumberUpdater::Describe(TypeDescription<VersionNumberUpdater> type) {
    type.Base<Component>().Fields<&VersionNumberUpdater::textMesh>();
}
void CMPButton::Describe(TypeDescription<CMPButton> type) { type.Base<Component>().Methods<&CMPButton::OnClicked>(); }
void GDPRButton::Describe(TypeDescription<GDPRButton> type) {
    type.Base<Component>().Methods<&GDPRButton::OnClicked>();
}
void PrivacyPolicyButton::Describe(TypeDescription<PrivacyPolicyButton> type) {
    type.Base<Component>().Methods<&PrivacyPolicyButton::OnClicked>();
}
void SettingsMoreButton::Describe(TypeDescription<SettingsMoreButton> type) {
    type.Base<Component>().Methods<&SettingsMoreButton::OnClicked>();
}
void RestorePurchasesComponent::Describe(TypeDescription<RestorePurchasesComponent> type) {
    type.Base<AbstractBindableComponent>().Methods<&RestorePurchasesComponent::RestorePurchases>();
}
void SupportComponent::Describe(TypeDescription<SupportComponent> type) {
    // Both methods are exposed: the one with the age check and the one that opens support straight
    // away.
    type.Base<AbstractBindableComponent>()
        .Methods<&SupportComponent::OnSupportButtonPressed, &SupportComponent::OpenSupport>();
}
// Pairs each class with its name as text. The text doesn't follow when a class is renamed in the
// code.
DESCRIBED_TYPE(IdentifierLabel, "Tarrowby.IdentifierLabel")
DESCRIBED_TYPE(PlayerIDUpdater, "Tarrowby.PlayerIDUpdater")
DESCRIBED_TYPE(ClientIDUpdater, "Tarrowby.ClientIDUpdater")
DESCRIBED_TYPE(BaseFacebookIDUpdater, "Tarrowby.BaseFacebookIDUpdater")
DESCRIBED_TYPE(FacebookIDUpdater, "Tarrowby.FacebookIDUpdater")
DESCRIBED_TYPE(VersionNumberUpdater, "Tarrowby.VersionNumberUpdater")
DESCRIBED_TYPE(CMPButton, "Tarrowby.CMPButton")
DESCRIBED_TYPE(GDPRButton, "Tarrowby.GDPRButton")
DESCRIBED_TYPE(PrivacyPolicyButton, "Tarrowby.PrivacyPolicyButton")
DESCRIBED_TYPE(SettingsMoreButton, "Tarrowby.SettingsMoreButton")
DESCRIBED_TYPE(RestorePurchasesComponent, "Tarrowby.RestorePurchasesComponent")
DESCRIBED_TYPE(SupportComponent, "Tarrowby.SupportComponent")

}
