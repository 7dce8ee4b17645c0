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

// A model's component that holds its pieces of screen back until what they need is there.
class FeatureServiceHelper final : public DataAsset {
public:
    bool FeatureServiceReady() const {
        return !featureServiceReadyValidator || featureServiceReadyValidator->IsValid();
    }
    static void Describe(TypeDescription<FeatureServiceHelper> type);

private:
    Ref<Norvex::AssetValidator> featureServiceReadyValidator;
};

// A model's component that names a piece of screen, such as a live event's badge. The model has it loaded once its
// bundle is there; screens take instances from it, and give them back.
class UITemplateComponent : public DataAsset {
public:
    enum class AssetState : int32_t { NotLoaded, Loading, Loaded };

    AssetState State() const { return state; }
    void LoadAsset();
    // Those of a model, now that what they need is there.
    static void LoadUITemplateComponentAssets(const Norvex::IComponentHolder &model);
    // The action comes at once, or after a load that succeeds. False where nothing is being loaded.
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

    // The event runs. An achievement may have something to show before and after that, such as an invitation.
    static bool IsOnShow(const Norvex::IComponentHolder &model);
    virtual bool ShouldShow(Norvex::IComponentHolder &model) const;
    virtual bool ShouldShow(Norvex::IEventModel &model) const;
    bool ShouldShow(const IAchievementModel &model) const;

    // None until it is loaded.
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

// Of the events that can be featured, it shows only those that are featured in its place.
class FeaturedUITemplateComponent : public UITemplateComponent {
public:
    // A bit of FeaturedEventType.
    virtual int32_t FeaturedType() const = 0;

    using UITemplateComponent::ShouldShow;
    bool ShouldShow(Norvex::IComponentHolder &model) const override;

    static void Describe(TypeDescription<FeaturedUITemplateComponent> type);
};

// For a component on a template's root that wants to know where its instance goes back to.
class ITemplateComponentReleaser {
public:
    virtual ~ITemplateComponentReleaser() = default;

    Ref<UITemplateComponent> Releaser;
};

struct TemplateComponentReleaserExtensions {
    // False where the caller has to get rid of the object itself.
    static bool Release(const ITemplateComponentReleaser &releaser, SceneObject *obj);
};

}
