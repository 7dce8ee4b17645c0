#pragma once

#include "Foundation/Curve.h"
#include "Hostside/Canvas/Image.h"

// Drive the numbers of materials, which clips cannot reach.
namespace Tarrowby {

// Each parameter follows its curve round and round. Only as many count as all three lists have.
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
    // Seconds of a round.
    std::vector<float> matTimers;

    std::vector<float> matTimersCalc;
};

// Copies four of its fields, which clips animate, into the materials of images.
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
    // Every image gets a copy of the source.
    bool instanceMaterial = false;
    // Without copies: the source is driven, whatever the images have.
    bool useSourceMaterial = false;
    Ref<Material> sourceMaterial;
    std::vector<Ref<Image>> images;
};

}
