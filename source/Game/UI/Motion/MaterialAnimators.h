#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Canvas/Image.h"

// Components that animate parameters of materials, which clips cannot reach.
namespace Tarrowby {

// Animates parameters of a material, each along its own curve in a loop. The curve, the parameter and the duration with
// the same index belong together; entries without all three are ignored.
class LineRend_RibbonRig final : public Component {
public:
    static void Describe(TypeDescription<LineRend_RibbonRig> type);

protected:
    void OnStart() override { matTimersCalc.assign(matTimers.size(), 0); }

private:
    void OnUpdate() override;

    Ref<Material> lineMaterial;
    bool processMats = false;
    std::vector<AnimationCurve> matCurves;
    std::vector<std::string> matParams;
    // The duration of each parameter's curve, in seconds.
    std::vector<float> matTimers;

    std::vector<float> matTimersCalc;
};

// Writes four values, which clips can animate, into the materials of images.
class MaterialParamAnimator final : public Component {
public:
    static void Describe(TypeDescription<MaterialParamAnimator> type);

protected:
    void OnStart() override;

private:
    void OnUpdate() override;
    void WriteTo(Material *material) const;

    std::string paramString00, paramString01, paramString02, paramString03;
    float paramVal00 = 0, paramVal01 = 0, paramVal02 = 0, paramVal03 = 0;
    // Whether every image gets its own copy of sourceMaterial.
    bool instanceMaterial = false;
    // Whether to change only sourceMaterial, and not the materials of the images. Ignored if instanceMaterial is true.
    bool useSourceMaterial = false;
    Ref<Material> sourceMaterial;
    std::vector<Ref<Image>> images;
};

}
