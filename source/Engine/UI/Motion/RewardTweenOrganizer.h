#pragma once

#include "Engine/UI/Motion/MotionModifiers.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Sprite.h"

namespace Norvex {

// Lets rewards fly out, each to a slot of its own and then to a common destination. The slots depend on the number of
// rewards. Each reward is a copy of an object with an image, a label and a MotionController, whose first two motion
// groups make the two flights.
class RewardTweenOrganizer final : public Component {
public:
    struct Destinations {
        std::vector<Ref<RectTransform>> destination;
        // Whether the flights to these destinations use overrideCurves instead of their own curves.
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
    // Lets a copy of rewardObject fly out for each reward. Rewards beyond the places in `destinations` are left out.
    // With destroyOnTweenComplete, each copy must destroy itself, such as by SelfDestruct; otherwise the copies stay
    // until DeleteTweenObjects.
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
