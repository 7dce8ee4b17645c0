#include "Engine/UI/Tutorials/CutoutScrim.h"

#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Scene/Instantiate.h"

namespace Norvex {

void CutoutScrim::Show(std::string_view sortingLayerName, int32_t sortingOrder, Action onComplete) {
    image->SetSortingLayer(sortingLayerName);
    image->SetSortingOrder(sortingOrder);
    Host()->SetActive(true);
    FadeTo(shownColor, std::move(onComplete));
}

void CutoutScrim::Hide(Action onComplete) {
    Color hidden = shownColor;
    hidden.a = 0;
    FadeTo(hidden, Action(this, [this, onComplete = std::move(onComplete)] {
               Host()->SetActive(false);
               onComplete();
           }));
}

void CutoutScrim::FadeTo(const Color &color, Action onComplete) {
    KillTweens(image.Get());
    TweenSequence()
        .Append(TweenStep::Change(image.Get(), "color", color, duration))
        .AppendCallback(std::move(onComplete));
}

void CutoutScrim::AddCutout(const Button &button) {
    RemoveCutout(button);
    const auto leader = dynamic_cast<Image *>(button.TargetGraphic());
    if (!leader)
        return;
    const auto hole = SceneObject::New(button.Name(), GetTransform())->AddComponent<SpriteMask>();
    hole->SetSprite(leader->Sprite());
    cutouts.push_back({leader, hole});
    Follow(cutouts.back());
}

void CutoutScrim::RemoveCutout(const Button &button) {
    std::erase_if(cutouts, [&](const Cutout &cutout) {
        if (cutout.leader && cutout.leader.Get() != button.TargetGraphic())
            return false;
        Destroy(cutout.hole->Host());
        return true;
    });
}

void CutoutScrim::OnLateUpdate() {
    if (const Camera *camera = ICameraService::Main())
        Follow(*camera);
    for (const Cutout &cutout : cutouts)
        Follow(cutout);
}

void CutoutScrim::Follow(const Camera &camera) {
    // In the middle of what an orthographic camera shows.
    const float height = camera.OrthographicSize() * 2;
    Transform *place = image->GetTransform();
    place->SetPosition(camera.ViewportToWorldPoint({0.5f, 0.5f, camera.FarClip() / 2}));
    place->SetLocalScale({height * camera.Aspect(), height, 1});
}

void CutoutScrim::Follow(const Cutout &cutout) const {
    if (!cutout.leader || !cutout.leader->Sprite())
        return;
    const auto corners = cutout.leader->GetRectTransform()->WorldCorners();
    const Vector2 size = (corners[2] - corners[0]).XY();
    const Vector2 spriteSize = cutout.leader->Sprite()->Area().Size();
    Transform *hole = cutout.hole->GetTransform();
    hole->SetPosition((corners[0] + corners[2]) / 2);
    hole->SetLocalScale({size.x / spriteSize.x, size.y / spriteSize.y, 1});
}

CutoutScrim &CutoutScrimBinding::Instance() {
    if (!instance) {
        instance = Instantiate(scrimTemplate);
        instance->Host()->SurviveSceneLoads();
    }
    return *instance;
}

void CutoutScrim::Describe(TypeDescription<CutoutScrim> type) {
    type.Base<Component>()
        .Field<&CutoutScrim::image>("image")
        .Field<&CutoutScrim::duration>("duration")
        .Field<&CutoutScrim::shownColor>("shownColor");
}
void CutoutScrimBinding::Describe(TypeDescription<CutoutScrimBinding> type) {
    type.Base<DataAsset>().Field<&CutoutScrimBinding::scrimTemplate>("template");
}
DESCRIBED_TYPE(CutoutScrim, "Norvex.CutoutScrim")
DESCRIBED_TYPE(CutoutScrimBinding, "Norvex.CutoutScrimBinding")

}
