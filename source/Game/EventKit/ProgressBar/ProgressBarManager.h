#pragma once

#include "Game/EventKit/ProgressBar/EventProgressBarDefinition.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/BindableContainers.h"
#include "Engine/Utilities/Future.h"
#include "Engine/Utilities/Priority.h"
#include "Hostside/Canvas/RectTransform.h"

#include <map>

namespace Tarrowby {

class BadgeAreaManager;

// The slot for one event's bar on the map's home page. It goes to the event with the lowest priority number among those
// that want it, and is assigned anew whenever the user events have changed.
class ProgressBarManager final : public Norvex::BindableComponentContainer {
public:
    void Bind() override;
    void Unbind() override;

    // The controller of the bar that was shown last, also if that has been dismissed since; null before the first.
    IEventProgressBarViewController *TryGetActiveViewController() const { return activeViewController; }
    // Whether the chosen bar is still being loaded.
    bool IsLoading() const { return loadingFeedback->IsActiveSelf(); }
    void DisableAllViews() const;

    static void Describe(TypeDescription<ProgressBarManager> type);

private:
    using Template = std::shared_ptr<Norvex::Future<Ref<SceneObject>>>;
    struct Bar {
        Template viewTemplate;
        Ref<SceneObject> viewInstance;
        std::unique_ptr<IEventProgressBarViewController> viewController;
    };
    struct Candidate {
        const Norvex::IPriority *priority;
        Norvex::IEventModel *event;
        EventProgressBarDefinition *definition;
    };

    void OnGemModelsUpdatedEvent() { UpdateLayout(); }
    void UpdateLayout();
    static std::vector<Candidate> FindCandidates();
    void ForgetPendingTemplates() const;
    void LoadTemplate(const Candidate &chosen, Bar &bar);
    void OnTemplateLoaded(const Ref<Norvex::IEventModel> &event, const Ref<EventProgressBarDefinition> &definition,
                          const Ref<SceneObject> &viewTemplate);
    void Show(Norvex::IEventModel &event, const EventProgressBarDefinition &definition, Bar &bar);

    // The parent of the bars.
    Ref<RectTransform> canvas;
    // Seen until the bar has been loaded.
    Ref<SceneObject> loadingFeedback;
    Ref<BadgeAreaManager> badgeAreaManager;

    // The bars by the ids of their events. Bars that aren't used are only hidden.
    std::map<std::string, Bar> bars;
    IEventProgressBarViewController *activeViewController = nullptr;
    Norvex::BusHandlers handlers;
};

}
