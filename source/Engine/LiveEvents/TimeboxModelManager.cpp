/*
 * Keeps the list of event models in step with the timeboxes that have a template. Once the app is
 * initialised, the manager subscribes to start and finish events and goes through the timeboxes
 * that the service already has. Both ways lead to CreateAndAddInstance, which copies the matching
 * template, adds the copy to the list and announces it; a finish event leads to RemoveInstance.
 * The templates themselves come from the installer through Config.
 */
#include "Engine/LiveEvents/TimeboxModelManager.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/ChosenServiceInstaller.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"

namespace Norvex {

void AbstractTimeboxModel::OnEnabled() {
    AbstractEventModel::OnEnabled();
    // CreateInstance compares this id with the timebox's, so the designers' identifier must equal
    // the timebox's id.
    SetId(identifier);
}

TimeboxModelManager::TimeboxModelManager(const Config &config)
    : timeboxInstanceTemplates(config.timeboxInstanceTemplates) {
    // Waiting a frame means that the object is fully constructed by then, so the virtual calls in
    // Initialized reach a subclass's overrides.
    Services::Async()->OnNextFrame(Delegate(this, &TimeboxModelManager::Initialized));
}

void TimeboxModelManager::Initialized() {
    Services::Blockade()->WhenNotBlocked(
        BlockadeType::AppInitialized,
        {this, [this] {
             Services::Event()->AddEventHandler<TimeboxEventStartedEvent>(this, &TimeboxModelManager::OnEventStart);
             Services::Event()->AddEventHandler<TimeboxEventFinishedEvent>(this, &TimeboxModelManager::OnEventEnd);
             PopulateEvents();
         }});
}

void TimeboxModelManager::PopulateEvents() {
    for (const Timebox &timebox : ServiceRef<ITimeboxService>()->GetEvents())
        CreateAndAddInstance(timebox);
}

AbstractTimeboxModel *TimeboxModelManager::CreateAndAddInstance(const Timebox &timebox) {
    // An exception is logged and ends here, so one faulty template doesn't keep PopulateEvents
    // from creating the remaining models.
    try {
        // Start events are also sent again for running timeboxes, so a model may exist already. It
        // then gets the new record, and no second TimeboxModelCreated is sent.
        if (auto *present = GetById<AbstractTimeboxModel>(timebox->Id())) {
            present->Follow(timebox);
            return present;
        }
        const std::shared_ptr<AbstractTimeboxModel> instance = CreateInstance(timebox);
        if (!instance)
            return nullptr;
        // Must come before the event, whose handlers may look the model up by its id. The list
        // shares ownership; callers get a plain pointer.
        SetModel(timebox->Id(), instance);
        Services::Event()->Dispatch(TimeboxModelCreated(instance.get()));
        return instance.get();
    } catch (...) {
        CaughtExceptionLogger::Error<TimeboxModelManager>();
        return nullptr;
    }
}

std::shared_ptr<AbstractTimeboxModel> TimeboxModelManager::CreateInstance(const Timebox &timebox) {
    for (const Ref<AbstractTimeboxModel> &model : timeboxInstanceTemplates) {
        // Skips empty entries in the designers' list. If several templates have the same id, the
        // first one wins.
        if (!model || model->Id() != timebox->Id())
            continue;
        // Works on a copy, so the template keeps no timebox and can serve again when the timebox
        // next starts.
        std::shared_ptr<AbstractTimeboxModel> instance = CopyOf(*model);
        instance->Initialize(timebox);
        return instance;
    }
    Services::GetLogger<TimeboxModelManager>().Warn("Template not found for {0}", timebox->Id());
    return nullptr;
}

void TimeboxModelManager::RemoveInstance(const Timebox &timebox) {
    // A timebox without a template has no model, so finding nothing here is normal.
    const auto found = std::ranges::find(Models(), timebox->Id(), &ModelMap::value_type::first);
    if (found == Models().end())
        return;
    // Taken before the removal, which invalidates the iterator. This reference also keeps the
    // model alive for the event, which carries only a plain pointer.
    const auto instance = std::dynamic_pointer_cast<AbstractTimeboxModel>(found->second);
    RemoveModel(timebox->Id());
    Services::Event()->Dispatch(TimeboxModelRemoved(instance.get()));
    // The instance may have caused its own removal, so it lives until the end of the frame.
    Services::Async()->AtEndOfFrame([instance] {});
}

class TimeboxModelManagerInstaller final : public ChosenServiceInstaller<ITimeboxModelManager> {
public:
    static void Describe(TypeDescription<TimeboxModelManagerInstaller> type) {
        type.Base<ChosenServiceInstaller<ITimeboxModelManager>>()
            .Fields<&TimeboxModelManagerInstaller::timeboxInstanceTemplates>();
    }

private:
    void SetConfigurationObject() override {
        // Registered under the interface, while the Config type matches the one that
        // TimeboxModelManager's description names for its constructor.
        Services().SetServiceConfigurationObject<ITimeboxModelManager>(
            std::make_shared<TimeboxModelManager::Config>(timeboxInstanceTemplates));
    }

    std::vector<Ref<AbstractTimeboxModel>> timeboxInstanceTemplates;
};
DESCRIBED_TYPE(TimeboxModelManagerInstaller, "Norvex.TimeboxModelManagerInstaller")

void AbstractTimeboxModel::Describe(TypeDescription<AbstractTimeboxModel> type) {
    type.Base<AbstractEventModel>().Fields<&AbstractTimeboxModel::identifier>();
}
void TimeboxModelManager::Describe(TypeDescription<TimeboxModelManager> type) {
    type.Interface<ITimeboxModelManager>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(TimeboxModelManager, "Norvex.TimeboxModelManager")

}
