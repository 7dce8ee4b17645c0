/*
 * Fills debug pages with rows and buttons for trying out deep links, the share sheet and Facebook
 * calls, and for comparing the player's name across three services. The MENU_TOOL blocks lay out
 * the pages; the work itself is done in callbacks. These hold copies of the rows, read what a
 * tester typed with Text and write results with Show, possibly long after the block has returned.
 */
#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Accounts/SocialShareUtil.h"
#include "Game/Invites/InviteButtons.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Teams/ClubsServiceWrapper.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Links/DeepLinkBuilder.h"
#include "Engine/Links/DeepLinkService.h"
#include "Engine/Native/NativeShare.h"
#include "Engine/Social/FacebookSdk.h"
#include "Engine/Social/IFacebookProfileService.h"
#include "Engine/Utilities/NativeUtils.h"
#include "GameServices/Client.h"
#include "GameServices/display/DisplayManager.h"
#include "Hostside/Frames/Console.h"
#include "WendalPlayerProfileSdk/IWendalPlayerProfile.h"

// Tools for links into the game, sharing, the social network, and the player's names in the services.
namespace Tarrowby {

using namespace Norvex;

MENU_TOOL(DeepLinkWidget, "Default/DeepLinks") {
    const auto nothingYet = [] { return ""; };
    const DebugRow opened = page.Field("URL used to open app", nothingYet, {.name = "deepLinkUrlTF", .height = 48});
    // AddForEach tells of earlier links, too.
    if (const auto client = Services::Client())
        client->OnDeepLink().AddForEach({page.Root(), [opened](const std::string &link) { opened.Show(link); }});
    // The row is the source, not the service: this copies the link that was shown last, or blank
    // text if none has come.
    page.Button("Copy URL to Clipboard", [opened] { NativeUtils::CopyToClipboard(opened.Text()); });

    const auto links = page.First<DeepLinkService>();
    // Decided while the page is laid out: a link that arrives later doesn't add the button until
    // the page is built again.
    if (links.Get() && links.Get()->HasDeepLink())
        links.Button("Show Deep Link Parameters", [page](const DeepLinkService &service) {
            std::string lines;
            // One line for each pair: the key level with the value 7 becomes level = 7.
            for (const auto &[key, value] : service.GetDeepLinkQueryParams())
                lines += key + " = " + value + "\n";
            page.ShowModalScrollableTextPopup("Deep Link Parameters", lines);
        });
    links.Field("URL from DeepLinkService", &DeepLinkService::GetDeepLink, {.height = 48});

    const DebugRow converted = page.Field("FB Converted URL", nothingYet, {.name = "fbUrlTF", .height = 48});
    page.Button("Convert URL with FB SDK Call", [converted] {
        const std::shared_ptr<IFacebookSdk> sdk = FB::Sdk();
        if (!sdk)
            return;
        // Must be set before the call: an answer that came at once would otherwise be overwritten
        // by this notice. If no answer comes, the notice stays.
        converted.Show("Fetching URL...");
        sdk->FetchDeferredAppLink([converted](const std::string &link) { converted.Show(link); });
    });
    page.Button("Copy New Deeplink to Clipboard", [] {
        const Dictionary parameters{{"fake_key", "fake_value"}, {"other_key", "other_value"}};
        NativeUtils::CopyToClipboard(DeepLinkBuilder::TarrowbyInvite("").Build(parameters));
    });
}

MENU_TOOL(ShareWidget, "Default") {
    page.Title("Native Share");
    // The lambda below keeps this view after the function has returned. That works because the
    // view points to a literal, which lives as long as the program; a local string wouldn't do.
    constexpr std::string_view sampleHost = "search.example";
    page.Button(Format("Trigger Share Sheet (with {0})", sampleHost), [sampleHost] {
        NativeShare::Share("TEXT TO SHARE", Format("https://{0}/", sampleHost), [](bool isShared) {
            Console::Log(Format("Native Share Sheet completed. did share? {0}", isShared));
        });
    });
    const DebugRow url = page.Field("URL to Share", {.name = "shareUrlTF"});
    const DebugRow text = page.Field("Text to Share", {.name = "shareTextTF"});
    // Both rows are read at the click, so the latest edits count. Share takes the text first and
    // the address second, the reverse of the rows above.
    page.Button("Trigger Share Sheet (with url/text above)", [url, text] {
        NativeShare::Share(text.Text(), url.Text(), [](bool) { Console::Log("Native Share Sheet completed"); });
    });
}

// Null both without the profile service and when the service has no user, so callers need a single
// test.
static FacebookUserPtr UserOfNetwork() {
    const auto *const profiles = FindFeature<IFacebookProfileService>();
    return profiles ? profiles->User() : nullptr;
}

MENU_TOOL(FacebookHelperWidget, "Facebook") {
    const auto status = page.AddChildBox("Status").First<IFacebookService>();
    status.Text("Logged into FB: {0}", &IFacebookService::LoggedIn);
    status.Text("Auth linked to Fb id: {0}", [](const IFacebookService &) {
        return PlayerInfoHelper::HasConnectedWith(Kelvane::AuthSdk::AccountType::Facebook);
    });
    status.Text("Fb Profile populated: {0}", [] { return UserOfNetwork() != nullptr; });
    status.Text("First name: {0}", [] {
        const FacebookUserPtr user = UserOfNetwork();
        return user ? user->FirstName() : "";
    });
    status.Text("Picture: {0}", [] {
        const FacebookUserPtr user = UserOfNetwork();
        // User, picture and data can each be missing; a gap at any step gives a blank row instead
        // of a null access.
        const IFacebookPictureData *picture = user && user->Picture() ? user->Picture()->Data() : nullptr;
        return picture ? picture->URL() : "";
    });

    // The getter hands out a raw pointer, which doesn't keep the SDK alive: another owner has to.
    const auto actions = page.AddChildBox("Actions").Of<IFacebookSdk>([] { return FB::Sdk().get(); });
    actions.Button("App Request", [](IFacebookSdk &sdk) {
        sdk.AppRequest(InviteButton::Invitation(),
                       [](const FacebookResult &result) { Console::Log(result.RawResult); });
    });
    actions.Button("Share Link", [](IFacebookSdk &sdk) {
        sdk.ShareLink({.contentUrl = "https://kelvane.example/",
                       .title = "Kelvane Website",
                       .description = "the Kv website",
                       .photoUrl = ""},
                      {});
    });
    actions.Button("Feed Share", [] { SocialShareUtil::Share("id", "", nullptr, {}); });
}

// The player's name in his team. Null if the team doesn't list him, or has no name for him.
static std::optional<std::string> NameInClub(const ClubUserWrapper &user) {
    if (!user.CurrentClub)
        return "not found";
    const auto member = user.CurrentClub->Users.find(PlayerProfileUtil::LocalPlayerId());
    if (member == user.CurrentClub->Users.end() || !member->second.Data)
        return std::nullopt;
    const Value *const name = member->second.Data.Find(ClubsServiceWrapper::NameKey);
    if (!name)
        return std::nullopt;
    // A name that is there but isn't text counts as not found, unlike a missing one, which gives
    // null.
    return name->IsText() ? std::string(name->AsText()) : "not found";
}

MENU_TOOL(DisplayInfoWidget, "PlayerIcon/DisplayInfo") {
    const DebugRow inProfile = page.Text("PlayerProfile name:", {.name = "PlayerProfileName"});
    const DebugRow inGameServices = page.Text("GS name:", {.name = "GSName"});
    const DebugRow inClubs = page.Text("Clubs name:", {.name = "ClubsName"});
    page.Button("Get Display Info", [=] {
        const auto *const profiles = FindFeature<Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile>();
        const std::string name = profiles && profiles->MyPlayer() ? profiles->MyPlayer()->DisplayName : "";
        inProfile.Show("PlayerProfile name: " + (name.empty() ? "not found" : name));
        inGameServices.Show("GS name: " + Services::Client()->DisplayManager().DisplayName().value_or(""));

        // Holds the row by value because the answer can come after the click's handler has
        // returned. Show replaces the whole text, so the caption is added again.
        const auto show = [inClubs](const std::string &found) { inClubs.Show("Clubs name: " + found); };
        const auto answer = ServiceRef<ClubsServiceWrapper>()->GetUser()->Then([show](const ClubUserWrapper &user) {
            // On null the row keeps what it showed: the bare caption at first, or the result of an
            // earlier click.
            if (const std::optional<std::string> found = NameInClub(user))
                show(*found);
        });
        // A failed request reads the same as having no club.
        answer->Catch([show](const std::exception_ptr &) { show("not found"); });
    });
}

}
