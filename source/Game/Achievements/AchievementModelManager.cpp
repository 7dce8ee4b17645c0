/*
 * Turns the started and ended events of achievements into live model objects. A started event
 * leads to a lookup of the player's record, a copy of the fitting template and a created event; an
 * ended event takes the model out again and sends a removed event. The models are kept by
 * achievement id, so there is at most one for each. AchievementService must have made the record
 * before it sends the started event.
 */
#include "Game/Achievements/AchievementModelManager.h"

#include "Game/Achievements/AchievementService.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// The default argument is evaluated where the function is called, so the log names the caller's
// line and not this one.
static void ReportModelError(const std::string &message, CallSite site = std::source_location::current()) {
    Services::GetLogger<AchievementModelManager>().Error({message, site});
}

AchievementModelManager::AchievementModelManager(const Config &config)
    : modelInstanceTemplates(config.modelInstanceTemplates) {
    Initialized();
}

void AchievementModelManager::Initialized() {
    Services::Blockade()->WhenNotBlocked(
        BlockadeType::AppInitialized,
        {this, [this] {
             Services::Event()->AddEventHandler<AchievementStartedEvent>(this, &AchievementModelManager::OnStart);
             Services::Event()->AddEventHandler<AchievementEndedEvent>(this, &AchievementModelManager::OnEnd);
         }});
}

void AchievementModelManager::OnStart(AchievementStartedEvent &event) { CreateAndAddInstance(event.Model); }
void AchievementModelManager::OnEnd(AchievementEndedEvent &event) { RemoveInstance(event.Model); }

// The entry point for a started event: finds the record and passes both to the other overload.
// Errors end here, so that one broken achievement doesn't interrupt the dispatch to other
// listeners or the start of the next achievement.
void AchievementModelManager::CreateAndAddInstance(const Entry &model) {
    const StateData state = ServiceRef<AchievementService>()->FindState(model->Id());
    if (!state)
        return ReportModelError(
            Format("Achievement State was null for class:{0} name:{1} cannot create and add Instance",
                   model->DisplayName(), model->Id()));
    try {
        CreateAndAddInstance(model, state);
    } catch (...) {
        CaughtExceptionLogger::Error<AchievementModelManager>();
    }
}

void AchievementModelManager::CreateAndAddInstance(const Entry &model, const StateData &state) {
    // An id that already has a model keeps it. Listeners learn of the new entry through the
    // updated event, and no second model is made.
    if (GetById(state->Id()))
        return Services::Event()->Dispatch(AchievementUpdatedEvent(model));
    const std::shared_ptr<AbstractAchievementModel> instance = CreateInstance(model, state);
    if (!instance)
        return;
    // Stored before the event is sent, so that listeners can already find the model by its id.
    SetModel(state->Id(), instance);
    Services::Event()->Dispatch(AchievementCreatedEvent(instance));
}

std::shared_ptr<AbstractAchievementModel> AchievementModelManager::CreateInstance(const Entry &model,
                                                                                  const StateData &state) {
    // The template is chosen by the record's name, not by its id, so achievements with different
    // ids can share one. Empty slots in the list are skipped.
    const auto fitting = std::ranges::find_if(modelInstanceTemplates, [&](const Ref<AbstractAchievementModel> &each) {
        return each && each->ModelType() == state->Name();
    });
    if (fitting == modelInstanceTemplates.end()) {
        ReportModelError(Format("Template not found for class name:{0} id:{1}", state->Name(), state->Id()));
        return nullptr;
    }
    // The template itself stays untouched, since it serves for each later achievement of its type.
    // Only the copy is bound to the id, the entry and the record.
    std::shared_ptr<AbstractAchievementModel> instance = CopyOf(**fitting);
    instance->Initialize(state->Id(), model, state);
    return instance;
}

void AchievementModelManager::RemoveInstance(const Entry &model) {
    const auto found = std::ranges::find(Models(), model->Id(), &ModelMap::value_type::first);
    // Normal for an achievement that was deactivated without having run: the service can send an
    // ended event for it although no model exists.
    if (found == Models().end())
        return;
    // Taken before RemoveModel, which drops the manager's reference and leaves the iterator
    // unusable.
    const auto instance = std::dynamic_pointer_cast<IAchievementModel>(found->second);
    RemoveModel(model->Id());
    // Sent after the removal, so listeners no longer find the model by id but still get it in the
    // event.
    Services::Event()->Dispatch(AchievementRemovedEvent(instance));
    // Keeps the model alive until the end of the frame, since it may have caused this call.
    Services::Async()->AtEndOfFrame([instance] {});
}

void AchievementModelManager::Describe(TypeDescription<AchievementModelManager> type) {
    // Marks Config as the constructor's configuration object, which the installer below fills with
    // its templates.
    type.Interface<IAchievementModelManager>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(AchievementModelManager, "Tarrowby.AchievementModelManager")

void AchievementModelManagerInstaller::BindDependencies() { Services().Bind<AchievementService>(); }

void AchievementModelManagerInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<IAchievementModelManager>(
        std::make_shared<AchievementModelManager::Config>(modelTemplates));
}

void AchievementModelManagerInstaller::Describe(TypeDescription<AchievementModelManagerInstaller> type) {
    type.Base<AbstractServiceInstaller>().Fields<&AchievementModelManagerInstaller::modelTemplates>();
}
DESCRIBED_TYPE(AchievementModelManagerInstaller, "Tarrowby.AchievementModelManagerInstaller")

}
