/*
 * Chooses which event gets the progress bar and brings that bar onto the canvas. Each update
 * collects the events that want the bar, dismisses the current controller and then either shows
 * the winner's existing view or loads its template first. Views, templates and controllers are
 * kept in one map by event id, so an event that wins again reuses them. Loading finishes in a
 * callback, which is why each new choice first drops the listeners of earlier loads.
 */
#include "Game/EventKit/ProgressBar/ProgressBarManager.h"

#include "Game/Map/Badges/BadgeAreaManager.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;

void ProgressBarManager::Bind() {
    BindableComponentContainer::Bind();
    // Removing first keeps a repeated Bind from handling each update twice. The layout is then
    // updated at once, because changes made while unbound weren't heard.
    handlers.Remove();
    handlers.Add<GemModelsUpdatedEvent>(this, &ProgressBarManager::OnGemModelsUpdatedEvent);
    UpdateLayout();
}

void ProgressBarManager::Unbind() {
    // Comes first so that a template still loading can't show its bar after the manager has been
    // unbound.
    ForgetPendingTemplates();
    if (activeViewController)
        activeViewController->Dismiss();
    handlers.Remove();
    BindableComponentContainer::Unbind();
}

void ProgressBarManager::DisableAllViews() const {
    for (const auto &[id, bar] : bars)
        if (bar.viewInstance)
            bar.viewInstance->SetActive(false);
}

std::vector<ProgressBarManager::Candidate> ProgressBarManager::FindCandidates() {
    std::vector<Candidate> found;
    const ServiceRef<IEventModelManager> events;
    if (!events)
        return found;
    for (IEventModel *event : events->AllEvents()) {
        // An event takes part only if it has a definition that wants the bar now and is itself an
        // IPriority; otherwise it is passed over silently.
        auto *definition = event->GetComponent<EventProgressBarDefinition>();
        const auto *priority = dynamic_cast<const IPriority *>(event);
        if (definition && definition->ShouldDisplay() && priority)
            found.push_back({priority, event, definition});
    }
    return found;
}

void ProgressBarManager::UpdateLayout() {
    const std::vector<Candidate> candidates = FindCandidates();
    if (candidates.empty()) {
        ForgetPendingTemplates();
        DisableAllViews();
        if (activeViewController)
            activeViewController->Dismiss();
        return badgeAreaManager->UpdateBadgeAreaMax(false);
    }
    if (activeViewController) {
        // A bar that is presenting keeps its place, and pending loads stay untouched. The choice
        // is made anew only at the next update.
        if (activeViewController->IsPresenting())
            return;
        activeViewController->Dismiss();
    }
    // Among equal priorities the first candidate in the order of AllEvents wins, since min_element
    // returns the first smallest element.
    const Candidate &chosen = *std::ranges::min_element(candidates, PriorityComparer(), &Candidate::priority);
    ForgetPendingTemplates();
    DisableAllViews();
    Bar &bar = bars[chosen.event->Id()];
    if (bar.viewInstance)
        Show(*chosen.event, *chosen.definition, bar);
    else
        LoadTemplate(chosen, bar);
}

// Keeps bars that were chosen earlier from appearing when they have loaded.
void ProgressBarManager::ForgetPendingTemplates() const {
    // Only the listeners go. The template itself stays in its bar, so an event that is chosen
    // again can attach a new listener to the same load.
    for (const auto &[id, bar] : bars)
        if (bar.viewTemplate)
            bar.viewTemplate->ClearListeners();
    loadingFeedback->SetActive(false);
}

void ProgressBarManager::LoadTemplate(const Candidate &chosen, Bar &bar) {
    if (!bar.viewTemplate)
        bar.viewTemplate = Services::Asset()->Load<SceneObject>(chosen.definition->ViewTemplateReference());
    loadingFeedback->SetActive(true);
    // The feedback is switched on before this call, so that OnTemplateLoaded can switch it off
    // even if the value is there already. The references to event and definition are checked again
    // on arrival.
    bar.viewTemplate->WithValue(
        {this, [this, event = Ref(chosen.event), definition = Ref(chosen.definition)](const Ref<SceneObject> &loaded) {
             OnTemplateLoaded(event, definition, loaded);
         }});
}

void ProgressBarManager::OnTemplateLoaded(const Ref<IEventModel> &event,
                                          const Ref<EventProgressBarDefinition> &definition,
                                          const Ref<SceneObject> &viewTemplate) {
    loadingFeedback->SetActive(false);
    if (!viewTemplate) {
        Services::GetLogger<ProgressBarManager>().Error("viewInstanceTemplate is null");
        return;
    }
    // The event may have ended while the template was loaded.
    if (!event || !definition)
        return;
    // Looked up again by id instead of being captured by the callback. From here on the slot has
    // an instance, and later updates skip loading.
    Bar &bar = bars[event->Id()];
    bar.viewInstance = Instantiate(viewTemplate, canvas.Get());
    Show(*event, *definition, bar);
}

void ProgressBarManager::Show(IEventModel &event, const EventProgressBarDefinition &definition, Bar &bar) {
    // Created once for each event id and then reused, so a controller must cope with Initialize
    // and Show being called again.
    if (!bar.viewController)
        bar.viewController = definition.CreateProgressBarViewController();
    // Not owned: the bar's unique_ptr holds the controller. The pointer stays valid because bars
    // are never erased from the map.
    activeViewController = bar.viewController.get();
    // The bar's components have to be active before they are given anything to show.
    bar.viewInstance->SetActive(true);
    activeViewController->Initialize(event, *bar.viewInstance);
    activeViewController->Show();
    badgeAreaManager->UpdateBadgeAreaMax(true);
}

void EventProgressBarDefinition::Describe(TypeDescription<EventProgressBarDefinition> type) {
    type.Base<DataAsset>().Abstract().Fields<&EventProgressBarDefinition::viewTemplateReference>();
}
void ProgressBarManager::Describe(TypeDescription<ProgressBarManager> type) {
    using Self = ProgressBarManager;
    type.Base<BindableComponentContainer>().Fields<&Self::canvas, &Self::loadingFeedback, &Self::badgeAreaManager>();
}
DESCRIBED_TYPE(EventProgressBarDefinition, "Tarrowby.EventProgressBarDefinition")
DESCRIBED_TYPE(ProgressBarManager, "Tarrowby.ProgressBarManager")

}
