#pragma once

#include "Game/EventKit/Quests/IBaseQuestModel.h"

#include "Engine/UI/Binding/ComponentDrivers.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// One milestone of a bar of rewards.
class MilestoneRewardComponentDriver : public Norvex::AbstractComponentDriver<IBaseQuestModel *> {
public:
    // Shows the background of the rewards only if the milestone is reached.
    void SetReached(bool isReached);

    static void Describe(TypeDescription<MilestoneRewardComponentDriver> type);

private:
    Ref<SceneObject> bundleBacking;
};

class MilestoneRewardIconComponentDriver final : public MilestoneRewardComponentDriver {
public:
    // isActive says whether the milestone has been reached.
    void SetIcons(bool isActive);
    void SetTicketCountText(int32_t value);

    static void Describe(TypeDescription<MilestoneRewardIconComponentDriver> type);

private:
    // How the pictures look before the milestone is reached.
    Ref<Material> defaultMaterial;
    std::vector<Ref<Image>> rewardImages;
    Ref<Label> milestoneTicketText;
};

}
