#pragma once

#include "Engine/UI/Motion/MotionModifiers.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Sprite.h"

namespace Norvex {

// Lets rewards fly out: each is a copy of an object with a MotionController, an image and a label. Its first group
// flies to a slot of the layout for that many rewards, its second one to the final destination.
class RewardTweenOrganizer final : public Component {
public:
    struct Destinations {
        std::vector<Ref<RectTransform>> destination;
        // The flight to these slots is another one.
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
    // Those beyond the largest layout don't fly. Copies that are to be destroyed see to that themselves; the others
    // stay until they are deleted.
    void SpawnRewards(bool destroyOnTweenComplete, bool clearDataAfterSpawn);
    void DeleteTweenObjects();

    static void Describe(TypeDescription<RewardTweenOrganizer> type);

private:
    SceneObject *Spawn(const RewardData &reward, const Destinations &layout, RectTransform *slot) const;

    Ref<SceneObject> rewardObject;
    Ref<RectTransform> finalDestination;
    // For one reward, for two, and so on.
    std::vector<Destinations> destinations;

    std::vector<RewardData> rewardData;
    std::vector<Ref<SceneObject>> tweenObjects;
};

}
