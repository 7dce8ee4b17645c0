#pragma once

#include "Game/Profile/PlayerRecord.h"
#include "Game/UI/Templates/SimpleFuture.h"

#include "Engine/Social/IFacebookProfileService.h"
#include "Hostside/Drawing/Sprite.h"

#include <map>

namespace Tarrowby {

// Knows what may be shown of the player's account with the social network, and caches the network's pictures of
// players. A picture that can't be loaded is null.
class FacebookProfileHelper final : public Target {
public:
    using SpriteFuture = std::shared_ptr<SimpleFuture<Ref<Sprite>>>;
    struct TextureResponse {
        std::shared_ptr<Texture2D> Texture;
        // 0 if no answer has come.
        int64_t ResponseCode = 0;
    };
    using TextureFuture = std::shared_ptr<Norvex::Future<TextureResponse>>;

    FacebookProfileHelper();
    static void Describe(TypeDescription<FacebookProfileHelper> type);

    // The user who is logged in with the network, if that account is linked to this player.
    static Norvex::FacebookUserPtr LinkedUser();
    static bool HasFbPictureAccess();
    static bool HasFbNameAccess();
    // The player's picture and first name in the network; while he isn't logged in there, those of the stored profile.
    // Each is empty without access to it (HasFbPictureAccess, HasFbNameAccess).
    static std::string LocalPictureUrl();
    static std::string LocalFirstName();

    // The future itself is null if the id is empty.
    SpriteFuture TryGetSpriteForPlayerId(const std::string &playerId);
    SpriteFuture TryGetSpriteForLocalPlayer();
    // Downloads the picture without caching it. All textures are readable, whatever the flag says.
    static TextureFuture FetchTextureFromURL(const std::string &url, bool readable = false);

private:
    struct Picture {
        SpriteFuture future = std::make_shared<SimpleFuture<Ref<Sprite>>>();
        // The url that was asked for last.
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
