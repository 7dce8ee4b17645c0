/*
 * Collects what live events and services offer for a slot and keeps one object per supplier id. A
 * refresh gathers, sorts and limits the offers, deactivates objects that are no longer offered,
 * then shows cached objects and loads the rest. cachedObjects and loadingObjects together decide
 * what an id needs: to be shown, to wait or to be loaded. Loads end in OnLoaded(), which takes the
 * id out of loadingObjects and caches an instance if the asset can be used. Deactivated objects
 * stay cached, so an offer that returns needs no second load.
 */
#include "Game/UI/Binding/ModelBindableObjectManager.h"

#include "Game/FomoBox/IFomoBoxService.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Layout/ScreenManager.h"
#include "Engine/Utilities/Priority.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::Services;

// --- Active models ---

ModelBindableObjectManager::BindableModels ModelBindableObjectManager::GetSortedActiveModels() {
    BindableModels models;
    AddActiveModels(models);
    // The sort is stable, so equal priorities keep the order in which they were added, events
    // before services. With a limit of 2 and priorities 5, 0, 5, the result is 0 and the first 5.
    std::ranges::stable_sort(models, [this](const auto &x, const auto &y) { return BindableModelComparer(x, y); });
    if (activeObjectLimit > 0 && std::ssize(models) > activeObjectLimit)
        models.resize(activeObjectLimit);
    return models;
}

void ModelBindableObjectManager::AddActiveModels(BindableModels &models) {
    AddActiveEventModels(models);
    AddActiveServices(models);
}

void ModelBindableObjectManager::AddActiveEventModels(BindableModels &models) {
    const Norvex::ServiceRef<Norvex::IEventModelManager> eventModelManager;
    if (!eventModelManager)
        return;
    // Components that aren't suppliers become null in the cast, and Ask() skips null suppliers.
    for (Norvex::IEventModel *model : eventModelManager->AllEvents())
        if (model && !model->Id().empty())
            for (const Owned<DataAsset> &component : model->Components())
                Ask(dynamic_cast<IModelBindableObjectSupplier *>(component.get()), dynamic_cast<Target *>(model),
                    models);
}

void ModelBindableObjectManager::AddActiveServices(BindableModels &models) {
    IFomoBoxService *boxes = Services::Container().ResolveOpt<IFomoBoxService>();
    Ask(dynamic_cast<IModelBindableObjectSupplier *>(boxes), dynamic_cast<Target *>(boxes), models);
}

void ModelBindableObjectManager::Ask(IModelBindableObjectSupplier *supplier, Target *model,
                                     BindableModels &models) const {
    const std::optional<WeakReference> asset =
        supplier ? supplier->TryGetModelBindableObjectWeakRef(*this) : std::nullopt;
    if (!asset || asset->IsEmpty())
        return;
    // The priority comes from the model, not from the supplier, and is 0 for a model without one.
    const auto *ranked = dynamic_cast<const Norvex::IPriority *>(model);
    models.push_back({supplier->Id(), ranked ? ranked->Priority() : 0, model, *asset});
}

// --- Filling this manager's slot on the screen ---

void ModelBindableObjectManager::RefreshObjectLayout(bool forceGenerate, bool forceReActivate, bool rebindContext) {
    // forceGenerate passes over CanGenerateObjectLayout(), so it can fill a slot of the other
    // orientation as well.
    if (forceGenerate || CanGenerateObjectLayout())
        GenerateObjectLayout(forceReActivate, rebindContext);
    else
        HideObjectLayout();
}

void ModelBindableObjectManager::GenerateObjectLayout(bool forceReActivate, bool rebindContext) {
    const BindableModels answers = GetSortedActiveModels();
    // Only active holders are touched, since DeactivateObject() calls OnLayoutUpdated() each time,
    // changed or not.
    for (auto &[id, holder] : cachedObjects)
        if (holder.activated && std::ranges::count(answers, id, &BindableModel::Id) == 0)
            DeactivateObject(holder);

    if (answers.empty())
        return defaultObject ? Show(*defaultObject, nullptr, forceReActivate, rebindContext) : HideObjectLayout();
    if (defaultObject)
        DeactivateObject(*defaultObject);

    for (const BindableModel &answer : answers) {
        if (answer.Id.empty() || !answer.Model || answer.Asset.IsEmpty())
            continue;
        if (const auto cached = cachedObjects.find(answer.Id); cached != cachedObjects.end()) {
            // HideObjectLayout() may have switched the container off.
            container->SetActive(true);
            Show(cached->second, answer.Model.Get(), forceReActivate, rebindContext);
        } else if (!loadingObjects.contains(answer.Id))
            Load(answer);
    }
}

void ModelBindableObjectManager::HideObjectLayout() {
    if (defaultObject)
        DeactivateObject(*defaultObject);
    for (auto &[id, holder] : cachedObjects)
        DeactivateObject(holder);
    if (hideContainerWhenDone && container)
        container->SetActive(false);
    // loadingObjects holds the owning pointers, so clearing it makes the weak pointers in the
    // callbacks of Load() expire. A later refresh can then start a new load of the same id, and
    // the old callback still does nothing.
    loadingObjects.clear();
}

void ModelBindableObjectManager::RequestUpdateLayout(BindableObjectLocation location) {
    RefreshModelBindableObjectManagerEvent event;
    event.Location = location;
    Services::Event()->Dispatch(event);
}

int32_t ModelBindableObjectManager::ActiveObjectCount() const {
    return int32_t(std::ranges::count_if(cachedObjects, [](const auto &entry) { return entry.second.activated; }));
}

// --- Showing and hiding objects ---

void ModelBindableObjectManager::Show(ModelBindableObjectHolder &holder, Target *model, bool forceReActivate,
                                      bool rebindContext) {
    if (forceReActivate || !holder.activated)
        ActivateObject(holder, model);
    else if (rebindContext)
        BindCustomContextToObject(*holder.bindableObject);
}

void ModelBindableObjectManager::Load(const BindableModel &answer) {
    // The answer is copied, as the list in GenerateObjectLayout() may be gone when the asset
    // arrives. The entry is stored before the load starts, so the callback finds it however early
    // it runs.
    const std::weak_ptr<BindableModel> load = loadingObjects[answer.Id] = std::make_shared<BindableModel>(answer);
    Services::Asset()
        ->Load<SceneObject>(answer.Asset)
        ->WithValue([self = Ref(this), load](const Ref<SceneObject> &loaded) {
            // wanted also keeps the record alive during OnLoaded(), which erases the map's pointer
            // to it but goes on reading the answer.
            if (const auto wanted = load.lock(); wanted && self)
                self->OnLoaded(*wanted, loaded.Get());
        });
}

void ModelBindableObjectManager::OnLoaded(const BindableModel &answer, SceneObject *loaded) {
    // Erased before the checks, so that an object that can't be used leaves its id in neither map,
    // and the next refresh that wants it loads it again.
    loadingObjects.erase(answer.Id);
    if (!loaded || !loaded->GetComponent<BindableObject>())
        return;
    container->SetActive(true);
    ModelBindableObjectHolder &holder = cachedObjects[answer.Id];
    holder.bindableObject = Instantiate(loaded, container->GetTransform())->GetComponent<BindableObject>();
    ActivateObject(holder, answer.Model.Get());
}

void ModelBindableObjectManager::ActivateObject(ModelBindableObjectHolder &holder, Target *model) {
    BindableObject &object = *holder.bindableObject;
    // Model and context are bound before Activate(), so the object has both when it starts.
    object.BindModel(model);
    BindCustomContextToObject(object);
    object.Activate();
    // Added after Activate(): a request made while an inactive object is being activated would
    // otherwise refresh the slot with activated still false, and activate the object again. With
    // forceReActivate this runs without a DeactivateObject() in between, hence AddOnce.
    AddOnce(object.OnLayoutUpdateRequested, {this, &ModelBindableObjectManager::OnLayoutUpdateRequested});
    holder.activated = true;
    OnLayoutUpdated();
}

void ModelBindableObjectManager::DeactivateObject(ModelBindableObjectHolder &holder) {
    if (BindableObject *object = holder.bindableObject.Get()) {
        object->Deactivate();
        object->OnLayoutUpdateRequested.Remove(Action(this, &ModelBindableObjectManager::OnLayoutUpdateRequested));
    }
    holder.activated = false;
    OnLayoutUpdated();
}

// --- Binding ---

void ModelBindableObjectManager::OnCreated() {
    AbstractBindableComponent::OnCreated();
    // Puts the scene's object into the inactive state that its holder starts with. This already
    // calls OnLayoutUpdated(), so overrides must cope with a call during creation.
    if (defaultBindableObject)
        DeactivateObject(defaultObject.emplace(ModelBindableObjectHolder{defaultBindableObject}));
    Services::Event()->AddEventHandler<RefreshModelBindableObjectManagerEvent>(
        this, &ModelBindableObjectManager::OnRefreshEvent);
}

void ModelBindableObjectManager::OnRefreshEvent(const RefreshModelBindableObjectManagerEvent &event) {
    if (event.Location == location)
        RefreshObjectLayout();
}

void ModelBindableObjectManager::Bind() {
    if (autoBind)
        RefreshObjectLayout();
}

void ModelBindableObjectManager::Unbind() {
    if (autoBind)
        HideObjectLayout();
}

// --- Slots for one orientation ---

void ScreenOrientedModelBindableObjectManager::OnCreated() {
    ModelBindableObjectManager::OnCreated();
    // Both slots refresh when the orientation changes: the one that matches is filled, and the
    // other is hidden by RefreshObjectLayout(). This doesn't depend on autoBind.
    Services::Event()->AddEventHandler<Norvex::ScreenOrientationChangeEvent>(
        this, &ScreenOrientedModelBindableObjectManager::OnLayoutUpdateRequested);
}

bool ScreenOrientedModelBindableObjectManager::CanGenerateObjectLayout() const {
    return Norvex::ServiceRef<Norvex::IScreenManager>()->IsPortrait() == isPortrait;
}

void ScreenOrientedModelBindableObjectManager::BindCustomContextToObject(BindableObject &object) {
    if (auto *oriented = dynamic_cast<Norvex::IScreenOrientationBinder *>(&object))
        oriented->BindScreenOrientation(isPortrait ? ScreenOrientation::Portrait : ScreenOrientation::LandscapeLeft);
}

// --- Descriptions ---

void ModelBindableObjectManager::Describe(TypeDescription<ModelBindableObjectManager> type) {
    using Self = ModelBindableObjectManager;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::container, &Self::location, &Self::activeObjectLimit, &Self::autoBind,
                &Self::hideContainerWhenDone, &Self::defaultBindableObject>();
}
void ScreenOrientedModelBindableObjectManager::Describe(
    TypeDescription<ScreenOrientedModelBindableObjectManager> type) {
    type.Base<ModelBindableObjectManager>().Fields<&ScreenOrientedModelBindableObjectManager::isPortrait>();
}

DESCRIBED_TYPE(ModelBindableObjectManager, "Tarrowby.ModelBindableObjectManager")
DESCRIBED_TYPE(ScreenOrientedModelBindableObjectManager, "Tarrowby.ScreenOrientedModelBindableObjectManager")

}
