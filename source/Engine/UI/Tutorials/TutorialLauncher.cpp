/*
 * Turns each ShowTutorialEvent into a copy of the tutorial's template on the screen, and reports
 * what happens to it. The launcher loads the asset, instantiates it under itself and hands the
 * text to the component on its root. A card's button destroys the card and sends
 * TutorialCompleteEvent, which the TutorialManager answers by marking the tutorial as completed.
 * Two further components report that a tutorial is active and which step it has reached.
 */
#include "Engine/UI/Tutorials/TutorialLauncher.h"

#include "Engine/Analytics/TutorialAnalyticsEvents.h"
#include "Engine/Assets/AssetService.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Tutorials/TutorialManager.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Norvex {

void TutorialLauncher::OnStart() {
    Services::Event()->AddEventHandler<ShowTutorialEvent>(this, &TutorialLauncher::OnShowTutorial);
}

// The overlay is set before the load starts, so that Launch has the last word and hides it even if
// the asset arrives at once.
void TutorialLauncher::OnShowTutorial(ShowTutorialEvent &event) {
    ShowOverlay(!event.disableLoadingOverlay);
    // Copies the text, because the event may be gone by the time the asset has loaded.
    const auto launch = [this, text = event.text](const Ref<SceneObject> &model) { Launch(model.Get(), text); };
    Services::Asset()->Load<SceneObject>(event.asset)->WithValue({this, launch});
}

void TutorialLauncher::Launch(const SceneObject *model, const std::string &text) {
    // If the load gave no model, nothing is added, but the overlay must still be hidden below. A
    // template without an IConfigurableTutorialAsset is shown as it is.
    const SceneObject *tutorial = model ? Instantiate(model, GetTransform()) : nullptr;
    if (const auto configurable = tutorial ? tutorial->GetComponent<IConfigurableTutorialAsset>() : nullptr)
        configurable->SetText(text);
    ShowOverlay(false);
}

void TutorialLauncher::ShowOverlay(bool isShown) const {
    if (overlay)
        overlay->SetActive(isShown);
}

void TutorialCard::OnCreated() { closeButton->Clicked.Add(Delegate(this, &TutorialCard::Complete)); }

void TutorialCard::SetText(const std::string &text) { label->SetText(Services::Translation()->Translate(text)); }

void TutorialCard::Complete() {
    Destroy(Host());
    Services::Event()->Dispatch<TutorialCompleteEvent>();
}

// Disabling the component sends nothing: true is sent on enabling, false on destruction. The event
// service may be gone by then, hence the check.
void DispatchTutorialActiveEvent::Dispatch(bool active) {
    TutorialActiveEvent event;
    event.active = active;
    if (const auto events = Services::Event())
        events->Dispatch(event);
}

// Reports the current number, then advances it. Starting from 0, OnStart reports 0 and the next
// call reports 1.
void DispatchTutorialAnalyticsEvents::DispatchStep() {
    Events::GameTutorialStepEvent event;
    event.stepNumber = currentStep++;
    Services::Event()->Dispatch(event);
}

// currentStep is already the number of the next step, so one is subtracted: after steps 0, 1 and 2
// it is 3, and the skip is reported at 2.
void DispatchTutorialAnalyticsEvents::DispatchSkip() {
    GameTutorialSkipEvent event;
    event.stepNumber = currentStep - 1;
    Services::Event()->Dispatch(event);
}

void TutorialLauncher::Describe(TypeDescription<TutorialLauncher> type) {
    type.Base<Component>().Fields<&TutorialLauncher::overlay>();
}
void TutorialCard::Describe(TypeDescription<TutorialCard> type) {
    type.Base<Component>().Fields<&TutorialCard::label, &TutorialCard::closeButton>();
}
void DispatchTutorialActiveEvent::Describe(TypeDescription<DispatchTutorialActiveEvent> type) {
    type.Base<Component>();
}
// The two methods are described so that buttons and animations can be wired to them.
void DispatchTutorialAnalyticsEvents::Describe(TypeDescription<DispatchTutorialAnalyticsEvents> type) {
    type.Base<Component>()
        .Fields<&DispatchTutorialAnalyticsEvents::currentStep>()
        .Methods<&DispatchTutorialAnalyticsEvents::DispatchStep, &DispatchTutorialAnalyticsEvents::DispatchSkip>();
}
DESCRIBED_TYPE(TutorialLauncher, "Norvex.TutorialLauncher")
DESCRIBED_TYPE(TutorialCard, "Norvex.TutorialCard")
DESCRIBED_TYPE(DispatchTutorialActiveEvent, "Norvex.DispatchTutorialActiveEvent")
DESCRIBED_TYPE(DispatchTutorialAnalyticsEvents, "Norvex.DispatchTutorialAnalyticsEvents")

}
