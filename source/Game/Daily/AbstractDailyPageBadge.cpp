#include "Game/Daily/AbstractDailyPageBadge.h"

#include "Game/Configuration/WendalSmallFeatureConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

void AbstractDailyPageBadge::Setup() {
    if (checkBox && titleTextTransform) {
        const bool hasCheckBox =
            Norvex::Services::Config()->Get<WendalSmallFeatureConfig>()->showDailyPageBannerCheckBoxes;
        checkBox->SetActive(hasCheckBox);
        titleTextTransform->SetAnchoredPosition(
            {hasCheckBox ? defaultTitleTextX : checkBoxHiddenTitleTextX, titleTextTransform->AnchoredPosition().y});
    }
    BindComponents();
}

void AbstractDailyPageBadge::SetBadgeCompleted(bool completed) {
    actionAvailableElement->SetActive(!completed);
    actionCompletedElement->SetActive(completed);
    actionCompletedCheckmark->SetActive(completed);
}

void AbstractDailyPageBadge::Describe(TypeDescription<AbstractDailyPageBadge> type) {
    using Self = AbstractDailyPageBadge;
    type.Base<AbstractBadge>()
        .Abstract()
        .Fields<&Self::checkBox, &Self::titleTextTransform, &Self::actionAvailableElement,
                &Self::actionCompletedElement, &Self::actionCompletedCheckmark>();
}

}
