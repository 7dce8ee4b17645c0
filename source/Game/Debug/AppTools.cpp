/*
 * Builds canvas pages that simulate a pause, switch the language or social login, show ids, and
 * start over as a new guest. Text rows are given functions instead of finished values, so a
 * refresh asks the services again. Changes to the program go through AppActions, while the page of
 * user ids also listens for account events and refreshes the rows they concern.
 */
#include "Game/Accounts/IPlayerInfo.h"
#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Debug/AppActions.h"
#include "Game/Debug/IDebugService.h"
#include "Game/Events/AccountEvents.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "OstrelSdk/OstrelService.h"

#include "AuthSdk/PlayerInfo.h"
#include "Engine/Services/IFacebookService.h"
#include "Engine/Services/SocialNetworkEvents.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Screens/Popup.h"
#include "Foundation/Json.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Stage.h"

// Testers' tools on the debug canvas: for the program itself, its device and the player's accounts.
namespace Tarrowby {

using namespace Norvex;
using Kelvane::OstrelSdk::OstrelManager;

static void CloseWhatIsOpen() {
    if (AbstractPopup *popup = Services::Popup()->CurrentPopup())
        popup->Close();
    ServiceRef<IDebugService>()->CloseMenu();
}

// The flag is shared because the functions of both rows outlive this call. It starts as false
// whenever the page is built, whatever was sent before: after a pause and a rebuild, the first
// press sends a pause again.
CANVAS_TOOL(ApplicationPauseToggleEventDebugWidget) {
    const auto paused = std::make_shared<bool>(false);
    page.Text("Application {0}", [paused] { return *paused ? "paused" : "running"; });
    // The flag is flipped first and its new value passed on, so the first press sends true. The
    // refresh then lets the row above show "paused".
    page.Button("Toggle Pause", [paused] { PretendPause(*paused = !*paused); }, {.then = AfterEdit::Refresh});
}

CANVAS_TOOL(ChangeLanguage) {
    page.Choice("Language", &LocaleTexts, &CurrentLocaleText, [](const std::string &locale) {
        // Closing comes first, so that the popup and the menu have been told to go before the
        // texts change.
        CloseWhatIsOpen();
        ChangeLocale(locale);
    });
}

CANVAS_TOOL(FBConnectDebugWidget) { page.Button("Toggle Social Login", &ToggleSocialLogin); }

// --- Player ids ---

static std::string OrNull(const std::optional<std::string> &id) { return id.value_or("null"); }
// A missing network service and a network without an id give the same answer, nullopt.
static std::optional<std::string> SocialNetworkId() {
    const ServiceRef<IFacebookService> network;
    return network ? network->ID() : std::nullopt;
}

// A missing social network id shows as empty text here, whereas UserIdsDebugWidget writes "null".
// No event refreshes these rows.
CANVAS_TOOL(GlobalIdsWidget) {
    page.Text("Device: {0}", [] { return OstrelManager::GetOSTREL(); });
    page.Text("Client: {0}", [] { return Services::Client()->ClientId(); });
    page.Text("Client's social id: {0}", [] { return Services::Client()->SocialId(); });
    page.Text("Social network: {0}", [] { return SocialNetworkId().value_or(""); });
}

// Null if nobody is signed in, or there are no accounts yet.
static Kelvane::AuthSdk::PlayerInfoPtr SignedInPlayer() {
    // The feature is looked up first, so that the helper isn't asked while there are no accounts.
    return FindFeature<IPlayerInfo>() ? PlayerInfoHelper::PlayerInfo() : nullptr;
}

// Gives one line to each provider that has ids: its label, then the ids as a JSON list. A player
// with two guest ids and nothing else gets a single line that starts with "Guest: " and holds
// both.
static std::string AuthIdsText() {
    const auto player = SignedInPlayer();
    if (!player)
        return {};
    std::vector<std::string> lines;
    for (const auto &[provider, ids] :
         std::initializer_list<std::pair<std::string_view, Kelvane::AuthSdk::IPlayerInfo::Ids>>{
             {"SIWA: ", player->AppleIds()},
             {"GC: ", player->AppleGameCenterIds()},
             {"Google: ", player->GoogleSignInIds()},
             {"GooglePlay: ", player->GooglePlayIds()},
             {"FB: ", player->FacebookIds()},
             {"Guest: ", player->GuestIds()}}) {
        List list;
        // A provider without a list is treated like one with an empty list, and both are left out
        // below.
        for (const std::string &id : ids.value_or(std::vector<std::string>()))
            list.Add(id);
        if (!list.IsEmpty())
            lines.push_back(std::string(provider) + Json::Stringify(list));
    }
    return Join("\n", lines);
}

// The rows are kept as handles, so that an event refreshes just those that it can have changed.
// The OSTREL row has no handle, as no event handled here concerns it.
CANVAS_TOOL(UserIdsDebugWidget) {
    page.Text("OSTREL: {0}", [] { return OrNull(OstrelManager::GetOSTREL()); });
    const DebugRow playerId = page.Text("PlayerId: {0}", [] {
        const auto player = SignedInPlayer();
        return player ? player->PlayerId() : "null";
    });
    const DebugRow socialId = page.Text("SocialId: {0}", [] { return OrNull(Services::Client()->SocialId()); });
    const DebugRow clientId = page.Text("ClientId: {0}", [] { return OrNull(Services::Client()->ClientId()); });
    const DebugRow networkId = page.Text("FBId: {0}", [] { return OrNull(SocialNetworkId()); });
    const DebugRow authIds = page.Text(&AuthIdsText);

    page.On<PlayerIdChanged>(Action([playerId] { playerId.Refresh(); }));
    // Another player brings other provider ids along, so both rows are read again.
    page.On<PlayerSignedIn>(Action([playerId, authIds] {
        playerId.Refresh();
        authIds.Refresh();
    }));
    page.On<LoginSuccessEvent>(Action([networkId] { networkId.Refresh(); }));
    // These two signals belong to the client itself, not to the page's events. They are hooked up
    // only if there is a client while the page is being built.
    if (const auto client = Services::Client()) {
        client->OnClientIdChange.Add({page.Root(), [clientId] { clientId.Refresh(); }});
        client->OnSocialConnect.Add({page.Root(), [socialId] { socialId.Refresh(); }});
    }
}

// Lets a tester begin anew, as another guest on another device.
CANVAS_TOOL(OstrelDebugWidget) {
    page.Button("Delete Ostrel", [page] {
        Services::Client()->DestructiveResetGame([page](bool hasSucceeded) {
            // After a failed reset this is the end: the identifier is kept and the game runs on.
            if (!hasSucceeded)
                return page.ShowModalScrollableTextPopup("Delete Ostrel", "Without a connection all stays as it is.");
            // This waits for the reset to succeed. Renewed any earlier, the device would have a
            // new identifier even though the old game was still there.
            RenewDeviceIdentifier();
            Stage::Current().AskToQuit();
        });
    });
}

}
