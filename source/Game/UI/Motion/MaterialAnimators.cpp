/*
 * Writes changing numbers into material parameters every frame. LineRend_RibbonRig reads its
 * values from looping curves, while MaterialParamAnimator copies up to four named values from its
 * own fields, so a change to a field shows at the next update. OnStart decides which materials the
 * images use, and OnUpdate writes either to the source material or to those of the images.
 */
#include "Game/UI/Motion/MaterialAnimators.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

void LineRend_RibbonRig::OnUpdate() {
    if (!processMats || !lineMaterial)
        return;
    // The lists belong together by index, and the shortest one limits how many entries are
    // processed.
    for (size_t i = 0; i < std::min({matCurves.size(), matParams.size(), matTimers.size(), matTimersCalc.size()});
         ++i) {
        // The timer is a divisor below, so it must be positive.
        if (matCurves[i].IsEmpty() || matTimers[i] <= 0)
            continue;
        float &time = matTimersCalc[i];
        time += FrameTime::Delta();
        if (time > matTimers[i])
            time = 0;
        // Curves are evaluated from 0 to 1 whatever the timer: 0.5 seconds into a timer of 2 gives
        // 0.25.
        lineMaterial->SetFloat(matParams[i], matCurves[i].Evaluate(time / matTimers[i]));
    }
}

void MaterialParamAnimator::OnStart() {
    if (!instanceMaterial)
        return;
    for (const Ref<Image> &image : images) {
        image->SetSharedMaterial(sourceMaterial.Get());
        // The result isn't needed; the call is there to give the image its own instance, so it
        // must follow the assignment of the source material.
        image->Material();
    }
}

void MaterialParamAnimator::OnUpdate() {
    if (!instanceMaterial && useSourceMaterial)
        return WriteTo(sourceMaterial.Get());
    // WriteTo ignores a null material, so an empty entry is skipped.
    for (const Ref<Image> &image : images)
        WriteTo(image ? image->SharedMaterial() : nullptr);
}

void MaterialParamAnimator::WriteTo(Material *material) const {
    const auto write = [material](const std::string &name, float value) {
        // An empty name leaves its slot unused.
        if (material && !name.empty())
            material->SetFloat(name, value);
    };
    write(paramString00, paramVal00);
    write(paramString01, paramVal01);
    write(paramString02, paramVal02);
    write(paramString03, paramVal03);
}

void LineRend_RibbonRig::Describe(TypeDescription<LineRend_RibbonRig> type) {
    type.Base<Component>()
        .Fields<&LineRend_RibbonRig::lineMaterial, &LineRend_RibbonRig::processMats, &LineRend_RibbonRig::matCurves,
                &LineRend_RibbonRig::matParams, &LineRend_RibbonRig::matTimers>();
}
void MaterialParamAnimator::Describe(TypeDescription<MaterialParamAnimator> type) {
    using Self = MaterialParamAnimator;
    type.Base<Component>()
        .Fields<&Self::paramString00, &Self::paramString01, &Self::paramString02, &Self::paramString03,
                &Self::paramVal00, &Self::paramVal01, &Self::paramVal02, &Self::paramVal03, &Self::instanceMaterial,
                &Self::useSourceMaterial, &Self::sourceMaterial, &Self::images>();
}

DESCRIBED_TYPE(LineRend_RibbonRig, "Tarrowby.LineRend_RibbonRig")
DESCRIBED_TYPE(MaterialParamAnimator, "Tarrowby.MaterialParamAnimator")

}
