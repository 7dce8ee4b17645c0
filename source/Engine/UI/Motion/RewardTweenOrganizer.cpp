/*
 * Turns queued rewards into copies of a template, fills in their image and text, and directs their
 * motion groups to a slot and then to the common destination. SpawnRewards picks the layout and
 * pairs rewards with slots, and Spawn sets up one copy. Rewards must be queued beforehand and stay
 * queued for the next call unless clearing is requested.
 */
#include "Engine/UI/Motion/RewardTweenOrganizer.h"

#include "Engine/UI/Motion/MotionController.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"

namespace Norvex {

void RewardTweenOrganizer::SpawnRewards(bool destroyOnTweenComplete, bool clearDataAfterSpawn) {
    if (rewardData.empty() || destinations.empty())
        return;
    // Two rewards use the second layout; five rewards with only three layouts use the third. The
    // check above keeps the subtraction from going below 0.
    const Destinations &layout = destinations[std::min(rewardData.size(), destinations.size()) - 1];
    // Only forgets the earlier copies and does not destroy them, so DeleteTweenObjects must be
    // called before if they are to go.
    if (!destroyOnTweenComplete)
        tweenObjects.clear();
    for (size_t i = 0; i < std::min(rewardData.size(), layout.destination.size()); ++i) {
        SceneObject *copy = Spawn(rewardData[i], layout, layout.destination[i].Get());
        if (!destroyOnTweenComplete)
            tweenObjects.emplace_back(copy);
    }
    if (clearDataAfterSpawn)
        ClearRewardData();
}

SceneObject *RewardTweenOrganizer::Spawn(const RewardData &reward, const Destinations &layout,
                                         RectTransform *slot) const {
    SceneObject *copy = Instantiate(rewardObject, GetTransform()->Parent());
    copy->SetActive(true);
    if (Image *image = copy->GetComponentInChildren<Image>(true))
        image->SetSprite(reward.rewardSprite.Get());
    if (Label *label = copy->GetComponentInChildren<Label>(true))
        label->SetText(reward.rewardText);

    MotionController *controller = copy->GetComponentInChildren<MotionController>(true);
    if (!controller || controller->motionGroups.empty())
        throw MissingReferenceError(rewardObject->Name() + " has no motion group");
    std::vector<MotionGroup> &groups = controller->motionGroups;
    groups[0].groupDestination = slot;
    if (layout.canOverrideScale)
        groups[0].tweenModifer = layout.overrideCurves;
    // The second group is optional; without it, the copy makes only the flight to its slot.
    if (groups.size() > 1)
        groups[1].groupDestination = finalDestination;
    // Comes last, after the destinations have been assigned.
    std::ranges::for_each(groups, MotionController::UpdateDestination);
    return copy;
}

void RewardTweenOrganizer::DeleteTweenObjects() {
    for (const Ref<SceneObject> &object : tweenObjects)
        Destroy(object);
}

void RewardTweenOrganizer::Destinations::Describe(TypeDescription<Destinations> type) {
    type.Fields<&Destinations::destination, &Destinations::canOverrideScale, &Destinations::overrideCurves>();
}
void RewardTweenOrganizer::Describe(TypeDescription<RewardTweenOrganizer> type) {
    // The queued rewards and the spawned copies are left out, as they are filled by calls at run
    // time.
    type.Base<Component>()
        .Fields<&RewardTweenOrganizer::rewardObject, &RewardTweenOrganizer::finalDestination,
                &RewardTweenOrganizer::destinations>()
        .Methods<&RewardTweenOrganizer::DeleteTweenObjects, &RewardTweenOrganizer::ClearRewardData>();
}

DESCRIBED_TYPE(RewardTweenOrganizer, "Norvex.RewardTweenOrganizer")

}
