#pragma once

#include "Engine/UI/Motion/MotionModifiers.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Sprite.h"

namespace Norvex {

// Lets rewards fly out. Each is a copy of an object with a MotionController, an image and a label. The controller's
// first motion group flies to a slot in the layout for this number of rewards, its second group to the final
// destination.
class RewardTweenOrganizer final : public Component {
public:
    struct Destinations {
        std::vector<Ref<RectTransform>> destination;
        // Whether the flights to these slots use overrideCurves.
        bool canOverrideScale = false;
        Ref<MotionTweenObject> overrideCurves;

        static void Describe(TypeDescription<Destinations> type);
    };
    struct RewardData {
        Ref<Sprite> rewardSprite;
        std::string rewardText;
    };

    void AddReward(Sprite *sprite, std::string text) { rewardData.push_back({sprite, std::move(text)}); }
    void ClearRewardData() { rewardData.clear(); }
    // Lets the rewards fly out, except for those beyond the largest layout. With destroyOnTweenComplete the copies
    // destroy themselves; otherwise they stay until DeleteTweenObjects.
    void SpawnRewards(bool destroyOnTweenComplete, bool clearDataAfterSpawn);
    void DeleteTweenObjects();

    static void Describe(TypeDescription<RewardTweenOrganizer> type);

private:
    SceneObject *Spawn(const RewardData &reward, const Destinations &layout, RectTransform *slot) const;

    Ref<SceneObject> rewardObject;
    Ref<RectTransform> finalDestination;
    // The layouts for one reward, for two, and so on.
    std::vector<Destinations> destinations;

    std::vector<RewardData> rewardData;
    std::vector<Ref<SceneObject>> tweenObjects;
};

}
