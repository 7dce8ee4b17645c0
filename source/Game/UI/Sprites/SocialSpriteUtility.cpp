/*
 * Keeps one sprite per player id in a process-wide map and fills it from a web download or from a
 * game asset. A request for a known id calls back at once; otherwise the kind of picture chooses
 * the way. A download waits for its turn, is cropped to a circle and stored, while an asset's
 * sprite is stored as it is. Both ways look at the map again before storing, since another request
 * may have finished meanwhile.
 */
#include "Game/UI/Sprites/SocialSpriteUtility.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/ProcessState.h"
#include "Game/Accounts/IGameUser.h"
#include "Game/Events/SocialPanelEvents.h"
#include "Game/UI/Sprites/TextureExtensions.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Web/WebRequest.h"

namespace Tarrowby {

namespace {
struct SocialSprite {
    Ref<Sprite> sprite;
    // Only set for a downloaded picture.
    Owned<Texture2D> texture;
    // Declared after the texture, so that it is destroyed before the texture it draws from.
    Owned<Sprite> ownSprite;
};
struct SocialSprites {
    std::map<std::string, SocialSprite> socialSpriteData;
    std::vector<std::string> onScreenUserIds;
};
constinit ProcessWide<SocialSprites> socialSprites;
}

std::vector<std::string> &SocialSpriteUtility::OnScreenUserIds() { return socialSprites.Get().onScreenUserIds; }

Sprite *SocialSpriteUtility::GetSpriteForGameUser(const std::string &gameUserId) {
    const auto &known = socialSprites.Get().socialSpriteData;
    const auto found = known.find(gameUserId);
    return found == known.end() ? nullptr : found->second.sprite.Get();
}

static void KeepDownloadedPicture(const std::string &id, const WebRequest &request) {
    SocialSprite entry{.texture = Texture2D::Decode(request.Body(), id)};
    Texture2DExtensions::CropToCircle(*entry.texture);
    entry.ownSprite = Sprite::Create(entry.texture.get(), {{}, entry.texture->Size()});
    entry.sprite = entry.ownSprite.get();
    // Stored only after decoding and cropping, so that an error in either leaves no entry that
    // would block a later request. The event comes afterwards, so that its handlers can find the
    // sprite.
    socialSprites.Get().socialSpriteData[id] = std::move(entry);
    if (std::ranges::count(SocialSpriteUtility::OnScreenUserIds(), id) > 0)
        Norvex::Services::Event()->Dispatch<KingOfTheIslandReadyEvent>();
}

// The id and the URL are taken by value, since the routine goes on after its caller has returned.
static Routine AddSpriteFromUserURL(std::string id, std::string url, Action onComplete) {
    WebRequest request("GET", url);
    request.Send();
    co_await request;
    // If three downloads are ready in the same frame, one goes on now and the others in later
    // frames.
    while (!Texture2DExtensions::TakeTurn())
        co_await NextFrame();
    if (request.IsConnectionError() || request.IsHttpError()) {
        Console::Error(request.Error());
    } else if (SocialSpriteUtility::GetSpriteForGameUser(id)) {
        Console::Warning("Sprite Data for requested FriendID already exists.");
        co_return;
    } else {
        // Errors are caught, since the download may not be a picture.
        Guarded([&] { KeepDownloadedPicture(id, request); });
    }
    onComplete();
}

void SocialSpriteUtility::RegisterSocialSpriteFromGameUser(const IGameUser &gameUser, Action onComplete) {
    const std::string id = gameUser.ID();
    if (id.empty())
        return;
    if (GetSpriteForGameUser(id))
        return onComplete();
    const IGameUser::Picture picture = gameUser.UserPicture();
    if (const auto *social = std::get_if<SocialPicture>(&picture)) {
        Norvex::Services::Async()->StartRoutine(AddSpriteFromUserURL(id, social->URL, onComplete));
    } else if (const auto *asset = std::get_if<WeakReference>(&picture)) {
        Norvex::Services::Asset()->Load<Sprite>(asset->GUID())->WithValue([id, onComplete](const Ref<Sprite> &sprite) {
            // A failed load stores nothing. Unlike a download, this way dispatches no event.
            if (sprite && !GetSpriteForGameUser(id))
                socialSprites.Get().socialSpriteData[id].sprite = sprite;
            onComplete();
        });
    }
}

}
