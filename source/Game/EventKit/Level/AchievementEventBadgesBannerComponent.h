#pragma once

#include "Game/Levels/Badges/ProgressBadges.h"

#include "Hostside/Canvas/ScrollView.h"

namespace Tarrowby {

// The badges of the events that a level counts for, in a row on a banner of the out-of-moves popup.
class AchievementEventBadgesBannerComponent final : public Component {
public:
    // Replaces the current badges. Models that are exactly of one of these classes get none.
    void SetupAchievementEventBadges(const std::vector<const Type *> &blacklistedEventModels);
    void Cleanup();
    int32_t GetBadgesShownCount() const { return int32_t(instantiatedBadges.size()); }

    static void Describe(TypeDescription<AchievementEventBadgesBannerComponent> type);

private:
    int32_t maxNoOfBadges = 0;
    Ref<EventProgressBadgeManager> badgeManager;
    int32_t badgeContext = ProgressBadgeContext::DESPERATE_BUY;
    // Used if there are more badges than the other container has room for.
    Ref<ScrollView> scrollableContainerScroller;
    Ref<Transform> scrollableContainer;
    Ref<Transform> nonScrollableContainer;
    int32_t nonScrollableContainerMaxCapacity = 0;

    EventProgressBadgeManager::Badges instantiatedBadges;
};

}
