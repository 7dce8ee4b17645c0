/*
 * Switches a milestone between its looks before and after it is reached, and writes its ticket
 * count; the drivers remember nothing, so the bar's owner must call the setters again whenever the
 * count of tickets changes.
 */
#include "Game/EventKit/Milestones/MilestoneRewardComponentDrivers.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

void MilestoneRewardComponentDriver::SetReached(bool isReached) {
    if (bundleBacking)
        bundleBacking->SetActive(isReached);
}

void MilestoneRewardIconComponentDriver::SetIcons(bool isActive) {
    // Despite its name, defaultMaterial marks a milestone that isn't reached yet. Null takes it
    // off again, so the call works in both directions.
    for (const Ref<Image> &image : rewardImages)
        image->SetSharedMaterial(isActive ? nullptr : defaultMaterial.Get());
}

void MilestoneRewardIconComponentDriver::SetTicketCountText(int32_t value) {
    // The label is optional, as is the background in SetReached: a marker without them just shows
    // less.
    if (milestoneTicketText)
        milestoneTicketText->SetText(Foundation::ToText(value));
}

void MilestoneRewardComponentDriver::Describe(TypeDescription<MilestoneRewardComponentDriver> type) {
    type.Base<AbstractComponentDriver>().Fields<&MilestoneRewardComponentDriver::bundleBacking>();
}
void MilestoneRewardIconComponentDriver::Describe(TypeDescription<MilestoneRewardIconComponentDriver> type) {
    using Self = MilestoneRewardIconComponentDriver;
    type.Base<MilestoneRewardComponentDriver>()
        .Fields<&Self::defaultMaterial, &Self::rewardImages, &Self::milestoneTicketText>();
}
DESCRIBED_TYPE(MilestoneRewardComponentDriver, "Tarrowby.MilestoneRewardComponentDriver")
DESCRIBED_TYPE(MilestoneRewardIconComponentDriver, "Tarrowby.MilestoneRewardIconComponentDriver")

}
