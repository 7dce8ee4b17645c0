/*
 * Shows the progress badges that the badge manager offers for one context, in whichever of two
 * containers suits their number. Each setup destroys the old badges and hides both containers,
 * then filters the models, cuts them to the maximum and picks the container by how many are left.
 * The badges made are kept in instantiatedBadges, from which the shown count is read and which
 * Cleanup empties.
 */
#include "Game/EventKit/Level/AchievementEventBadgesBannerComponent.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

void AchievementEventBadgesBannerComponent::SetupAchievementEventBadges(
    const std::vector<const Type *> &blacklistedEventModels) {
    Cleanup();
    scrollableContainerScroller->Host()->SetActive(false);
    nonScrollableContainer->Host()->SetActive(false);

    EventProgressBadgeManager::Models models = badgeManager->GetBadgesToShow(badgeContext);
    std::erase_if(models, [&](const Norvex::IComponentHolder *model) {
        return std::ranges::count(blacklistedEventModels, &Type::OfObject(*model)) > 0;
    });
    if (models.empty())
        return;
    // The cut comes before the choice of container: with a maximum of 5, room for 3 and 8 models,
    // 5 remain and go to the scrollable one. A negative maximum counts as 0, since the cast to
    // size_t would turn it into a huge size.
    if (std::ssize(models) > maxNoOfBadges)
        models.resize(size_t(std::max(maxNoOfBadges, 0)));

    Transform *container = nonScrollableContainer.Get();
    if (std::ssize(models) > nonScrollableContainerMaxCapacity) {
        container = scrollableContainer.Get();
        scrollableContainerScroller->Host()->SetActive(true);
        scrollableContainerScroller->SetNormalizedPosition(RectTransform::Axis::Horizontal, 0);
    } else
        container->Host()->SetActive(true);
    instantiatedBadges = badgeManager->GenerateBadges(*container, models, badgeContext);
}

void AchievementEventBadgesBannerComponent::Cleanup() {
    // The exchange empties the member before the first badge is destroyed, so a second call finds
    // nothing to do. Null entries are skipped.
    for (const Ref<AbstractProgressBadge> &badge : std::exchange(instantiatedBadges, {})) {
        if (badge)
            Destroy(badge->Host());
    }
}

void AchievementEventBadgesBannerComponent::Describe(TypeDescription<AchievementEventBadgesBannerComponent> type) {
    using Self = AchievementEventBadgesBannerComponent;
    type.Base<Component>()
        .Fields<&Self::maxNoOfBadges, &Self::badgeManager, &Self::badgeContext, &Self::scrollableContainerScroller,
                &Self::scrollableContainer, &Self::nonScrollableContainer, &Self::nonScrollableContainerMaxCapacity>();
}
DESCRIBED_TYPE(AchievementEventBadgesBannerComponent, "Tarrowby.AchievementEventBadgesBannerComponent")

}
