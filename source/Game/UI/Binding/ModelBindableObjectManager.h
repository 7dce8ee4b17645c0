#pragma once

#include "Engine/UI/Binding/ComponentBinder.h"
#include "Engine/UI/Binding/ModelBindableObject.h"
#include "Foundation/Asset.h"
#include "Game/Events/BindingEvents.h"

#include <map>
#include <optional>

// A slot is a place on a screen in which live events and a few services may show an object of their own: a badge before
// a level, a timer beside the board. The screen only says where the slot is:
//
//     { "name": "Badges", "components": { "ModelBindableObjectManager": { "container": ".", "location":
//     "PRE_LEVEL_BADGE" } } }
namespace Tarrowby {

class ModelBindableObjectManager;

// Supplies a badge, a timer or the like for the slots on screens. The supplier is a component of an event's model, or a
// service.
class IModelBindableObjectSupplier {
public:
    virtual ~IModelBindableObjectSupplier() = default;
    // The key under which a slot keeps this supplier's object.
    virtual std::string Id() const = 0;
    // Returns the template of the object that the supplier wants to show in the manager's slot now, if any.
    virtual std::optional<WeakReference>
    TryGetModelBindableObjectWeakRef(const ModelBindableObjectManager &manager) = 0;
};

class ModelBindableObjectManager : public Norvex::AbstractBindableComponent {
public:
    using BindableObject = Norvex::AbstractModelBindableObject<>;
    // An object that an IModelBindableObjectSupplier wants to show in this slot.
    struct BindableModel {
        std::string Id;
        int32_t Priority = 0;
        Ref<Target> Model;
        WeakReference Asset;
    };
    using BindableModels = std::vector<BindableModel>;

    BindableObjectLocation Location() const { return location; }
    // The number of active objects, without the default one.
    int32_t ActiveObjectCount() const;
    // Returns what live events and services want to show in this slot: the lowest priority number first, and no more
    // than the slot has room for.
    BindableModels GetSortedActiveModels();

    // Fills the slot. An object that is shown already stays as it is, unless forceReActivate activates it again, or
    // rebindContext gives it its context again.
    void RefreshObjectLayout(bool forceGenerate = false, bool forceReActivate = false, bool rebindContext = false);
    // Hides all objects of the slot. Objects that are still being loaded won't appear.
    void HideObjectLayout();
    // Refreshes every slot of this location.
    static void RequestUpdateLayout(BindableObjectLocation location);

    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<ModelBindableObjectManager> type);

protected:
    void OnCreated() override;

    virtual void AddActiveModels(BindableModels &models);
    virtual void AddActiveEventModels(BindableModels &models);
    virtual void AddActiveServices(BindableModels &models);
    // Whether x comes before y.
    virtual bool BindableModelComparer(const BindableModel &x, const BindableModel &y) const {
        return x.Priority < y.Priority;
    }
    virtual bool CanGenerateObjectLayout() const { return true; }
    virtual void BindCustomContextToObject(BindableObject &object) {}
    // Called when an object has appeared or disappeared.
    virtual void OnLayoutUpdated() {}

    void OnLayoutUpdateRequested() { RefreshObjectLayout(); }
    SceneObject *Container() const { return container.Get(); }

private:
    struct ModelBindableObjectHolder {
        Ref<BindableObject> bindableObject;
        bool activated = false;
    };

    void Ask(IModelBindableObjectSupplier *supplier, Target *model, BindableModels &models) const;
    void GenerateObjectLayout(bool forceReActivate, bool rebindContext);
    void Show(ModelBindableObjectHolder &holder, Target *model, bool forceReActivate, bool rebindContext);
    void Load(const BindableModel &answer);
    void OnLoaded(const BindableModel &answer, SceneObject *loaded);
    void ActivateObject(ModelBindableObjectHolder &holder, Target *model);
    void DeactivateObject(ModelBindableObjectHolder &holder);
    void OnRefreshEvent(const RefreshModelBindableObjectManagerEvent &event);

    // The parent of the objects. It is switched on with the first one.
    Ref<SceneObject> container;
    BindableObjectLocation location = BindableObjectLocation::PRE_LEVEL_BADGE;
    // The largest number of objects; 0 for any number.
    int32_t activeObjectLimit = 0;
    // Whether Bind() fills the slot and Unbind() hides it. If not, the slot's owner has to.
    bool autoBind = true;
    bool hideContainerWhenDone = false;
    // An object in the scene, which is shown while no supplier has one.
    Ref<BindableObject> defaultBindableObject;

    std::optional<ModelBindableObjectHolder> defaultObject;
    // By the suppliers' ids. An object whose entry is removed from loadingObjects is ignored when it has loaded.
    std::map<std::string, ModelBindableObjectHolder> cachedObjects;
    std::map<std::string, std::shared_ptr<BindableModel>> loadingObjects;
};

// One of the two slots on a screen with two layouts. Only the slot for the screen's current orientation is filled.
class ScreenOrientedModelBindableObjectManager : public ModelBindableObjectManager {
public:
    static void Describe(TypeDescription<ScreenOrientedModelBindableObjectManager> type);

protected:
    void OnCreated() override;
    bool CanGenerateObjectLayout() const override;
    void BindCustomContextToObject(BindableObject &object) override;

    bool isPortrait = false;
};

}
