/*
 * Decides whether the player's name and picture from the social network may be used, and keeps a
 * cache of round pictures by player id. The first request for a player starts a download, and
 * later ones share its future. Link, unlink and profile events check the local player's picture
 * again and reload it if its address has changed. An answer is used just if its address is still
 * the one last asked for.
 */
#include "Game/Profile/FacebookProfileHelper.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Accounts/PlayerInfoHelper.h"
#include "Game/Events/AccountEvents.h"
#include "Game/Profile/PlayerProfileUtil.h"
#include "Game/Profile/WendalPlayerProfileWrapper.h"
#include "Game/UI/Sprites/TextureExtensions.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Web/WebRequest.h"

namespace Tarrowby {

FacebookProfileHelper::FacebookProfileHelper() {
    Norvex::EventService &events = *Norvex::Services::Event();
    events.AddEventHandler<AuthLinkResultEvent>(this, &FacebookProfileHelper::RefreshLocalPicture);
    events.AddEventHandler<AuthUnlinkResultEvent>(this, &FacebookProfileHelper::RefreshLocalPicture);
    events.AddEventHandler<Norvex::ProfilePopulatedEvent>(this, &FacebookProfileHelper::RefreshLocalPicture);
}

// --- The player's own account ---

Norvex::FacebookUserPtr FacebookProfileHelper::LinkedUser() {
    const Norvex::ServiceRef<Norvex::IFacebookProfileService> network;
    const Norvex::FacebookUserPtr user = network ? network->User() : nullptr;
    const auto account = user ? PlayerInfoHelper::PlayerInfo() : nullptr;
    const auto linked = account ? account->FacebookIds() : std::nullopt;
    // A signed-in user counts only if his id is among those linked to the game account. A missing
    // service, user or account ends in null as well.
    return linked && std::ranges::count(*linked, user->ID()) > 0 ? user : nullptr;
}

bool FacebookProfileHelper::HasFbNameAccess() {
    return !IAgeGateService::IsKnownToBeUnderAge() &&
           (Platform::IsWeb || PlayerInfoHelper::HasConnectedWith(Kelvane::AuthSdk::AccountType::Facebook));
}

bool FacebookProfileHelper::HasFbPictureAccess() {
    // A linked player who isn't signed in at the moment still has access if his stored profile
    // names a picture.
    return HasFbNameAccess() &&
           (Platform::IsWeb || LinkedUser() || !PlayerProfileUtil::StoredProfile()->Picture.empty());
}

std::string FacebookProfileHelper::LocalPictureUrl() {
    if (!HasFbPictureAccess())
        return "";
    const Norvex::FacebookUserPtr user = LinkedUser();
    const Norvex::IFacebookPictureData *picture = user && user->Picture() ? user->Picture()->Data() : nullptr;
    // The address from the current session goes first, and the stored one stands in when there is
    // none.
    return picture ? picture->URL() : PlayerProfileUtil::StoredProfile()->Picture;
}

std::string FacebookProfileHelper::LocalFirstName() {
    if (!HasFbNameAccess())
        return "";
    const Norvex::FacebookUserPtr user = LinkedUser();
    return user && !user->FirstName().empty() ? user->FirstName() : PlayerProfileUtil::StoredProfile()->RealName;
}

// --- Pictures ---

FacebookProfileHelper::SpriteFuture FacebookProfileHelper::TryGetSpriteForLocalPlayer() {
    return TryGetSpriteForPlayerId(PlayerProfileUtil::LocalPlayerId());
}

FacebookProfileHelper::SpriteFuture FacebookProfileHelper::TryGetSpriteForPlayerId(const std::string &playerId) {
    if (playerId.empty())
        return nullptr;
    // Just the call that creates the entry starts a fetch, so repeated requests for a player don't
    // download twice.
    const auto [picture, isNew] = pictures.try_emplace(playerId);
    if (isNew && playerId == PlayerProfileUtil::LocalPlayerId())
        Fetch(playerId, LocalPictureUrl());
    else if (isNew)
        Norvex::ServiceRef<WendalPlayerProfileWrapper>()->TryGetPlayer(playerId)->AddListener(
            {this, [this, playerId](const PlayerPtr &player) { Fetch(playerId, player->Picture); }});
    return picture->second.future;
}

void FacebookProfileHelper::RefreshLocalPicture() {
    if (pictures.empty())
        return;
    const auto own = pictures.find(PlayerProfileUtil::LocalPlayerId());
    // Reloads a picture that has been requested before, if it has no sprite yet or its address is
    // out of date.
    if (own != pictures.end() && (!own->second.sprite || own->second.url != LocalPictureUrl()))
        Fetch(own->first, LocalPictureUrl());
}

void FacebookProfileHelper::Fetch(const std::string &playerId, const std::string &url) {
    // Noted before the download starts, because OnFetched compares its answer with it.
    pictures[playerId].url = url;
    // Without an address the result is an empty response, handled like a failed download.
    if (url.empty())
        return OnFetched(playerId, url, {});
    FetchTextureFromURL(url)->WithValue(
        {this, [this, playerId, url](const TextureResponse &response) { OnFetched(playerId, url, response); }});
}

void FacebookProfileHelper::OnFetched(const std::string &playerId, const std::string &url,
                                      const TextureResponse &response) {
    Picture &picture = pictures[playerId];
    // If address A is requested and then B, a late answer for A no longer matches and is dropped,
    // so it can't replace B.
    if (picture.url != url)
        return;
    // The sprite was made from the old texture, so it goes before that texture is replaced.
    picture.sprite = nullptr;
    picture.texture = response.Texture;
    // Leaves the future open with its listeners, because a later profile or link may bring a picture.
    if (!picture.texture)
        return picture.future->SetTempData(nullptr);
    Texture2DExtensions::CropToCircle(*picture.texture);
    picture.sprite = Sprite::Create(picture.texture.get(), {{}, picture.texture->Size()});
    picture.future->SetData(picture.sprite.get());
}

// Both parameters are taken by value, because the routine goes on after its caller has returned
// and references could dangle.
static Routine DownloadPortrait(std::string url, FacebookProfileHelper::TextureFuture future) {
    WebRequest request("GET", url);
    // 4 << 20 is 4 * 1,048,576 = 4,194,304. The address may lead to a file of whatever size.
    request.SetSizeLimit(4 << 20);
    request.Send();
    co_await request;
    // Waits for its turn before decoding, and lets frames pass meanwhile instead of blocking the
    // game.
    while (!Texture2DExtensions::TakeTurn())
        co_await NextFrame();
    FacebookProfileHelper::TextureResponse response;
    response.ResponseCode = request.ResponseCode();
    try {
        if (response.ResponseCode == 200)
            response.Texture = Texture2D::Decode(request.Body());
    } catch (const FormatError &) {
        // The texture stays null, which is no error here: players can name any address as their picture.
    }
    // Set after a failure too, with a null texture, so that OnFetched still runs.
    future->SetValue(response);
}

FacebookProfileHelper::TextureFuture FacebookProfileHelper::FetchTextureFromURL(const std::string &url, bool) {
    const auto future = std::make_shared<Norvex::Future<TextureResponse>>();
    Norvex::Services::Async()->StartRoutine(DownloadPortrait(url, future));
    return future;
}

void FacebookProfileHelper::Describe(TypeDescription<FacebookProfileHelper> type) { type.Constructor<>(); }
DESCRIBED_TYPE(FacebookProfileHelper, "Tarrowby.FacebookProfileHelper")

}
