#include "Game/UI/Motion/MaterialAnimators.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"

namespace Tarrowby {

void LineRend_RibbonRig::OnUpdate() {
    if (!processMats || !lineMaterial)
        return;
    for (size_t i = 0; i < std::min({matCurves.size(), matParams.size(), matTimers.size(), matTimersCalc.size()});
         ++i) {
        if (matCurves[i].IsEmpty() || matTimers[i] <= 0)
            continue;
        float &time = matTimersCalc[i];
        time += FrameTime::Delta();
        if (time > matTimers[i])
            time = 0;
        lineMaterial->SetFloat(matParams[i], matCurves[i].Evaluate(time / matTimers[i]));
    }
}

void MaterialParamAnimator::OnStart() {
    if (!instanceMaterial)
        return;
    for (const Ref<Image> &image : images) {
        image->SetSharedMaterial(sourceMaterial.Get());
        image->Material();
    }
}

void MaterialParamAnimator::OnUpdate() {
    if (!instanceMaterial && useSourceMaterial)
        return WriteTo(sourceMaterial.Get());
    for (const Ref<Image> &image : images)
        WriteTo(image ? image->SharedMaterial() : nullptr);
}

void MaterialParamAnimator::WriteTo(Material *material) const {
    const auto write = [material](const std::string &name, float value) {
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
        .Field<&LineRend_RibbonRig::lineMaterial>("lineMaterial")
        .Field<&LineRend_RibbonRig::processMats>("processMats")
        .Field<&LineRend_RibbonRig::matCurves>("matCurves")
        .Field<&LineRend_RibbonRig::matParams>("matParams")
        .Field<&LineRend_RibbonRig::matTimers>("matTimers");
}
void MaterialParamAnimator::Describe(TypeDescription<MaterialParamAnimator> type) {
    type.Base<Component>()
        .Field<&MaterialParamAnimator::paramString00>("paramString00")
        .Field<&MaterialParamAnimator::paramString01>("paramString01")
        .Field<&MaterialParamAnimator::paramString02>("paramString02")
        .Field<&MaterialParamAnimator::paramString03>("paramString03")
        .Field<&MaterialParamAnimator::paramVal00>("paramVal00")
        .Field<&MaterialParamAnimator::paramVal01>("paramVal01")
        .Field<&MaterialParamAnimator::paramVal02>("paramVal02")
        .Field<&MaterialParamAnimator::paramVal03>("paramVal03")
        .Field<&MaterialParamAnimator::instanceMaterial>("instanceMaterial")
        .Field<&MaterialParamAnimator::useSourceMaterial>("useSourceMaterial")
        .Field<&MaterialParamAnimator::sourceMaterial>("sourceMaterial")
        .Field<&MaterialParamAnimator::images>("images");
}

DESCRIBED_TYPE(LineRend_RibbonRig, "Tarrowby.LineRend_RibbonRig")
DESCRIBED_TYPE(MaterialParamAnimator, "Tarrowby.MaterialParamAnimator")

}
