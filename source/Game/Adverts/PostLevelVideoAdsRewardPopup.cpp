/*
 * Shows the rewards that the WIN placement has drawn, and plays its video if the player accepts.
 * Setup fills one object for each reward, copying the first as needed. From Display until the show
 * animation ends, and again while the video runs, canInteract is false, which makes Affirmative
 * and Close do nothing. AfterAd marks the placement as watched and hands over to the base class,
 * and OnHideComplete destroys the copies.
 */
#include "Game/Adverts/PostLevelVideoAdsRewardPopup.h"

#include "Game/Adverts/PlacementHandlers.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The boosters whose quantity is in minutes.
static constexpr std::string_view unlimitedBoosterList[] = {
    "UnlimitedLives", "UnlimitedBomb",       "UnlimitedRainbow",    "UnlimitedCross", "UnlimitedColumn",
    "UnlimitedRow",   "UnlimitedPlus5Moves", "UnlimitedPlus2Moves", "UnlimitedBees"};

bool PostLevelVideoAdsRewardPopup::Setup() {
    // Clears the mark of an earlier video, so that a mark found later comes from this showing.
    VideoAdPlacementWatchedRegistry::Unregister(WendalVideoAdsPlacements::WIN);
    const auto *handler = ServiceRef<IVideoAdService>()->GetHandler<WINPlacementHandler>(WendalVideoAdsPlacements::WIN);
    bool isFirst = true;
    for (const RewardModel &model : handler ? handler->RewardModels() : RewardModels()) {
        SceneObject *object = reward.Get();
        if (!std::exchange(isFirst, false)) {
            // The first object is already filled when it is copied, so SetReward has to replace
            // both the picture and the text.
            object = Instantiate(reward.Get(), rewardContainer.Get());
            destroyOnHide.emplace_back(object);
        }
        SetReward(*object, model.Key, ToText(model.Quantity), std::ranges::count(unlimitedBoosterList, model.Key) > 0);
    }
    return true;
}

void PostLevelVideoAdsRewardPopup::SetReward(const SceneObject &object, const std::string &rewardKey,
                                             std::string quantity, bool isTimeLimited) {
    const auto &view = Require(object.GetComponent<VideoAdRewardView>(), "VideoAdRewardView");
    if (IRewardStrategy *strategy = ServiceRef<IRewardService>()->GetReward(rewardKey))
        Services::Asset()
            ->Load<Sprite>(strategy->GetAsset("icon"))
            ->WithValue({&view, [&view](const Ref<Sprite> &icon) {
                             // Without an icon, the picture that the object already has stays.
                             if (icon)
                                 view.image->SetSprite(icon.Get());
                         }});
    // A quantity of 30 for "UnlimitedBomb" becomes "30" followed by the translated sign for
    // minutes; other rewards show the bare number.
    if (isTimeLimited)
        quantity += Services::Translation()->Translate("minute_abbreviation");
    view.label->SetText(quantity);
}

// The flag is cleared before the base class starts to show the popup, so an early press has no
// effect. The input block lasts longer than the flag: it is lifted in Close, not in
// OnShowComplete.
void PostLevelVideoAdsRewardPopup::Display() {
    canInteract = false;
    Block(BlockadeType::Input);
    BasePopup::Display();
    ServiceRef<IVideoAdService>()->DispatchAdButtonShowed();
}

void PostLevelVideoAdsRewardPopup::OnShowComplete() {
    canInteract = true;
    BasePopup::OnShowComplete();
}

void PostLevelVideoAdsRewardPopup::Affirmative() {
    // No second video before this one has ended.
    if (std::exchange(canInteract, false))
        ServiceRef<IVideoAdService>()->Play(Delegate(this, &PostLevelVideoAdsRewardPopup::AfterAd));
}

// The result is ignored, so a failed video is marked as watched too.
void PostLevelVideoAdsRewardPopup::AfterAd(bool) {
    VideoAdPlacementWatchedRegistry::Register(WendalVideoAdsPlacements::WIN);
    // Has to come before the base call, since Close returns at once while the flag is false.
    canInteract = true;
    BasePopup::Affirmative();
}

// A call during the show animation or the video is dropped, not delayed, and leaves the input
// block in place.
void PostLevelVideoAdsRewardPopup::Close() {
    if (!canInteract)
        return;
    Unblock(BlockadeType::Input);
    BasePopup::Close();
}

// The copies go only once the popup is hidden. The first object stays, as the next Setup fills and
// copies it again.
void PostLevelVideoAdsRewardPopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    for (const Ref<SceneObject> &clone : std::exchange(destroyOnHide, {}))
        Destroy(clone.Get());
}

void PostLevelVideoAdsRewardPopup::Describe(TypeDescription<PostLevelVideoAdsRewardPopup> type) {
    type.Base<BasePopup>()
        .Fields<&PostLevelVideoAdsRewardPopup::rewardContainer, &PostLevelVideoAdsRewardPopup::reward>();
}
void VideoAdRewardView::Describe(TypeDescription<VideoAdRewardView> type) {
    type.Base<Component>().Fields<&VideoAdRewardView::image, &VideoAdRewardView::label>();
}
DESCRIBED_TYPE(PostLevelVideoAdsRewardPopup, "Tarrowby.PostLevelVideoAdsRewardPopup")
DESCRIBED_TYPE(VideoAdRewardView, "Tarrowby.VideoAdRewardView")

}
