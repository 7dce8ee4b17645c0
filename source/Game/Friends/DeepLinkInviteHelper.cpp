/*
 * Builds the invitation link from the id in the stored profile, reports its creation to analytics
 * and passes it to the share dialog. ShareInvite gets its link from GetInviteURL, so each share
 * that has an id also counts as a newly created invitation.
 */
#include "Game/Friends/DeepLinkInviteHelper.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Friends/InviteTracking.h"
#include "Game/Profile/PlayerProfileUtil.h"

#include "Engine/Links/DeepLinkBuilder.h"
#include "Engine/Native/NativeShare.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "WendalShortUrlSdk/WendalShortUrl.h"

namespace Tarrowby {

std::optional<std::string> DeepLinkInviteHelper::GetInviteURL() {
    const std::string playerId = PlayerProfileUtil::StoredProfile()->Id;
    if (playerId.empty())
        return std::nullopt;
    const Dictionary parameters{{INVITER_KEY, playerId}};
    const std::string title = Norvex::Services::Translation()->Translate("invite_link_title");
    const std::string link = Norvex::DeepLinkBuilder::TarrowbyInvite(title).Build(parameters);
    // Must come after Build: the dictionary starts with the inviter's entry alone, and "id" is
    // read back from it here.
    InviteTracking::DispatchInviteCreatedAnalytics(std::string(parameters["id"].AsText()), playerId);
    return link;
}

void DeepLinkInviteHelper::ShareInvite(Delegate<void(bool isShared)> callback) {
    const std::optional<std::string> link = GetInviteURL();
    if (!link)
        return;
    const std::string text = Norvex::Services::Translation()->Translate("invite_share_text");
    const auto config = Norvex::Services::Config()->Get<WendalSmallFeatureConfig>();
    if (!config || !config->useShortUrl)
        return Norvex::NativeShare::Share(text, *link, callback);
    // A failed request becomes an empty string, which makes the next step share the long link
    // instead. The lambda copies link, text and callback because the answer may come after this
    // method has returned.
    Kelvane::WendalShortUrlSdk::WendalShortUrl::Service()
        ->Shorten({*link})
        ->Recover([](const std::exception_ptr &) { return std::string(); })
        ->Then([=](const std::string &shortLink) {
            Norvex::NativeShare::Share(text, shortLink.empty() ? *link : shortLink, callback);
        });
}

}
