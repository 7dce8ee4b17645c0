#pragma once

#include "Game/Pets/AvatarView.h"

#include "Foundation/Asset.h"

namespace Hostside {
class SkinnedMeshRenderer;
class SpriteRenderer;
}

namespace Tarrowby {

// Shows a pet outside the board, by one of two models: the older one, which is part of the scene, or the newer one,
// which is loaded.
class PetModelWrapper final : public Component {
public:
    bool HasModels() const { return legacyModelAvatarView && !newModelAvatarTemplate.IsEmpty(); }
    // Sets a trigger of the model that is shown. Does nothing while the model is still being loaded.
    void SetTrigger(const std::string &name);

    static void Describe(TypeDescription<PetModelWrapper> type);

protected:
    void OnCreated() override;

private:
    void OnModelLoaded(const Ref<AvatarView> &model);

    Ref<AvatarView> legacyModelAvatarView;
    Ref<Transform> newModelAvatarParent;
    Vector3 newModelAvatarInstantiateLocalScale = Vector3::One;
    WeakReference newModelAvatarTemplate;

    Ref<AvatarView> innerNewModelAvatarView;
    bool isNewModel = false;
};

// The parts of a pet's body, for code that colours or moves them.
class PetBaseRenderingReferences final : public Component {
public:
    Ref<SpriteRenderer> body, head;
    Ref<SpriteRenderer> eyeNear00, eyeNear01, eyeNear02, eyeFar00, eyeFar01, eyeFar02;
    Ref<SpriteRenderer> snout, mouthCover;
    Ref<SpriteRenderer> earNear00, earNear01, earNear02, earFar00, earFar01;
    Ref<SpriteRenderer> tail;
    Ref<SpriteRenderer> eyeWhiteNear, eyeWhiteFar, pupilNear, pupilFar;
    Ref<SkinnedMeshRenderer> catTail;
    std::vector<Ref<SkinnedMeshRenderer>> renderersThatUsedDeformMaterial;

    static void Describe(TypeDescription<PetBaseRenderingReferences> type);
};

}
