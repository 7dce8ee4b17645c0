/*
 * Turns a map of items and amounts into view data for a tooltip, with one icon request per item.
 * The requests finish in any order and add to one shared list, whose size tells when the last is
 * in.
 */
#include "Game/LiveEvents/TreasureHunt/RewardPreview.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Text.h"
#include "Hostside/Drawing/Sprite.h"

namespace Tarrowby {

using namespace Norvex;

// The sprite is made from a bare pointer to the texture. Members are destroyed in reverse order,
// so the sprite goes first; keep the texture declared before it.
RewardPreview::RewardPreview() : blackTexture(Texture2D::Create(1, 1, "Black")) {
    blackTexture->SetPixel(0, 0, Color::Black);
    blackTexture->Apply();
    blackSquare = Sprite::Create(blackTexture.get(), Rect(0, 0, 1, 1), Vector2::Zero);
}
RewardPreview::~RewardPreview() = default;

SpriteFuture RewardPreview::GetItemRewardIcon(const std::string &itemId) const {
    const auto icon = std::make_shared<Future<Ref<Sprite>>>();
    const IRewardStrategy *strategy = ServiceRef<IRewardService>()->GetReward(itemId);
    Services::Asset()
        ->Load<Sprite>(strategy ? strategy->GetAsset("icon") : WeakReference())
        ->WithValue({this, [this, icon](const Ref<Sprite> &loaded) {
                         icon->SetValue(loaded ? loaded : Ref<Sprite>(blackSquare.get()));
                     }});
    return icon;
}

void RewardPreview::Load(const Kelvane::GemSdk::ItemMap &rewards, Delegate<void(const Views &)> whenLoaded) const {
    // Shared by the callbacks, as they can run after this method has returned. With 3 rewards, the
    // first two only append and the third calls whenLoaded.
    const auto views = std::make_shared<Views>();
    for (const auto &[itemId, amount] : rewards)
        GetItemRewardIcon(itemId)->WithValue([=, amount = amount, count = rewards.size()](const Ref<Sprite> &icon) {
            views->push_back({RewardHolderView::RewardType::Common, icon, ToText(amount)});
            if (views->size() == count)
                whenLoaded(*views);
        });
}

}
