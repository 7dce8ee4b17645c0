/*
 * Gets a service's template, at once or through the asset service, and hands it to
 * LoadSceneObject, which does the binding. Both ways run the same install step, so onLoaded is
 * called only after the binding.
 */
#include "Engine/Services/Launch/AssetTemplateInstaller.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Foundation/Describe.h"

namespace Norvex {

void AssetTemplateInstaller<>::InstallAndInstantiateTemplate(const Action &onLoaded) {
    const auto install = [this, onLoaded](const Ref<SceneObject> &model) {
        // A failed load arrives as an empty model. The launch then ends and onLoaded is not
        // called.
        if (!model)
            return RootProjectContext::EndLaunch("The template of the installer " + Identifier() +
                                                 " could not be loaded");
        LoadSceneObject(model);
        onLoaded();
    };
    if (objectTemplate)
        install(objectTemplate);
    else
        Norvex::Services::Asset()->Load<SceneObject>(weakTemplate)->WithValue({this, install});
}

SceneObject *AssetTemplateInstaller<>::New(const Ref<SceneObject> &model) const {
    // Without a context the parent is null, and the copy becomes a root of the scene.
    const RootProjectContext *context = parentToRootProjectContext ? RootProjectContext::Instance() : nullptr;
    return Instantiate(model, context ? context->GetTransform() : nullptr);
}

void AssetTemplateInstaller<>::Describe(TypeDescription<AssetTemplateInstaller> type) {
    type.Base<AssetInstallerBase>()
        .Field<&AssetTemplateInstaller::objectTemplate>("template")
        .Fields<&AssetTemplateInstaller::weakTemplate, &AssetTemplateInstaller::parentToRootProjectContext,
                &AssetTemplateInstaller::instantiateWhenServiceRequested>();
}

}
