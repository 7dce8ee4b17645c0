/*
 * Builds debug pages for the inbox, for invitations with their links, and for the sound settings.
 * Input rows are captured by the buttons and read at the click, so a button works with what the
 * tester entered last. The long and the short invite link both end in LogAndCopy, the short one
 * only once the shortening service has answered. The invite counters come last, as they exist only
 * with an InviteFlowModel.
 */
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Friends/DeepLinkFriendHelper.h"
#include "Game/Friends/DeepLinkInviteHelper.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/Invites/InviteFlowModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Links/DeepLinkService.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/Utilities/NativeUtils.h"
#include "Hostside/Frames/Console.h"
#include "WendalShortUrlSdk/WendalShortUrl.h"

// The inbox, invitations and sounds.
namespace Tarrowby {

using namespace Norvex;

MENU_TOOL(InboxV3Widget, "InboxV3") {
    const auto inbox = page.First<InboxV3Manager>();
    inbox.Button("Clear sent messages", &InboxV3Manager::DebugPurgeAllSentMessages);
    // Starts at 0, so a number has to be entered before the button below asks for any messages.
    const DebugRow number = page.Number("Fake messages to add", 0);
    inbox.Button("Add fake messages",
                 [number](InboxV3Manager &manager) { manager.DebugAddFakeMessages(number.Number()); });
    inbox.Button("Purge fake messages", &InboxV3Manager::DebugPurgeFakeMessages);
    page.Text("Be sure to press Enter after changing the number of fake messages to add. In order to see the effects "
              "of the Add and Purge buttons, you will need to either enter and leave a level, or close and relaunch "
              "the game. We do not immediately refresh the inbox in order to preserve the established inbox flow.");
}

// An empty link means there was none to get. It is dropped here, so the clipboard keeps what it
// had.
static void LogAndCopy(const std::string &link) {
    if (link.empty())
        return;
    Console::Log(link);
    NativeUtils::CopyToClipboard(link);
}

MENU_TOOL(InviteFlowWidget, "Achievement/InviteFlow") {
    // An empty optional tells a missing configuration apart from a setting that is off.
    page.Text("Use Short URL: {0}", []() -> std::optional<bool> {
        const auto *const config = FindConfig<WendalSmallFeatureConfig>();
        return config ? std::optional(config->useShortUrl) : std::nullopt;
    });
    page.Button("Log and Copy Long Invite URL", [] { LogAndCopy(DeepLinkInviteHelper::GetInviteURL().value_or("")); });
    // Shortening takes a list, here with a single link, and answers later through Then. Without an
    // invite link no request is made.
    page.Button("Log and Copy Short Invite URL", [] {
        if (const std::optional<std::string> link = DeepLinkInviteHelper::GetInviteURL())
            Kelvane::WendalShortUrlSdk::WendalShortUrl::Service()->Shorten({*link})->Then(&LogAndCopy);
    });
    const auto links = page.First<DeepLinkService>();
    const DebugRow link = page.Field("Fake install URL", {.name = "installUrlTF"});
    // Both steps get the same text: the service receives the link first, then the helper tries to
    // add the friend it names.
    links.Button("Fake install from URL", [link](DeepLinkService &service) {
        service.DebugReceiveDeepLink(link.Text());
        DeepLinkFriendHelper::TryAddFriendFromDeeplink(link.Text(), "deeplink_install");
    });
    links.Button("Clear saved deeplink", &DeepLinkService::MarkDeepLinkUsed);

    // Ends the page here if the feature is missing, so rows that don't depend on it belong above
    // this check.
    if (!FindFeature<InviteFlowModel>())
        return;
    const auto invites = page.First<InviteFlowModel>();
    invites.Text("Fulfilled Invites: {0}", &InviteFlowModel::FulfilledInvites);
    // The buttons change the model directly through its debug methods; the count itself is not
    // kept on the page.
    invites.Button("Increase Fulfilled Invites", &InviteFlowModel::DebugIncreaseFulfilledInvites);
    invites.Button("Reset Fulfilled Invites", &InviteFlowModel::DebugResetFulfilledInvites);
    invites.Text("Tier: {0}", &InviteFlowModel::CurrentTier);
    invites.Button("Increase Tier", &InviteFlowModel::DebugIncreaseTier);
    invites.Button("Reset Tier", &InviteFlowModel::DebugResetTier);
    invites.Button("Reset FTUE", &InviteFlowModel::DebugResetFTUE);
}

MENU_TOOL(SoundSettingsWidget, "Default") {
    page.Title("Audio Settings");
    const auto sounds = page.First<SoundService>();
    sounds.Switch(
        "Sound Effects", [](const SoundService &service) { return service.Settings().SfxOn(); },
        [](SoundService &service, bool isOn) {
            // Set before the listeners are notified, or they would still read the old value.
            service.Settings().SetSfxOn(isOn);
            service.Settings().NotifyListeners();
        });
    // Music has its own flag but shares the listeners with the sound effects, so they are notified
    // for either switch.
    sounds.Switch(
        "Music", [](const SoundService &service) { return service.Settings().MusicOn(); },
        [](SoundService &service, bool isOn) {
            service.Settings().SetMusicOn(isOn);
            service.Settings().NotifyListeners();
        });
}

}
