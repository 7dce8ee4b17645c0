/*
 * Adds a debug page for invitation links and the state of the invite feature. The link tools come
 * first and work without the feature; the rows for counts and tiers follow only if an
 * InviteFlowModel is found. Those rows call the model's own methods, so its saving and events
 * apply to them too.
 */
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Friends/DeepLinkFriendHelper.h"
#include "Game/Friends/DeepLinkInviteHelper.h"
#include "Game/Invites/InviteFlowModel.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Links/DeepLinkService.h"
#include "Engine/Utilities/NativeUtils.h"
#include "Hostside/Frames/Console.h"
#include "WendalShortUrlSdk/WendalShortUrl.h"

namespace Tarrowby {

using namespace Norvex;

static void LogAndCopy(const std::string &link) {
    // GetInviteURL() can yield no link, which the long-link button passes on as empty text.
    // Returning here keeps the clipboard as it was.
    if (link.empty())
        return;
    Console::Log(link);
    NativeUtils::CopyToClipboard(link);
}

MENU_TOOL(InviteFlowWidget, "Achievement/InviteFlow") {
    page.Text("Use Short URL: {0}", []() -> std::optional<bool> {
        const auto *const config = FindConfig<WendalSmallFeatureConfig>();
        // A missing config gives no value, which keeps it distinct from a switch that is off.
        return config ? std::optional(config->useShortUrl) : std::nullopt;
    });
    page.Button("Log and Copy Long Invite URL", [] { LogAndCopy(DeepLinkInviteHelper::GetInviteURL().value_or("")); });
    page.Button("Log and Copy Short Invite URL", [] {
        // Shortening is requested only if there is a link, and LogAndCopy() runs when the result
        // arrives.
        if (const std::optional<std::string> link = DeepLinkInviteHelper::GetInviteURL())
            Kelvane::WendalShortUrlSdk::WendalShortUrl::Service()->Shorten({*link})->Then(&LogAndCopy);
    });
    const auto links = page.First<DeepLinkService>();
    const DebugRow link = page.Field("Fake install URL", {.name = "installUrlTF"});
    // The row is captured and not its text, so both calls use what is in the field when the button
    // is pressed.
    links.Button("Fake install from URL", [link](DeepLinkService &service) {
        service.DebugReceiveDeepLink(link.Text());
        DeepLinkFriendHelper::TryAddFriendFromDeeplink(link.Text(), "deeplink_install");
    });
    links.Button("Clear saved deeplink", &DeepLinkService::MarkDeepLinkUsed);

    if (!FindFeature<InviteFlowModel>())
        return;
    const auto invites = page.First<InviteFlowModel>();
    invites.Text("Fulfilled Invites: {0}", &InviteFlowModel::FulfilledInvites);
    invites.Button("Increase Fulfilled Invites", &InviteFlowModel::DebugIncreaseFulfilledInvites);
    invites.Button("Reset Fulfilled Invites", &InviteFlowModel::DebugResetFulfilledInvites);
    invites.Text("Tier: {0}", &InviteFlowModel::CurrentTier);
    invites.Button("Increase Tier", &InviteFlowModel::DebugIncreaseTier);
    invites.Button("Reset Tier", &InviteFlowModel::DebugResetTier);
    // Puts the stored session back to -1, so the welcome popup counts as not yet shown.
    invites.Button("Reset FTUE", &InviteFlowModel::DebugResetFTUE);
}

}
