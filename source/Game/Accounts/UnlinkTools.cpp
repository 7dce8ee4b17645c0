/*
 * Offers debug tools for the links between a player and the sign-in accounts. The unlink buttons
 * look up an id, wrap it in the identity type of its kind and pass it to AuthService; the answer
 * arrives later and goes to the console through LogOutcome. The second tool works the other way:
 * it logs in to Facebook and, when that login completes, signs in to the game with the network's
 * token.
 */
#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Accounts/SignIn/AuthInitializer.h"
#include "Game/Events/ClickEvents.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "AuthSdk/AuthService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/IFacebookService.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Kelvane::AuthSdk;
using Norvex::Services;

// How many accounts of each kind the player still has.
static std::string AccountsOf(const Kelvane::AuthSdk::IPlayerInfo &player) {
    using enum Kelvane::AuthSdk::IPlayerInfo::Kind;
    // The labels appear only in the log. A kind that isn't listed here is left out of the counts.
    static constexpr std::pair<std::string_view, Kelvane::AuthSdk::IPlayerInfo::Kind> kinds[] = {
        {"Facebook", Facebook},           {"Google", GoogleSignIn},    {"Apple", Apple},
        {"Game Center", AppleGameCenter}, {"Google Play", GooglePlay}, {"guest", Guest}};
    std::string accounts;
    // A kind without ids counts as 0. With two Facebook ids and nothing else, the text begins ",
    // Facebook: 2, Google: 0"; the leading comma joins it to the player id that LogOutcome writes
    // before it.
    for (const auto &[name, kind] : kinds)
        accounts += Format(", {0}: {1}", name, player.IdsOf(kind).value_or(std::vector<std::string>()).size());
    return accounts;
}

static void LogOutcome(const Kelvane::CommonSdk::FuturePtr<UnlinkResult> &future) {
    future->Then([](const UnlinkResult &result) {
        // Indexed by the numeric value of result.Status, so the names must keep the order and
        // number of its values.
        static constexpr std::string_view outcomes[] = {"Success", "InvalidCredentials", "LastAccount"};
        // Read when the result is there, so that the log shows the accounts that remain rather
        // than those from before. Without a player, the id and the counts stay empty.
        const PlayerInfoPtr player = AuthService::Service()->PlayerInfo();
        Console::Log(Format("Unlink: {0}, player {1}{2}", outcomes[size_t(result.Status)],
                            player ? player->PlayerId() : "", player ? AccountsOf(*player) : ""));
    });
    future->Catch([](const std::exception_ptr &error) { Console::Log("Unlink failed: " + MessageOf(error)); });
}

// Identity and type must name the same kind of account: the id is looked up by one and wrapped in
// the other, and nothing checks that they fit. Without an id of that kind, no request is made and
// nothing is logged.
template <typename Identity>
static void UnlinkFirst(AccountType type) {
    if (const std::optional<std::string> id = PlayerInfoHelper::FirstIdOf(type))
        LogOutcome(AuthService::Service()->UnlinkId(std::make_shared<Identity>(*id)));
}

static void UnlinkAllGuestIds() {
    const PlayerInfoPtr player = AuthService::Service()->PlayerInfo();
    if (!player)
        return;
    // The lambda holds its own copy of the id, since the list is a temporary that is gone when the
    // delay ends. Each request has its own log entry.
    for (const std::string &id : player->GuestIds().value_or(std::vector<std::string>()))
        Services::Async()->AfterDelay(
            0.5f, [id] { LogOutcome(AuthService::Service()->UnlinkId(std::make_shared<GuestIdentity>(id))); });
}

// Buttons that unlink the player's sign-ins, one by one. The outcome is logged.
CANVAS_TOOL(UnlinkAuthDebug) {
    page.Text("Unlink this player from:");
    const DebugForm buttons = page.Flow();
    buttons.Button("Facebook", [] { UnlinkFirst<FacebookClassicIdentity>(AccountType::Facebook); });
    buttons.Button("Google", [] { UnlinkFirst<GoogleSignInIdentity>(AccountType::GoogleSignIn); });
    buttons.Button("Apple", [] { UnlinkFirst<AppleIdentity>(AccountType::Apple); });
    buttons.Button("Game Center", [] { UnlinkFirst<AppleGameCenterIdentity>(AccountType::AppleGameCenter); });
    buttons.Button("Google Play", [] { UnlinkFirst<GooglePlayIdentity>(AccountType::GooglePlay); });
    // Uses credentials rather than a stored id, so unlike the buttons above it makes its request
    // without looking for an id first.
    buttons.Button("Guest", [] { LogOutcome(AuthService::Service()->Unlink(std::make_shared<GuestCredentials>())); });
    buttons.Button("All guest ids", &UnlinkAllGuestIds);
}

// Logs in to the social network, and then switches to the player of that network account. From then on, other logins to
// the network switch the player, too.
class GenericDeveloperTest final : public AbstractCanvasTool {
public:
    void BindOrGenerateUI(DebugForm &page) override {
        page.Button("Social login test", [this] { Test(); });
    }

    static void Describe(TypeDescription<GenericDeveloperTest> type) { type.Base<AbstractCanvasTool>(); }

private:
    void Test() {
        const auto events = Services::Event();
        // Subscribed before the login begins, so that its completion can't be missed.
        events->AddEventHandler<Norvex::LoginCompleteEvent>(this, &GenericDeveloperTest::OnLoginCompleteEvent);
        GameSocialClickEvent click;
        click.SocialReferrer = Root()->GetTransform()->Parent()->Name();
        click.NetworkId = "fb";
        events->Dispatch(click);
        Services::Facebook()->LoginWithReadPermissions();
    }
    void OnLoginCompleteEvent() {
        const auto network = Services::Facebook();
        // Token and ID are read only now, since they belong to the login that has just completed.
        // A missing ID is passed on as an empty string.
        Norvex::ServiceRef<AuthInitializer>()->Login(
            std::make_shared<FacebookClassicCredentials>(network->Token(), network->ID().value_or("")));
    }
};
DESCRIBED_TYPE(GenericDeveloperTest, "Tarrowby.GenericDeveloperTest")

}
