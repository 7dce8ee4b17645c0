/*
 * Creates a shared scrim on first use and lets components add holes to it while they are enabled.
 * On enabling, a CutoutSet resolves its leaders, adds the holes through the binding and then
 * raises onEnable with its sorting parameters. On disabling, it resolves the leaders again,
 * removes their holes and raises onDisable. Both ways must resolve a leader alike, because the
 * leader is what identifies a hole on removal.
 */
#include "Engine/UI/Tutorials/CutoutScrimBinding.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"

namespace Norvex {

CutoutScrim &CutoutScrimBinding::Instance() {
    if (!instance) {
        instance = Instantiate(scrimTemplate);
        if (dontDestroyOnLoad)
            instance->Host()->SurviveSceneLoads();
    }
    return *instance;
}

// Paths in files name scene objects, so this finds the button, image or sprite on the object.
static Object *ScrimLeaderIn(Object *named) {
    // The cast gives null for a null pointer as well as for other kinds of objects, so both come
    // back unchanged.
    const auto object = dynamic_cast<SceneObject *>(named);
    if (!object)
        return named;
    // The order matters: an object with both a button and an image yields the button.
    if (const auto button = object->GetComponent<Button>())
        return button;
    if (const auto image = object->GetComponent<Image>())
        return image;
    if (const auto renderer = object->GetComponent<Renderer>())
        return renderer;
    return object;
}

void CutoutSet::OnEnabled() {
    for (const Cutout &cutout : cutouts) {
        if (cutout.leader)
            cutoutScrim->AddCutout(ScrimLeaderIn(cutout.leader.Get()), cutout.onClick);
    }
    // Comes after the holes are added, so a scrim shown by this event already has them.
    onEnable.Invoke(sortingParameters.ToValue());
}

void CutoutSet::OnDisabled() {
    // RemoveCutout goes through Instance(), which would create a scrim just to remove holes from
    // it. In that case onDisable isn't raised either.
    if (!cutoutScrim || !cutoutScrim->HasInstance())
        return;
    for (const Cutout &cutout : cutouts)
        cutoutScrim->RemoveCutout(ScrimLeaderIn(cutout.leader.Get()));
    onDisable.Invoke();
}

void CutoutScrimBinding::Describe(TypeDescription<CutoutScrimBinding> type) {
    // The wired versions stand in for Show, which is a template, and for Hide, which takes a
    // callback.
    type.Base<DataAsset>()
        .Fields<&CutoutScrimBinding::dontDestroyOnLoad>()
        .Field<&CutoutScrimBinding::scrimTemplate>("template")
        .Method<&CutoutScrimBinding::ShowWired>("Show")
        .Method<&CutoutScrimBinding::HideWired>("Hide")
        .Methods<&CutoutScrimBinding::RemoveAllCutouts>();
}
void CutoutSet::Cutout::Describe(TypeDescription<Cutout> type) { type.Fields<&Cutout::leader, &Cutout::onClick>(); }
void CutoutSet::Describe(TypeDescription<CutoutSet> type) {
    type.Base<Component>()
        .Fields<&CutoutSet::cutoutScrim, &CutoutSet::cutouts, &CutoutSet::sortingParameters, &CutoutSet::onEnable,
                &CutoutSet::onDisable>();
}
DESCRIBED_TYPE(CutoutScrimBinding, "Norvex.CutoutScrimBinding")
DESCRIBED_TYPE(CutoutSet, "Norvex.CutoutSet")

}
