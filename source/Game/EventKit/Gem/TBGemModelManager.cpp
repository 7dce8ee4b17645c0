/*
 * Creates, finds and removes the models of user events. The manager files each template under the
 * class name of its model, either at construction or once a weak reference has loaded.
 * TryCreateModelInstance looks up the template by the event's class name, copies its model,
 * initializes the copy and registers it under the event's uuid. RemoveModelInstances disposes of
 * the models whose events aren't kept. The registry consists of two parallel lists, one owning the
 * models and one of typed pointers, which must change together. The installer at the end hands the
 * configured templates to the manager.
 */
#include "Game/EventKit/Gem/TBGemModelManager.h"

#include "Game/EventKit/Gem/GemUtil.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GemSdk/HostsideGemService.h"

namespace Tarrowby {

using namespace Norvex;

// --- The registry ---

size_t GemModelInstances::IndexOf(std::string_view uuid) const {
    // Returns models.size() if no model has this uuid, so callers must test for that before they
    // use the index.
    return size_t(std::ranges::find(models, uuid, &ModelMap::value_type::first) - models.begin());
}

void GemModelInstances::AddModel(const std::string &uuid, std::shared_ptr<BaseGemModel> model) {
    // The pointer is taken before the move, which leaves model empty. Both lists get the entry at
    // the same index, and GetModel and Remove rely on that. A uuid that is already present isn't
    // refused here.
    typedModels.push_back(model.get());
    models.emplace_back(uuid, std::move(model));
}

void GemModelInstances::Remove(std::string_view uuid) {
    const size_t index = IndexOf(uuid);
    if (index == models.size())
        return;
    // Both lists are erased at the same index. If one were left out, GetModel would return the
    // model of another event for the entries behind it.
    models.erase(models.begin() + ptrdiff_t(index));
    typedModels.erase(typedModels.begin() + ptrdiff_t(index));
}

std::vector<std::string> GemModelInstances::Keys() const {
    std::vector<std::string> keys;
    std::ranges::transform(models, std::back_inserter(keys), &ModelMap::value_type::first);
    return keys;
}

IComponentHolder *GemModelInstances::TryGetValue(std::string_view uuid) const {
    const size_t index = IndexOf(uuid);
    return index == models.size() ? nullptr : models[index].second.get();
}

IComponentHolder &GemModelInstances::Get(std::string_view uuid) const { return GetModel(uuid); }

// Throws MissingKeyError for an unknown uuid, where TryGetValue returns null.
IGemModel &GemModelInstances::GetModel(std::string_view uuid) const {
    const size_t index = IndexOf(uuid);
    if (index == models.size())
        throw MissingKeyError("There is no model of the user event " + std::string(uuid));
    return *typedModels[index];
}

// Compares the exact type, so a model of a derived class isn't found by the type of its base.
// Among several models of one type, the one added first is returned.
IGemModel *GemModelInstances::TryGetModelByType(const Type &type) const {
    const auto found =
        std::ranges::find_if(typedModels, [&](const IGemModel *model) { return &Type::OfObject(*model) == &type; });
    return found == typedModels.end() ? nullptr : *found;
}

// --- Templates ---

static std::string ClassNameOf(const GemModelTemplate &gemTemplate) {
    // Needs a template whose modelTemplate is set. The constructor and OnWeakModelLoaded both
    // check this before they get here.
    return std::string(Type::OfObject(*gemTemplate.modelTemplate).Name());
}
static TypedLogger &GemModelsLogger() { return Services::GetLogger<TBGemModelManager>(); }

TBGemModelManager::TBGemModelManager(const Config &config) {
    for (const GemModelTemplate &gemTemplate : config.GemTemplates) {
        if (!gemTemplate.modelTemplate)
            continue;
        // Only entries of GemTemplates can be announced as manually rewarded. Models from weak
        // references are added later, without passing through here.
        if (gemTemplate.ManualRewarded)
            Kelvane::GemSdk::HostsideGemService::Service()->AddManualRewardedClassName(ClassNameOf(gemTemplate));
        AddTemplate(gemTemplate);
    }
    for (const WeakReference &reference : config.WeakGemModels) {
        // Noted before the load starts, so that OnWeakModelLoaded finds the entry to erase,
        // however soon it is called. While the set isn't empty, CanCreateInstance doesn't report
        // missing templates.
        if (!weakRefModelsLoading.insert(reference.Identifier()).second)
            GemModelsLogger().Error("Already loading this WeakReference: {0}", reference.GUID());
        Services::Asset()->Load<BaseGemModel>(reference)->WithValue(
            {this, [this, reference](const Ref<BaseGemModel> &model) { OnWeakModelLoaded(reference, model); }});
    }
}

void TBGemModelManager::AddTemplate(const GemModelTemplate &gemTemplate) {
    const std::string className = ClassNameOf(gemTemplate);
    // emplace keeps the template that came first. A later one of the same class is logged and
    // dropped, so the order of the configured list matters, and a weakly loaded model can't
    // replace a configured one.
    if (!gemInstanceTemplateByClassName.emplace(className, gemTemplate).second)
        GemModelsLogger().Error("Duplicate GEM model template: {0}", className);
}

void TBGemModelManager::OnWeakModelLoaded(const WeakReference &reference, const Ref<BaseGemModel> &model) {
    if (!model)
        return;
    if (weakRefModelsLoading.erase(reference.Identifier()) == 0)
        GemModelsLogger().Error("This WeakReference was already removed from the isLoading HashSet: {0}",
                                reference.GUID());
    // Only the model is given. The validator and the other settings keep their default values.
    AddTemplate({.modelTemplate = model});
}

const GemModelTemplate *TBGemModelManager::FindTemplate(const std::string &className) const {
    const auto found = gemInstanceTemplateByClassName.find(className);
    return found == gemInstanceTemplateByClassName.end() ? nullptr : &found->second;
}

// --- Models ---

bool TBGemModelManager::CanCreateInstance(const UserEvent &event) const {
    // Keeps the uuids in the registry unique, since AddModel doesn't check for them.
    if (gemModelInstances.ContainsKey(event->Uuid))
        return false;
    TypedLogger &logger = GemModelsLogger();
    const std::string className = GemUserEventExtensions::GetClassName(*event).value_or("");
    if (className.empty()) {
        logger.Error("Missing classname over gemUserEvent - eventId:{0}", event->Id);
        return false;
    }
    const std::string subject = event->Id + " className:" + className;
    const GemModelTemplate *gemTemplate = FindTemplate(className);
    if (!gemTemplate) {
        // Not an error as long as templates are still loading: the missing one may be among them.
        if (weakRefModelsLoading.empty())
            logger.Error("Missing gem model template for gemUserEvent - eventId:{0}", subject);
        return false;
    }
    const Type &type = Type::OfObject(*gemTemplate->modelTemplate);
    // Looks for a model of the template's type, whichever event it belongs to. Without
    // allowMultipleInstances, a second event of the class is turned down as long as the first
    // one's model is registered.
    if (!gemTemplate->allowMultipleInstances && TryGetModelByType(type)) {
        logger.Info("Already has instance of className - eventId: {0}, className: {1}, type: {2}", event->Id, className,
                    type.FullName());
        return false;
    }
    // The validator is optional: without one, the event's data is accepted as it is.
    if (gemTemplate->gemUserEventValidator && !gemTemplate->gemUserEventValidator->IsDataValid(event)) {
        logger.Warn("Gem event did not pass validation - eventId:{0}", subject);
        return false;
    }
    return true;
}

// Returns null both when the checks turn the event down and when a step throws a std::exception.
// The exception is logged and goes no further, so one faulty event doesn't interrupt the caller.
IGemModel *TBGemModelManager::TryCreateModelInstance(const UserEvent &event) {
    try {
        if (!CanCreateInstance(event))
            return nullptr;
        const std::string className = GemUserEventExtensions::GetClassName(*event).value_or("");
        // FindTemplate can't return null here, because CanCreateInstance has just found a template
        // for the same class name. The event gets a copy, so its state doesn't end up in the
        // template.
        const std::shared_ptr<BaseGemModel> model = CopyOf(*FindTemplate(className)->modelTemplate);
        if (!model) {
            GemModelsLogger().Error("CreateModelInstance failed to create instance for gemUserEvent {0}", event->Id);
            return nullptr;
        }
        // Initialize comes before AddModel, so a model whose initialization throws never gets into
        // the registry.
        model->Initialize(event);
        gemModelInstances.AddModel(event->Uuid, model);
        return model.get();
    } catch (const std::exception &failure) {
        GemModelsLogger().Error("TBGemModelManager failed to create and initialize instance of gemUserEvent {0}due to "
                                "exception. Message : {1}",
                                event->Id, failure.what());
        return nullptr;
    }
}

IGemModel *TBGemModelManager::TryGetModelByGemEvent(const UserEvent &event) const {
    // An unknown uuid gives null, since dynamic_cast passes a null pointer on.
    return dynamic_cast<IGemModel *>(gemModelInstances.TryGetValue(event->Uuid));
}

std::vector<IGemModel *>
TBGemModelManager::GetModelInstancesInStates(const std::vector<GemUserEventState> &states) const {
    // The pointers don't own the models, so they mustn't be kept beyond the models' removal. An
    // empty list of states finds nothing.
    std::vector<IGemModel *> found;
    std::ranges::copy_if(gemModelInstances.TypedModels(), std::back_inserter(found), [&](const IGemModel *model) {
        return std::ranges::find(states, model->GemUserEvent()->State) != states.end();
    });
    return found;
}

void TBGemModelManager::RemoveModelInstances(const std::vector<UserEvent> &eventsToKeep) {
    // Loops over a copy, because Remove changes the registry during the loop. The copy also shares
    // ownership of the models, so each one outlives its removal at least until the loop ends. With
    // an empty eventsToKeep, all models go.
    const ModelMap present = gemModelInstances.Models();
    for (const auto &[uuid, model] : present) {
        if (std::ranges::find(eventsToKeep, uuid, [](const UserEvent &event) { return event->Uuid; }) !=
            eventsToKeep.end())
            continue;
        // A failing Dispose is only logged. The model is still removed below, and the loop goes on
        // with the next one.
        try {
            dynamic_cast<IGemModel &>(*model).Dispose();
        } catch (...) {
            CaughtExceptionLogger::Error<TBGemModelManager>();
        }
        gemModelInstances.Remove(uuid);
        // The model may have caused its own removal, so it lives to the end of the frame.
        Services::Async()->AtEndOfFrame([kept = model] {});
    }
}

// --- All events of the game ---

EventModelManagerWithGem::EventModelManagerWithGem() { Append(Services::Container().ResolveOpt<IGemModelManager>()); }

void GemUserEventScriptableDataValidator::Describe(TypeDescription<GemUserEventScriptableDataValidator> type) {
    type.Base<DataAssetValidator<IGemModel::UserEvent>>().Abstract();
}
void GemModelTemplate::Describe(TypeDescription<GemModelTemplate> type) {
    type.Fields<&GemModelTemplate::modelTemplate, &GemModelTemplate::gemUserEventValidator,
                &GemModelTemplate::ManualRewarded, &GemModelTemplate::allowMultipleInstances>();
}
void TBGemModelManager::Describe(TypeDescription<TBGemModelManager> type) {
    // The constructor takes a Config, which GemModelManagerInstaller supplies in
    // SetConfigurationObject.
    type.Interface<IGemModelManager>().Constructor<const Config &>().Mark(ServiceConfigurationAttribute::Of<Config>());
}
void EventModelManagerWithGem::Describe(TypeDescription<EventModelManagerWithGem> type) {
    type.Base<EventModelManager>().Constructor<>();
}
DESCRIBED_TYPE(GemUserEventScriptableDataValidator, "Tarrowby.GemUserEventScriptableDataValidator")
DESCRIBED_TYPE(TBGemModelManager, "Tarrowby.TBGemModelManager")
DESCRIBED_TYPE(EventModelManagerWithGem, "Tarrowby.EventModelManagerWithGem")

// Installs the TBGemModelManager. Events add their models to this installer's list of templates.
class GemModelManagerInstaller final : public AbstractServiceInstaller<TBGemModelManager> {
public:
    static void Describe(TypeDescription<GemModelManagerInstaller> type) {
        type.Base<AbstractServiceInstaller<TBGemModelManager>>()
            .Fields<&GemModelManagerInstaller::GemTemplates, &GemModelManagerInstaller::WeakRefGemModels>();
    }

private:
    void BindDependencies() override { Services().Bind<IGemModelManager, TBGemModelManager>(); }
    void BindService() override {
        // Has to be set before the base class binds the service. The manager's constructor starts
        // loading the weak references, so it shouldn't wait for the first use of the service.
        bindServiceNonLazy = true;
        AbstractServiceInstaller::BindService();
    }
    void SetConfigurationObject() override {
        // The two lists arrive in the manager's constructor as GemTemplates and WeakGemModels.
        Services().SetServiceConfigurationObject<TBGemModelManager>(
            std::make_shared<TBGemModelManager::Config>(TBGemModelManager::Config{GemTemplates, WeakRefGemModels}));
    }

    std::vector<GemModelTemplate> GemTemplates;
    std::vector<WeakReference> WeakRefGemModels;
};
DESCRIBED_TYPE(GemModelManagerInstaller, "Tarrowby.GemModelManagerInstaller")

}
