#pragma once

#include "Game/Profile/PlayerRecord.h"
#include "Game/UI/Templates/SimpleFuture.h"

#include "Engine/Social/IFacebookProfileService.h"
#include "Hostside/Drawing/Sprite.h"

#include <map>

namespace Tarrowby {

// What may be shown of the player's account with the social network, and the cache of the pictures that it has of
// players. A picture that can't be had is none.
class FacebookProfileHelper final : public Target {
public:
    using SpriteFuture = std::shared_ptr<SimpleFuture<Ref<Sprite>>>;
    struct TextureResponse {
        std::shared_ptr<Texture2D> Texture;
        // 0 where no answer has come.
        int64_t ResponseCode = 0;
    };
    using TextureFuture = std::shared_ptr<Norvex::Future<TextureResponse>>;

    FacebookProfileHelper();
    static void Describe(TypeDescription<FacebookProfileHelper> type);

    // Who is logged in with the network, if that account is linked to this player.
    static Norvex::FacebookUserPtr LinkedUser();
    static bool HasFbPictureAccess();
    static bool HasFbNameAccess();
    // Both are empty without access. While the network is not logged in, they are those of the stored profile.
    static std::string LocalPictureUrl();
    static std::string LocalFirstName();

    // None for an empty id.
    SpriteFuture TryGetSpriteForPlayerId(const std::string &playerId);
    SpriteFuture TryGetSpriteForLocalPlayer();
    // Not cached. Every texture here can be read.
    static TextureFuture FetchTextureFromURL(const std::string &url, bool readable = false);

private:
    struct Picture {
        SpriteFuture future = std::make_shared<SimpleFuture<Ref<Sprite>>>();
        // The last one that was asked for.
        std::string url;
        std::shared_ptr<Texture2D> texture;
        Owned<Sprite> sprite;
    };

    void Fetch(const std::string &playerId, const std::string &url);
    void OnFetched(const std::string &playerId, const std::string &url, const TextureResponse &response);
    void RefreshLocalPicture();

    std::map<std::string, Picture> pictures;
};

}
