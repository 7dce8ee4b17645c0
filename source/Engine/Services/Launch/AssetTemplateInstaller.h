#pragma once

#include "Engine/Services/Launch/AssetInstaller.h"
#include "Hostside/Scene/Instantiate.h"

namespace Norvex {

template <typename TInterface = void, typename TImplementation = TInterface>
class AssetTemplateInstaller;

// Installs a service that is a component on a template, which brings the scene objects that the service needs:
//
//     class TutorialManagerInstaller : public AssetTemplateInstaller<ITutorialManager, TutorialManager> {};
template <>
class AssetTemplateInstaller<> : public AssetInstallerBase {
public:
    // Calls back when the service is bound, which may take some frames. The launch ends if the template cannot be
    // loaded.
    void InstallAndInstantiateTemplate(const Action &onLoaded = {});
    static void Describe(TypeDescription<AssetTemplateInstaller> type);

protected:
    virtual void LoadSceneObject(const Ref<SceneObject> &model) = 0;
    SceneObject *New(const Ref<SceneObject> &model) const;

    bool instantiateWhenServiceRequested = true;

private:
    // One of the two templates is enough; this one needs no loading.
    Ref<SceneObject> objectTemplate;
    WeakReference weakTemplate;
    // Whether the objects are children of the RootProjectContext, not roots of the scene.
    bool parentToRootProjectContext = false;
};

template <typename TInterface, typename TImplementation>
class AssetTemplateInstaller : public AssetTemplateInstaller<> {
public:
    static void Describe(TypeDescription<AssetTemplateInstaller> type) {
        type.template Base<AssetTemplateInstaller<>>();
    }

protected:
    void LoadSceneObject(const Ref<SceneObject> &model) override {
        const Norvex::Services::Factory makeService = [this, model](const Type &service) {
            TImplementation *component = New(model)->template GetComponent<TImplementation>();
            return component ? ServiceObject(component) : ServiceObject::NoneOf(service);
        };
        if (instantiateWhenServiceRequested)
            Services().template BindFromMethod<TInterface>(makeService);
        else
            Services().template BindInstance<TInterface>(makeService(Type::Of<TInterface>()));
    }
};

}
