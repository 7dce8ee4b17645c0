/*
 * Fills the panel with an event's translated texts and moves it through animator triggers.
 * Initialize stores the data that later calls rely on, so it comes first. Hiding ends in two
 * steps: Hide only starts the clip, and OnHideAnimationComplete then runs whatever action
 * HideAndDestroy has left. A press of the back button is passed on to the callback in the stored
 * data.
 */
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
    // The event's component must still exist at this point, as both text keys are read from it.
    const AbstractLossAversionEventComponent &event = *data.LossAversionEventComponent;
    titleText->SetText(Services::Translation()->Translate(event.TitleKey()));
    descriptionText->SetText(Services::Translation()->Translate(event.DescriptionKey()));
    // A trigger still set from an earlier Hide or Show must not move the panel now.
    animator->ResetTrigger(HIDE_TRIGGER);
    animator->ResetTrigger(SHOW_TRIGGER);
    uiDifficultySkinComponent->Bind();
    // Reads the colour only after the skin has been bound, so that the outline matches the bar as
    // it is then.
    titleText->SetOutlineColor(titleBarImage->Color());
}

void LossAversionView::HideAndDestroy() {
    // Set before Hide, so that it is in place when the clip ends. After a plain Hide with no
    // action set, the panel stays.
    onHideCompleteAction = {this, [this] { Destroy(Host()); }};
    Hide();
}

bool LossAversionView::BackButtonEnabled() {
    // Without the service, the back button counts as disabled.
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
        .Fields<&Self::titleKey, &Self::descriptionKey, &Self::lossAversionModel, &Self::viewTemplate,
                &Self::analyticsId>();
}
void LossAversionView::Describe(TypeDescription<LossAversionView> type) {
    using Self = LossAversionView;
    type.Base<Component>()
        .Fields<&Self::titleText, &Self::descriptionText, &Self::animator, &Self::backButtonAnimator,
                &Self::uiDifficultySkinComponent, &Self::titleBarImage>()
        .Methods<&Self::ShowBackButton, &Self::HideBackButton, &Self::OnHideAnimationComplete,
                 &Self::OnBackButtonPress>();
}
DESCRIBED_TYPE(AbstractLossAversionEventComponent, "Tarrowby.AbstractLossAversionEventComponent")
DESCRIBED_TYPE(LossAversionView, "Tarrowby.LossAversionView")

}
