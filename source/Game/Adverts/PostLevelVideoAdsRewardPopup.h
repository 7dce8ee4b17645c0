#pragma once

#include "Game/UI/BasePopup.h"

namespace Hostside {
class Image;
class Label;
}

namespace Tarrowby {

// Offers a video after a win, for the rewards that the popup shows. Whatever comes of the video, no other advert
// follows it. The placement grants the rewards.
class PostLevelVideoAdsRewardPopup final : public BasePopup<> {
public:
    void Display() override;
    void OnShowComplete() override;
    void Affirmative() override;
    void Close() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<PostLevelVideoAdsRewardPopup> type);

protected:
    bool Setup() override;

private:
    static void SetReward(const SceneObject &object, const std::string &rewardKey, std::string quantity,
                          bool isTimeLimited);
    void AfterAd(bool result);

    Ref<Transform> rewardContainer;
    // The first reward's object; the others are copies of it.
    Ref<SceneObject> reward;

    std::vector<Ref<SceneObject>> destroyOnHide;
    bool canInteract = false;
};

// A reward's picture and label, for the popup to fill.
class VideoAdRewardView final : public Component {
public:
    Ref<Image> image;
    Ref<Label> label;

    static void Describe(TypeDescription<VideoAdRewardView> type);
};

}
