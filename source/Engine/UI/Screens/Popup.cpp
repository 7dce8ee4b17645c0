#include "Engine/UI/Screens/Popup.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/Console.h"

namespace Norvex {

void PopupConfig::Describe(TypeDescription<PopupConfig>) {}
DESCRIBED_TYPE(PopupConfig, "Norvex.PopupConfig")

bool AbstractPopup::Setup(std::shared_ptr<PopupConfig> newConfig) {
    config = std::move(newConfig);
    SetViewConfig(config);
    isOpen = true;
    affirmativeClick = false;
    return Setup();
}

void AbstractPopup::Display() {
    Host()->SetActive(true);
    CanvasView::Display();
    Services::Event()->Dispatch(PopupDisplayedEvent(this));
}

void AbstractPopup::Hide(Action onHideComplete) {
    Services::Event()->Dispatch(CanvasViewHideBegin(this));
    CanvasView::Hide(std::move(onHideComplete));
}

// Only the first answer counts.
void AbstractPopup::Affirmative() {
    if (!isOpen || Hiding())
        return;
    affirmativeClick = true;
    Close();
}

void AbstractPopup::Close() {
    if (isOpen && !Hiding())
        Hide(Delegate(this, &AbstractPopup::OnClosed));
}

void AbstractPopup::ForceClose() {
    if (IsShowing())
        HideView();
    OnClosed();
}

void AbstractPopup::OnClosed() {
    if (!std::exchange(isOpen, false))
        return;
    // They may replace what they stand in.
    const std::vector<Action> actions = affirmativeClick ? config->affirmativeActions : config->closeActions;
    for (const Action &action : actions)
        Guarded(action);
    config->Cleanup();
    Services::Event()->Dispatch(PopupClosedEvent(this));
}

void AbstractPopup::SetComponentsEnabledState(bool isEnabled) {
    CanvasView::SetComponentsEnabledState(isEnabled);
    if (const auto raycaster = GetComponent<GraphicRaycaster>())
        raycaster->SetEnabled(isEnabled);
}

void AbstractPopup::Describe(TypeDescription<AbstractPopup> type) { type.Base<CanvasView>(); }
DESCRIBED_TYPE(AbstractPopup, "Norvex.AbstractPopup")

void PopupAnswerButton::OnCreated() {
    Require(GetComponent<Button>(), "button").Clicked.Add(Delegate(this, &PopupAnswerButton::Answer));
}

void PopupAnswerButton::Answer() {
    AbstractPopup &popup = Require(GetComponentInParent<AbstractPopup>(), "popup");
    if (isAffirmative)
        popup.Affirmative();
    else
        popup.Close();
}

void PopupAnswerButton::Describe(TypeDescription<PopupAnswerButton> type) {
    type.Base<Component>().Field<&PopupAnswerButton::isAffirmative>("isAffirmative");
}
DESCRIBED_TYPE(PopupAnswerButton, "Norvex.PopupAnswerButton")

}
