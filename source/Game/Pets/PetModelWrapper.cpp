#include "Game/Pets/PetModelWrapper.h"

#include "Game/Pets/PetModules.h"

#include "Engine/Assets/AssetService.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Mesh.h"
#include "Hostside/Drawing/SpriteRenderer.h"

namespace Tarrowby {

void PetModelWrapper::OnCreated() {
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
        isNewModel = false;
        legacyModelAvatarView->Host()->SetActive(true);
        return;
    }
    innerNewModelAvatarView = Instantiate(model, newModelAvatarParent.Get());
    innerNewModelAvatarView->GetTransform()->SetLocalScale(newModelAvatarInstantiateLocalScale);
}

void PetModelWrapper::SetTrigger(const std::string &name) {
    const Ref<AvatarView> &shown = isNewModel ? innerNewModelAvatarView : legacyModelAvatarView;
    if (HasModels() && shown)
        shown->SetTrigger(name);
}

void PetModelWrapper::Describe(TypeDescription<PetModelWrapper> type) {
    type.Base<Component>()
        .Field<&PetModelWrapper::legacyModelAvatarView>("legacyModelAvatarView")
        .Field<&PetModelWrapper::newModelAvatarParent>("newModelAvatarParent")
        .Field<&PetModelWrapper::newModelAvatarInstantiateLocalScale>("newModelAvatarInstantiateLocalScale")
        .Field<&PetModelWrapper::newModelAvatarTemplate>("newModelAvatarTemplate")
        .Method<&PetModelWrapper::SetTrigger>("SetTrigger");
}
void PetBaseRenderingReferences::Describe(TypeDescription<PetBaseRenderingReferences> type) {
    using Self = PetBaseRenderingReferences;
    type.Base<Component>()
        .Field<&Self::body>("body")
        .Field<&Self::head>("head")
        .Field<&Self::eyeNear00>("eyeNear00")
        .Field<&Self::eyeNear01>("eyeNear01")
        .Field<&Self::eyeNear02>("eyeNear02")
        .Field<&Self::eyeFar00>("eyeFar00")
        .Field<&Self::eyeFar01>("eyeFar01")
        .Field<&Self::eyeFar02>("eyeFar02")
        .Field<&Self::snout>("snout")
        .Field<&Self::mouthCover>("mouthCover")
        .Field<&Self::earNear00>("earNear00")
        .Field<&Self::earNear01>("earNear01")
        .Field<&Self::earNear02>("earNear02")
        .Field<&Self::earFar00>("earFar00")
        .Field<&Self::earFar01>("earFar01")
        .Field<&Self::tail>("tail")
        .Field<&Self::eyeWhiteNear>("eyeWhiteNear")
        .Field<&Self::eyeWhiteFar>("eyeWhiteFar")
        .Field<&Self::pupilNear>("pupilNear")
        .Field<&Self::pupilFar>("pupilFar")
        .Field<&Self::catTail>("catTail")
        .Field<&Self::renderersThatUsedDeformMaterial>("renderersThatUsedDeformMaterial");
}
DESCRIBED_TYPE(PetModelWrapper, "Tarrowby.PetModelWrapper")
DESCRIBED_TYPE(PetBaseRenderingReferences, "Tarrowby.PetBaseRenderingReferences")

}
