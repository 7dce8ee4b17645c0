#include "Game/EventKit/Milestones/MilestoneRewardComponentDrivers.h"

#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

void MilestoneRewardIconComponentDriver::SetIcons(bool isActive) {
    for (const Ref<Image> &image : rewardImages)
        image->SetSharedMaterial(isActive ? nullptr : defaultMaterial.Get());
}

void MilestoneRewardIconComponentDriver::SetTicketCountText(int32_t value) {
    if (milestoneTicketText)
        milestoneTicketText->SetText(Foundation::ToText(value));
}

void MilestoneRewardComponentDriver::Describe(TypeDescription<MilestoneRewardComponentDriver> type) {
    type.Base<AbstractComponentDriver>();
}
void MilestoneRewardIconComponentDriver::Describe(TypeDescription<MilestoneRewardIconComponentDriver> type) {
    type.Base<MilestoneRewardComponentDriver>()
        .Field<&MilestoneRewardIconComponentDriver::defaultMaterial>("defaultMaterial")
        .Field<&MilestoneRewardIconComponentDriver::rewardImages>("rewardImages")
        .Field<&MilestoneRewardIconComponentDriver::milestoneTicketText>("milestoneTicketText");
}
DESCRIBED_TYPE(MilestoneRewardComponentDriver, "Tarrowby.MilestoneRewardComponentDriver")
DESCRIBED_TYPE(MilestoneRewardIconComponentDriver, "Tarrowby.MilestoneRewardIconComponentDriver")

}
