#pragma once

#include "Engine/Utilities/Validators.h"
#include "Foundation/Signal.h"
#include "Hostside/Scene/SceneObject.h"

#include <deque>

namespace Norvex {
class IComponentHolder;
class IEventModel;
}

namespace Tarrowby {

class IAchievementModel;

// A component of a model that hides the model's UI templates until the services that they need are ready.
class FeatureServiceHelper final : public DataAsset {
public:
    bool FeatureServiceReady() const {
        return !featureServiceReadyValidator || featureServiceReadyValidator->IsValid();
    }
    static void Describe(TypeDescription<FeatureServiceHelper> type);

private:
    Ref<Norvex::AssetValidator> featureServiceReadyValidator;
};

// Lends screens instances of a template, such as a live event's badge. Is a component of a model, which loads the
// template once its bundle is available.
class UITemplateComponent : public DataAsset {
public:
    enum class AssetState : int32_t { NotLoaded, Loading, Loaded };

    AssetState State() const { return state; }
    void LoadAsset();
    // Loads the templates of all UITemplateComponents of the model. Their bundles must be available.
    static void LoadUITemplateComponentAssets(const Norvex::IComponentHolder &model);
    // Calls the action at once if the template is loaded, or else when its load succeeds. Returns false if no load has
    // begun.
    template <typename Model, std::derived_from<UITemplateComponent> T>
    static bool WhenTemplateAssetLoaded(std::type_identity_t<Delegate<void(Model, T &, bool isImmediate)>> action,
                                        Model model, T &component) {
        UITemplateComponent &base = component;
        if (base.state == AssetState::Loaded)
            action(model, component, true);
        else if (base.state == AssetState::Loading)
            base.OnLoadSuccess.push_back([action, model, &component] { action(model, component, false); });
        return base.state != AssetState::NotLoaded;
    }

    // Whether the model may show its templates. An event may while it is active. An achievement may even before that,
    // to invite the player; its CanShowComponents decides.
    static bool IsOnShow(const Norvex::IComponentHolder &model);
    virtual bool ShouldShow(Norvex::IComponentHolder &model) const;
    virtual bool ShouldShow(Norvex::IEventModel &model) const;
    bool ShouldShow(const IAchievementModel &model) const;

    // Null until the template is loaded.
    SceneObject *GetTemplateInstance(Transform *parent);
    template <typename T>
    T *GetComponentFromTemplateInstance(Transform *parent) {
        SceneObject *instance = GetTemplateInstance(parent);
        T *component = instance ? instance->GetComponent<T>() : nullptr;
        if (instance && !component)
            RejectInstance(*instance, Type::Of<T>());
        return component;
    }
    void ReleaseInstance(SceneObject *obj);

    static void Describe(TypeDescription<UITemplateComponent> type);

private:
    void OnTemplateLoaded(const Ref<SceneObject> &loaded);
    SceneObject *TakeFromPool();
    void RejectInstance(SceneObject &instance, const Type &missing);

    std::string templateGuid;

    AssetState state = AssetState::NotLoaded;
    Ref<SceneObject> templateAsset;
    std::vector<Action> OnLoadSuccess;
    std::deque<Ref<SceneObject>> pool;
};

// Hides events that can be featured, but aren't featured in the place that FeaturedType names.
class FeaturedUITemplateComponent : public UITemplateComponent {
public:
    // The place where the event must be featured: a bit of FeaturedEventType.
    virtual int32_t FeaturedType() const = 0;

    using UITemplateComponent::ShouldShow;
    bool ShouldShow(Norvex::IComponentHolder &model) const override;

    static void Describe(TypeDescription<FeaturedUITemplateComponent> type);
};

// A component on the root of a template's instance. Through it, the instance is given back for reuse to the
// UITemplateComponent that made it.
class ITemplateComponentReleaser {
public:
    virtual ~ITemplateComponentReleaser() = default;

    Ref<UITemplateComponent> Releaser;
};

struct TemplateComponentReleaserExtensions {
    // Returns the object to its Releaser. False if there is none: then the caller has to destroy the object.
    static bool Release(const ITemplateComponentReleaser &releaser, SceneObject *obj);
};

}
