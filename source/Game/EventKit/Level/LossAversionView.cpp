#include "Game/EventKit/Level/LossAversionView.h"

#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/EventKit/Level/LossAversionConfig.h"
#include "Game/Hud/Skins/DifficultySkins.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::Services;

void LossAversionView::Initialize(const LossAversionViewData &data) {
    lossAversionViewData = data;
    const AbstractLossAversionEventComponent &event = *data.LossAversionEventComponent;
    titleText->SetText(Services::Translation()->Translate(event.TitleKey()));
    descriptionText->SetText(Services::Translation()->Translate(event.DescriptionKey()));
    animator->ResetTrigger(HIDE_TRIGGER);
    animator->ResetTrigger(SHOW_TRIGGER);
    uiDifficultySkinComponent->Bind();
    titleText->SetOutlineColor(titleBarImage->Color());
}

void LossAversionView::HideAndDestroy() {
    onHideCompleteAction = {this, [this] { Destroy(Host()); }};
    Hide();
}

bool LossAversionView::BackButtonEnabled() {
    const Norvex::ServiceRef<IDesperateBuyManager> offers;
    return offers && offers->LossAversion().BackButtonEnabled;
}

void LossAversionView::TriggerBackButton(std::string_view trigger) const {
    if (backButtonAnimator && BackButtonEnabled())
        backButtonAnimator->SetTrigger(trigger);
}

void LossAversionView::OnHideAnimationComplete() const {
    if (onHideCompleteAction)
        onHideCompleteAction();
}

void LossAversionView::OnBackButtonPress() const {
    if (lossAversionViewData.OnBackButton)
        lossAversionViewData.OnBackButton();
}

void AbstractLossAversionEventComponent::Describe(TypeDescription<AbstractLossAversionEventComponent> type) {
    using Self = AbstractLossAversionEventComponent;
    type.Base<DataAsset>()
        .Abstract()
        .Field<&Self::titleKey>("titleKey")
        .Field<&Self::descriptionKey>("descriptionKey")
        .Field<&Self::lossAversionModel>("lossAversionModel")
        .Field<&Self::viewTemplate>("viewTemplate")
        .Field<&Self::analyticsId>("analyticsId");
}
void LossAversionView::Describe(TypeDescription<LossAversionView> type) {
    using Self = LossAversionView;
    type.Base<Component>()
        .Field<&Self::titleText>("titleText")
        .Field<&Self::descriptionText>("descriptionText")
        .Field<&Self::animator>("animator")
        .Field<&Self::backButtonAnimator>("backButtonAnimator")
        .Field<&Self::uiDifficultySkinComponent>("uiDifficultySkinComponent")
        .Field<&Self::titleBarImage>("titleBarImage")
        .Method<&Self::ShowBackButton>("ShowBackButton")
        .Method<&Self::HideBackButton>("HideBackButton")
        .Method<&Self::OnHideAnimationComplete>("OnHideAnimationComplete")
        .Method<&Self::OnBackButtonPress>("OnBackButtonPress");
}
DESCRIBED_TYPE(AbstractLossAversionEventComponent, "Tarrowby.AbstractLossAversionEventComponent")
DESCRIBED_TYPE(LossAversionView, "Tarrowby.LossAversionView")

}
