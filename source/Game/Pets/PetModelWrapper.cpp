/*
 * Chooses one of a pet's two models when the component is created, and passes triggers on to it.
 * The older model is hidden as soon as the newer one is requested, and comes back if the load
 * fails. isNewModel holds the choice, so a change in the configuration later on doesn't swap the
 * models.
 */
#include "Game/Pets/PetModelWrapper.h"

#include "Game/Pets/PetModules.h"

#include "Engine/Assets/AssetService.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Mesh.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

void PetModelWrapper::OnCreated() {
    // Without both models there is nothing to choose, and an older model stays as the scene has
    // it.
    if (!HasModels())
        return;
    isNewModel = NewPetModelModule::IsNewModelUsed();
    legacyModelAvatarView->Host()->SetActive(!isNewModel);
    if (isNewModel)
        Norvex::Services::Asset()
            ->Load<AvatarView>(newModelAvatarTemplate)
            ->WithValue(Delegate(this, &PetModelWrapper::OnModelLoaded));
}

void PetModelWrapper::OnModelLoaded(const Ref<AvatarView> &model) {
    if (!model) {
        // Taking the choice back also makes SetTrigger reach the older model again.
        isNewModel = false;
        legacyModelAvatarView->Host()->SetActive(true);
        return;
    }
    innerNewModelAvatarView = Instantiate(model, newModelAvatarParent.Get());
    // Scales the new copy, so the loaded template keeps its own scale.
    innerNewModelAvatarView->GetTransform()->SetLocalScale(newModelAvatarInstantiateLocalScale);
}

void PetModelWrapper::SetTrigger(const std::string &name) {
    // The newer view is null until OnModelLoaded has created it. A trigger that is set before then
    // is lost, not repeated later.
    const Ref<AvatarView> &shown = isNewModel ? innerNewModelAvatarView : legacyModelAvatarView;
    if (HasModels() && shown)
        shown->SetTrigger(name);
}

void PetModelWrapper::Describe(TypeDescription<PetModelWrapper> type) {
    type.Base<Component>()
        .Fields<&PetModelWrapper::legacyModelAvatarView, &PetModelWrapper::newModelAvatarParent,
                &PetModelWrapper::newModelAvatarInstantiateLocalScale, &PetModelWrapper::newModelAvatarTemplate>()
        .Methods<&PetModelWrapper::SetTrigger>();
}
void PetBaseRenderingReferences::Describe(TypeDescription<PetBaseRenderingReferences> type) {
    using Self = PetBaseRenderingReferences;
    type.Base<Component>()
        .Fields<&Self::body, &Self::head, &Self::eyeNear00, &Self::eyeNear01, &Self::eyeNear02, &Self::eyeFar00,
                &Self::eyeFar01, &Self::eyeFar02, &Self::snout, &Self::mouthCover, &Self::earNear00, &Self::earNear01,
                &Self::earNear02, &Self::earFar00, &Self::earFar01, &Self::tail, &Self::eyeWhiteNear,
                &Self::eyeWhiteFar, &Self::pupilNear, &Self::pupilFar, &Self::catTail,
                &Self::renderersThatUsedDeformMaterial>();
}
DESCRIBED_TYPE(PetModelWrapper, "Tarrowby.PetModelWrapper")
DESCRIBED_TYPE(PetBaseRenderingReferences, "Tarrowby.PetBaseRenderingReferences")

}
