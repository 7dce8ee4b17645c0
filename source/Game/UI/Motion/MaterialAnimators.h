#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Canvas/Image.h"

// Components that animate parameters of materials, which clips cannot reach.
namespace Tarrowby {

// Animates parameters of a material, each along its own curve in a loop. Only entries that all three lists have are
// used.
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
    // The duration of each loop, in seconds.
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
    // If there are no copies: whether only sourceMaterial is changed, whatever materials the images have.
    bool useSourceMaterial = false;
    Ref<Material> sourceMaterial;
    std::vector<Ref<Image>> images;
};

}
